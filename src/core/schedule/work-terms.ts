import { keptWhile, remembered } from '../../basics/remembered';
import { haveSame } from '../../basics/unchanged';
import type { Activity } from './activity';
import type { Assignment } from './resources';
import type { Schedule } from './schedule';

/** What says when work is done, beside the activities and whoever is on them. */
const termFields = [
  'dataDate',
  'noStatusDate',
  'projects',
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
 * A project without its activities and all that says nothing of when they are worked on. It stays the very same until that
 * changes, so what was worked out by it for some activities outlasts edits of others, and another name or price.
 */
export const workTerms = remembered((schedule: Schedule): Schedule => {
  const none = {
    projectId: '',
    projectCode: '',
    projectName: '',
    activities: [],
    wbs: [],
    relationships: [],
    assignments: [],
  };
  const terms = Object.fromEntries(
    termFields.flatMap((field) => (field in schedule ? [[field, schedule[field]]] : [])),
  );
  return kept({ ...none, resources: schedule.resources, ...(terms as Pick<Schedule, (typeof termFields)[number]>) });
});

/** A project on such terms that has only some activities, with all that is assigned to them. */
export function partOfWork(
  terms: Schedule,
  activities: readonly Activity[],
  assignments: readonly Assignment[],
): Schedule {
  return { ...terms, activities: activities as Activity[], assignments: assignments as Assignment[] };
}
