import type { Time } from '../../basics/time';
import { withOwn } from '../merged-projects/member-sources';
import type { ActivityPatch } from '../schedule/activity';
import { activityMember, membersOf, ownDataDate } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';
import { mapActivities, withPatch } from './change-activities';
import { withDataDate } from './data-date';
import { planOver } from './earlier-plan';
import { withPacesKept } from './paced-durations';
import { recorded } from './progress';

export interface ProgressResult {
  schedule: Schedule;
  started: number;
  finished: number;
  progressed: number;
}

/**
 * Records that everything went as planned up to a date, which becomes the data date; where only some activities are meant,
 * that of their projects. The plan is the project itself, unless another state of it has the dates to go by.
 */
export function progressToDate(
  schedule: Schedule,
  date: Time,
  activityIds?: readonly string[],
  plan: Schedule = schedule,
): ProgressResult {
  return progressToDataDate(withDataDateOf(schedule, date, activityIds), activityIds, plan);
}

/** The schedule with a data date for the projects of some activities, or for all. */
export function withDataDateOf(schedule: Schedule, date: Time, activityIds?: readonly string[]): Schedule {
  return withDataDate(schedule, date, activityIds ? membersOf(schedule, activityIds) : null);
}

/** The same up to the project's own data date; without one, nothing changes. */
export function progressToDataDate(
  schedule: Schedule,
  activityIds?: readonly string[],
  plan: Schedule = schedule,
): ProgressResult {
  const ids = activityIds && new Set(activityIds);
  const result: ProgressResult = { schedule, started: 0, finished: 0, progressed: 0 };
  /** The keys of projects with work that went on, but is not to be recorded. */
  const untold = new Set<string | null>();
  const progressed = mapActivities(schedule, (activity) => {
    const date = ownDataDate(schedule, activity);
    if (activity.inactive || date === null) return activity;
    const patch = recorded(schedule, activity, { asPlannedUntil: date, plan }) as ActivityPatch;
    if (!patch.status) return activity;
    if (ids && !ids.has(activity.id)) {
      untold.add(activityMember(schedule, activity));
      return activity;
    }
    if (activity.status === 'not-started') result.started++;
    if (patch.status === 'complete') result.finished++;
    else result.progressed++;
    return withPatch(activity, patch);
  });
  // What is left now goes on from the new data date.
  result.schedule = withOwn(withPacesKept(schedule, progressed), null, (project, key) =>
    untold.has(key) ? {} : planOver(project),
  );
  return result;
}
