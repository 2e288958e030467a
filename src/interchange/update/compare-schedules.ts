import { eachInSteps, type Steps, stages } from '../../basics/steps';
import { daysBetween, formatShortDate, type Time } from '../../basics/time';
import type { Activity } from '../../core/schedule/activity';
import { countedActivities } from '../../core/schedule/counted';
import { byId, dayHours, hoursAsDays } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { latestFinish } from '../../core/schedule/span';
import { compareRelationshipsInSteps, type RelationshipChange } from './compare-relationships';
import { type Counterparts, counterparts } from './counterparts';

/** What sets the current issue of a schedule apart from an earlier one, the base. */
export interface ScheduleComparison {
  base: ComparedIssue;
  current: ComparedIssue;
  /** By how many days the current issue finishes later. */
  finishShiftDays: number | null;
  added: ComparedActivity[];
  deleted: ComparedActivity[];
  changed: ChangedActivity[];
  relationships: RelationshipChange[];
}

export interface ComparedIssue {
  code: string;
  dataDate: Time | null;
  finish: Time | null;
  activities: number;
}

export interface ComparedActivity {
  code: string;
  name: string;
}

export interface ChangedActivity extends ComparedActivity {
  changes: { field: ComparedField; before: string; after: string }[];
}

export type ComparedField = keyof typeof fieldTexts;

type FieldText = (activity: Activity, schedule: Schedule) => string;

/** The compared fields, as both sides of a claim would write them. */
const fieldTexts = {
  'Activity Name': ({ name }) => name,
  WBS: ({ wbsId }, { wbs }) => {
    const node = byId(wbs).get(wbsId ?? '');
    return node ? `${node.code} ${node.name}` : '';
  },
  'Activity Type': ({ type }) => type,
  Active: ({ inactive }) => (inactive ? 'No' : 'Yes'),
  Calendar: ({ calendarId }, { calendars }) =>
    calendarId === null ? 'Project default' : (byId(calendars).get(calendarId)?.name ?? calendarId),
  'Original Duration': daysText(({ originalDurationHours }) => originalDurationHours),
  'Remaining Duration': daysText(({ remainingDurationHours }) => remainingDurationHours),
  Start: ({ start }) => formatShortDate(start),
  Finish: ({ finish }) => formatShortDate(finish),
  'Actual Start': ({ actualStart }) => formatShortDate(actualStart),
  'Actual Finish': ({ actualFinish }) => formatShortDate(actualFinish),
  'Activity Status': ({ status }) => status,
  '% Complete': ({ percentComplete }) => `${Math.round(percentComplete)}%`,
  'Primary Constraint': ({ constraint }) =>
    constraint ? `${constraint.type} ${formatShortDate(constraint.date)}`.trimEnd() : '',
  'Total Float': daysText(({ totalFloatHours }) => totalFloatHours),
} satisfies Record<string, FieldText>;

const comparedFields = Object.entries(fieldTexts) as [ComparedField, FieldText][];

function daysText(hoursOf: (activity: Activity) => number | null): FieldText {
  return (activity, schedule) => {
    const days = hoursAsDays(hoursOf(activity), dayHours(schedule, activity), 1);
    return days === null ? '' : `${days}d`;
  };
}

/** Activities are paired as those of two issues of a schedule, or as one is told. */
export function* compareSchedulesInSteps(
  base: Schedule,
  current: Schedule,
  pair: (from: Schedule, to: Schedule) => Counterparts = counterparts,
): Steps<ScheduleComparison> {
  const [activities, relationships] = stages([3, 1]);
  const earlier = pair(current, base);
  const later = pair(base, current);
  const changed: ChangedActivity[] = [];
  yield* activities(
    eachInSteps(current.activities, (activity) => {
      const before = earlier.get(activity.id);
      const changes = before ? changesBetween(textsOf(before, base), textsOf(activity, current)) : [];
      if (changes.length > 0) changed.push({ ...named(activity), changes });
    }),
  );
  return {
    base: issue(base),
    current: issue(current),
    finishShiftDays: daysBetween(latestFinish(base.activities), latestFinish(current.activities), 0),
    added: current.activities.filter(({ id }) => !earlier.has(id)).map(named),
    deleted: base.activities.filter(({ id }) => !later.has(id)).map(named),
    changed,
    relationships: yield* relationships(compareRelationshipsInSteps(base, current, { earlier, later })),
  };
}

function textsOf(activity: Activity, schedule: Schedule): string[] {
  return comparedFields.map(([, textOf]) => textOf(activity, schedule));
}

function changesBetween(before: string[], after: string[]): ChangedActivity['changes'] {
  return comparedFields.flatMap(([field], place) =>
    before[place] === after[place] ? [] : { field, before: before[place], after: after[place] },
  );
}

function named({ code, name }: Activity): ComparedActivity {
  return { code, name };
}

function issue({ projectCode, dataDate, activities }: Schedule): ComparedIssue {
  return {
    code: projectCode,
    dataDate,
    finish: latestFinish(activities),
    activities: countedActivities(activities).length,
  };
}
