import { withOwn } from '../merged-projects/member-sources';
import type { ActivityPatch } from '../schedule/activity';
import { activityMember, ownDataDate } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';
import { mapActivities, withPatch } from './change-activities';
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
 * Records that everything went as planned up to the project's own data date; without one, nothing changes. The plan is the
 * project itself, unless another state of it has the dates to go by.
 */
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
