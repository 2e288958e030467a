import type { Steps } from '../../basics/steps';
import { latest } from '../../basics/time';
import { type Activity, hoursToDo, isMilestone } from '../schedule/activity';
import { dayHours, findActivity } from '../schedule/lookups';
import { restOf } from '../schedule/rest';
import type { Schedule } from '../schedule/schedule';

/** More than any float or typed date leaves room for. */
const addedDays = 600;

/**
 * Whether the finish of a project hangs on its work, and not on a typed date: on a copy, the work that leads the longest path
 * takes much longer, and the finish has to move along. It takes two scheduling runs, and fails as they do.
 */
export function* testCriticalPath(project: Schedule, run: (project: Schedule) => Schedule): Steps<boolean> {
  const scheduled = run(project);
  yield 0.5;
  const path = scheduled.activities.filter(({ longestPath }) => longestPath);
  const first = firstWork(scheduled, path);
  if (!first) return false;
  const { activities } = run(prolonged(scheduled, first));
  const finish = latest(path.map((activity) => activity.finish))!;
  // Work that runs past a pinned successor ends late itself, but does not lead to the finish.
  return path.some((one) => one.finish === finish && findActivity(activities, one.id)!.finish! > finish);
}

/** The work that goes on first on a path. Where others wait only for its start, they don't mind how long it takes. */
function firstWork(schedule: Schedule, path: readonly Activity[]): Activity | null {
  const isOnPath = new Set(path.map(({ id }) => id));
  const drivers = { S: new Set<string>(), F: new Set<string>() };
  for (const { driving, type, predecessorId, successorId } of schedule.relationships) {
    if (driving && isOnPath.has(successorId)) drivers[type[0] as 'S' | 'F'].add(predecessorId);
  }
  let first: Activity | null = null;
  let earliest = Number.POSITIVE_INFINITY;
  for (const activity of path) {
    const { id, start } = activity;
    if (isMilestone(activity) || start === null || (drivers.S.has(id) && !drivers.F.has(id))) continue;
    const { from } = restOf(schedule, { ...activity, start });
    if (from < earliest) [first, earliest] = [activity, from];
  }
  return first;
}

function prolonged(schedule: Schedule, work: Activity): Schedule {
  const added = addedDays * dayHours(schedule, work);
  const longer: Activity = {
    ...work,
    originalDurationHours: (work.originalDurationHours ?? 0) + added,
    remainingDurationHours: hoursToDo(work) + added,
  };
  return { ...schedule, activities: schedule.activities.map((one) => (one === work ? longer : one)) };
}
