import { entryOf } from '../../basics/grouping';
import { keptWhile, remembered, rememberedLast, rememberedTogether } from '../../basics/remembered';
import { haveSame } from '../../basics/unchanged';
import type { Activity } from './activity';
import type { Assignment } from './resources';
import type { Schedule } from './schedule';
import { withoutFileTables } from './xer-source';

/** What says when work is done, beside the activities and whoever is on them. */
const termFields = [
  'dataDate',
  'noStatusDate',
  'projects',
  'wbs',
  'calendars',
  'defaultCalendarId',
  'curves',
  'periods',
  'financialPeriods',
  'scheduleOptions',
  'sourceFormat',
] as const satisfies (keyof Schedule)[];

const kept = keptWhile<Schedule>(
  (one, other) =>
    haveSame(termFields, [one], [other]) && haveSame(['id', 'type', 'calendarId'], one.resources, other.resources),
);

/**
 * A project without its activities and whoever is on them. It stays the very same until something changes that says when they are
 * worked on, so what was worked out by it for some activities outlasts edits of others, and another name or price.
 */
export const workTerms = remembered(
  (schedule: Schedule): Schedule =>
    // The last terms outlast their project, so nothing large may hang on them.
    kept({
      ...withoutFileTables(schedule),
      activities: [],
      assignments: [],
      // Of several projects that are open as one, it tells which of them an activity belongs to.
      wbs: schedule.projects?.length ? schedule.wbs : noWbs,
      relationships: [],
    }),
);

/** The very same each time, so that terms stay the same with it. */
const noWbs: Schedule['wbs'] = [];

/** A project on such terms that has only some activities, with all that is assigned to them. */
export function partOfWork(
  terms: Schedule,
  activities: readonly Activity[],
  assignments: readonly Assignment[],
): Schedule {
  return { ...terms, activities: activities as Activity[], assignments: assignments as Assignment[] };
}

/** A function that works something out for each resource once, until somebody's work or when it is done changes. */
export function rememberedByResource<Result>(compute: (schedule: Schedule, resourceId: string) => Result) {
  const known = rememberedTogether((_activities: readonly Activity[], _assignments: readonly Assignment[]) =>
    rememberedLast((_terms: Schedule) => new Map<string, Result>()),
  );
  return (schedule: Schedule, resourceId: string): Result =>
    entryOf(known(schedule.activities, schedule.assignments)(workTerms(schedule)), resourceId, () =>
      compute(schedule, resourceId),
    );
}
