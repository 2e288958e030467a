import { isRecord } from '../basics/shapes';
import { eachInSteps, resultOf, type Steps } from '../basics/steps';
import { withOwn } from '../core/merged-projects/member-sources';
import type { Activity } from '../core/schedule/activity';
import { countAgreed } from '../core/schedule/baselines';
import { byId, projectCalendar } from '../core/schedule/lookups';
import { datesOfAll, memberActivities } from '../core/schedule/own-project';
import { withIdleUnmarked } from '../core/schedule/run-marks';
import type { Schedule } from '../core/schedule/schedule';
import { withBaselinesById } from './baselines-by-id';
import { caughtUpWithMsp } from './mspdi/catch-up';
import { memberWithCopies } from './stored-copies';
import {
  type Check,
  filing,
  isSoundProject,
  noWork,
  nullableFields,
  optionalRecordFields,
  recordFields,
  registerRowFields,
  usualCalendar,
  usualResource,
  usualRole,
} from './stored-schedule-fields';
import { caughtUpWithXer } from './xer/catch-up';

/**
 * A schedule from outside, ready to be opened: what it may lack is filled in, and what refers to nothing is let go.
 * Throws when it is no schedule, so that no screen meets half of one.
 */
export function openStoredSchedule(stored: unknown): Schedule {
  return resultOf(openStoredScheduleInSteps(stored));
}

/** The same in short steps, whose shares are those of one list after the other. */
export function* openStoredScheduleInSteps(stored: unknown): Steps<Schedule> {
  if (!isRecord(stored) || (!stored.projectCode && !stored.activities)) throw new Error('The file holds no schedule.');
  const present = Object.entries(stored).filter(([, value]) => value != null);
  const schedule: Record<string, unknown> = {
    projectId: '',
    projectCode: '',
    projectName: '',
    dataDate: null,
    defaultCalendarId: null,
    ...Object.fromEntries(Object.keys(recordFields).map((list) => [list, []])),
    ...Object.fromEntries(present),
  };
  for (const [field, shape] of Object.entries(filing)) {
    if (!(field in schedule)) continue;
    schedule[field] = shape(schedule[field]);
    if (schedule[field] === undefined) delete schedule[field];
  }
  yield* checkSchedule(schedule);
  const { resources, roles, assignments, projects, ...others } = yield* caughtUpWithXer(
    caughtUpWithMsp(withSoundPlaces(schedule as unknown as Schedule)),
  );
  const activities = byId(others.activities);
  const whole = withBaselinesById({
    ...others,
    ...(projects && { projects: projects.map(memberWithCopies) }),
    resources: resources.map((resource) => withDefaults(resource, usualResource)),
    ...(roles && { roles: roles.map((role) => withDefaults(role, usualRole)) }),
    assignments: assignments
      .filter(({ activityId }) => activities.has(activityId))
      .map((assignment) => withDefaults(assignment, noWork)),
  });
  return projects ? withSettingsOfEach(whole) : whole;
}

/** Earlier builds kept aside for the whole what had been set for all projects that were open as one. */
function withSettingsOfEach({ baselineInfo, ...schedule }: Schedule): Schedule {
  const { dataDate, projects = [] } = schedule;
  const isSetForAll = dataDate !== datesOfAll(projects).dataDate;
  const activities = schedule.activities.map((activity) => withoutNamedDefault(schedule, activity));
  return withOwn({ ...schedule, activities }, null, (_, key) => ({
    ...(isSetForAll && { dataDate }),
    ...(baselineInfo && { baselineInfo: { ...baselineInfo, ...countAgreed(memberActivities(schedule, key)) } }),
  }));
}

/** They also named the default calendar of its project for each activity that had none. */
function withoutNamedDefault(schedule: Schedule, activity: Activity & { onProjectCalendar?: true }): Activity {
  if (!activity.onProjectCalendar) return activity;
  const { onProjectCalendar, ...own } = activity;
  return own.calendarId === projectCalendar(schedule, own).id ? { ...own, calendarId: null } : own;
}

function* checkSchedule(schedule: Record<string, unknown>): Steps {
  if (!isSoundProject(schedule)) throw new Error('The schedule in the file is damaged.');
  for (const [list, fields] of Object.entries({ ...recordFields, ...optionalRecordFields }))
    yield* checkRecords(list, schedule[list] === undefined ? [] : schedule[list], fields);
  for (const [kind, rows] of Object.entries(schedule.registers ?? {}))
    yield* checkRecords(kind, rows, registerRowFields);
  for (const { rest } of (schedule.projects ?? []) as { rest: Record<string, unknown> }[]) yield* checkSchedule(rest);
}

function* checkRecords(list: string, records: unknown, fields: Record<string, Check>): Steps {
  if (!Array.isArray(records)) throw new Error(`The schedule in the file is damaged: ${list} is no list.`);
  // Projects that are open as one go by keys.
  const name = 'key' in fields ? 'key' : 'id';
  const ids = new Set<unknown>();
  const checks = Object.entries(fields);
  yield* eachInSteps(records, (record, index) => {
    const isTwin = isRecord(record) && name in fields && record[name] != null && ids.has(record[name]);
    const wrong = isRecord(record) ? checks.find(([field, check]) => !check(record[field]))?.[0] : 'record';
    if (wrong === undefined && !isTwin) {
      ids.add(record[name]);
      return;
    }
    const problem = wrong === undefined ? `the ${name} of another one` : `no proper ${wrong}`;
    throw new Error(`The schedule in the file is damaged: entry ${index + 1} of ${list} has ${problem}.`);
  });
}

function withSoundPlaces(schedule: Schedule): Schedule {
  const missing = {
    ...Object.fromEntries(Object.keys(nullableFields).map((field) => [field, null])),
    splits: undefined,
  };
  const wbsIds = new Set(schedule.wbs.map((node) => node.id));
  const calendarIds = new Set(schedule.calendars.map((calendar) => calendar.id));
  const activities = schedule.activities.map((activity) => {
    const whole = withDefaults(activity, missing);
    const wbsId = whole.wbsId !== null && wbsIds.has(whole.wbsId) ? whole.wbsId : null;
    const calendarId = whole.calendarId !== null && calendarIds.has(whole.calendarId) ? whole.calendarId : null;
    return wbsId === whole.wbsId && calendarId === whole.calendarId ? whole : { ...whole, wbsId, calendarId };
  });
  const calendars = schedule.calendars.map((calendar) => withDefaults(calendar, usualCalendar));
  return {
    ...schedule,
    activities: withIdleUnmarked(activities),
    calendars,
    wbs: schedule.wbs.map((node) => withDefaults(node, { parentId: null })),
  };
}

/**
 * The record with what it lacks. Records that lack nothing stay as they were read: copies that are put together from
 * two records are several times slower to work with, in all that is computed from them later.
 */
function withDefaults<Item extends object>(record: Item, defaults: object): Item {
  const lacking = Object.entries(defaults).filter(([field]) => record[field as keyof Item] == null);
  return lacking.every(([field, value]) => record[field as keyof Item] === value)
    ? record
    : { ...record, ...Object.fromEntries(lacking) };
}
