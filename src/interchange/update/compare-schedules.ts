/*
 * Finds what sets two issues of a schedule apart: activities added, deleted or changed,
 * relationships, and the shift of the finish. Activities are first paired in both directions; the
 * pairs then serve the fields, the lists of what came and went, and at last the relationships.
 * Fields are compared as the texts a reader would see, so a difference that the text does not show
 * is no change. The helpers for a changed activity and for the summary of an issue also serve the
 * comparison with a baseline.
 */
import { eachInSteps, type Steps, stages } from '../../basics/steps';
import { dayInFilesAndReports, daysBetween, type Time } from '../../basics/time';
import type { Activity } from '../../core/schedule/activity';
import { isRowNumber } from '../../core/schedule/activity-ids';
import { countedActivities } from '../../core/schedule/counted';
import { counterparts } from '../../core/schedule/counterparts';
import { byId, dayHours, hoursAsDays } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { latestFinish } from '../../core/schedule/span';
import { compareRelationshipsInSteps, type RelationshipChange } from './compare-relationships';

/** What sets the current issue of a schedule apart from an earlier one, the base. */
export interface ScheduleComparison {
  base: ComparedIssue;
  current: ComparedIssue;
  /** By how many days the current issue finishes later. */
  finishShiftDays: number | null;
  added: ComparedActivity[];
  deleted: ComparedActivity[];
  changed: ChangedActivity[];
  /** Absent where the base does not know its own. */
  relationships?: RelationshipChange[];
  /** A sentence on what the base does not know, and is therefore not compared. */
  unknown?: string;
}

export interface ComparedIssue {
  code: string;
  dataDate: Time | null;
  finish: Time | null;
  activities: number;
}

export interface ComparedActivity {
  code: string;
  /** Absent where nobody knows it any more. */
  name?: string;
}

export interface ChangedActivity extends ComparedActivity {
  changes: { field: ComparedField; before: string; after: string }[];
}

/**
 * A field added to fieldTexts is compared, and allowed here, with no further change.
 */
export type ComparedField = keyof typeof fieldTexts;

type FieldText = (activity: Activity, schedule: Schedule) => string;

/** The compared fields, as both sides of a claim would write them. */
const fieldTexts = {
  'Activity ID': ({ code }) => code,
  'Activity Name': ({ name }) => name,
  // Code and name stand for the node, since its id may differ between two files.
  WBS: ({ wbsId }, { wbs }) => {
    const node = byId(wbs).get(wbsId ?? '');
    return node ? `${node.code} ${node.name}` : '';
  },
  'Activity Type': ({ type }) => type,
  Active: ({ inactive }) => (inactive ? 'No' : 'Yes'),
  // An id that no calendar has stands for itself, so that a change of it still shows.
  Calendar: ({ calendarId }, { calendars }) =>
    calendarId === null ? 'Project default' : (byId(calendars).get(calendarId)?.name ?? calendarId),
  'Original Duration': daysText(({ originalDurationHours }) => originalDurationHours),
  'Remaining Duration': daysText(({ remainingDurationHours }) => remainingDurationHours),
  Start: ({ start }) => dayInFilesAndReports(start),
  Finish: ({ finish }) => dayInFilesAndReports(finish),
  'Actual Start': ({ actualStart }) => dayInFilesAndReports(actualStart),
  'Actual Finish': ({ actualFinish }) => dayInFilesAndReports(actualFinish),
  'Activity Status': ({ status }) => status,
  '% Complete': ({ percentComplete }) => `${Math.round(percentComplete)}%`,
  'Primary Constraint': ({ constraint }) =>
    constraint ? `${constraint.type} ${dayInFilesAndReports(constraint.date)}`.trimEnd() : '',
  'Total Float': daysText(({ totalFloatHours }) => totalFloatHours),
} satisfies Record<string, FieldText>;

const comparedFields = Object.entries(fieldTexts) as [ComparedField, FieldText][];

/**
 * Divides by the day length of the activity in its own schedule and rounds to one decimal: 42
 * hours at 8 a day give 5.3d. It has to remain a function declaration, as fieldTexts above calls
 * it while the module loads.
 */
function daysText(hoursOf: (activity: Activity) => number | null): FieldText {
  return (activity, schedule) => {
    const days = hoursAsDays(hoursOf(activity), dayHours(schedule, activity), 1);
    return days === null ? '' : `${days}d`;
  };
}

export function* compareSchedulesInSteps(base: Schedule, current: Schedule): Steps<ScheduleComparison> {
  const [activities, relationships] = stages([3, 1]);
  // This one is asked with ids of the current issue and gives activities of the base, the next the
  // reverse. Ids without an entry are those added or deleted.
  const earlier = counterparts(current, base);
  const later = counterparts(base, current);
  const changed: ChangedActivity[] = [];
  yield* activities(
    eachInSteps(current.activities, (activity) => {
      const before = earlier.get(activity.id);
      if (before) changed.push(...changeOf(before, base, activity, current));
    }),
  );
  return {
    base: issueOf(base),
    current: issueOf(current),
    finishShiftDays: daysBetween(latestFinish(base.activities), latestFinish(current.activities), 0),
    added: current.activities.filter(({ id }) => !earlier.has(id)).map(named),
    deleted: base.activities.filter(({ id }) => !later.has(id)).map(named),
    changed,
    relationships: yield* relationships(compareRelationshipsInSteps(base, current, { earlier, later })),
  };
}

/** An activity with the fields that differ from what it was in the base; nothing when none does. */
export function changeOf(before: Activity, base: Schedule, after: Activity, current: Schedule): ChangedActivity[] {
  // Row numbers move when a row is inserted, so one in place of another is no change of the
  // Activity ID. A row number that gives way to another kind of ID still is.
  const changes = comparedFields.flatMap(([field, textOf]) => {
    // Each side is read by its own schedule: 50 hours at 10 a day and 40 at 8 are both 5d, and so
    // the same.
    const texts = { before: textOf(before, base), after: textOf(after, current) };
    const isSame =
      texts.before === texts.after ||
      (field === 'Activity ID' && isRowNumber(texts.before) && isRowNumber(texts.after));
    return isSame ? [] : { field, ...texts };
  });
  return changes.length === 0 ? [] : [{ ...named(after), changes }];
}

export function named({ code, name }: Activity): ComparedActivity {
  return { code, name };
}

/**
 * The finish comes from the whole list, the count only from what countedActivities leaves of it.
 */
export function issueOf({ projectCode, dataDate, activities }: Schedule): ComparedIssue {
  return {
    code: projectCode,
    dataDate,
    finish: latestFinish(activities),
    activities: countedActivities(activities).length,
  };
}
