import { remembered, rememberedTogether } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { assignmentsOfResource } from '../../merged-projects/same-resource';
import { type Activity, isMilestone } from '../../schedule/activity';
import { countedActivities } from '../../schedule/counted';
import { findActivity } from '../../schedule/lookups';
import { type Assignment, hasLeft, type Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';

/** A task in the row of somebody who works on it, or among those on which nobody does. */
export interface TeamBar {
  task: Activity;
  /** Null where the task has none. */
  assignmentId: string | null;
  start: Time;
  finish: Time;
  /** Rows have two, one below the other. What finds neither of them free lies over others in the second. */
  lane: 0 | 1;
}

/** The people and machines, each of which has a row. */
export const workers = remembered((resources: readonly Resource[]): readonly Resource[] =>
  resources.filter(({ type }) => type !== 'material'),
);

/** What a resource works on, by start. */
export function barsOfWorker(schedule: Schedule, resourceId: string): readonly TeamBar[] {
  return assignedBars(countedActivities(schedule.activities), assignmentsOfResource(schedule, resourceId));
}

/** The first of the tasks that are still to be done and on which nobody works, by start. */
export function unassignedBars({ activities, assignments }: Schedule): readonly TeamBar[] {
  return openBars(countedActivities(activities), assignments);
}

const mostUnassigned = 300;

const assignedBars = rememberedTogether((activities: readonly Activity[], assigned: readonly Assignment[]) =>
  inLanes(assigned.flatMap((one) => (hasLeft(one) ? [] : [[findActivity(activities, one.activityId), one.id]]))),
);

const openBars = rememberedTogether((activities: readonly Activity[], assignments: readonly Assignment[]) => {
  const assigned = new Set(assignments.flatMap((one) => (hasLeft(one) ? [] : one.activityId)));
  const isOpen = (task: Activity) =>
    !assigned.has(task.id) && task.type !== 'wbs-summary' && !isMilestone(task) && task.status !== 'complete';
  return inLanes(
    activities.filter(isOpen).map((task) => [task, null]),
    mostUnassigned,
  );
});

/** The bars of a row. A task that has no dates yet has none. */
function inLanes(
  tasks: readonly (readonly [task: Activity | undefined, assignmentId: string | null])[],
  most = Infinity,
): readonly TeamBar[] {
  const bars: TeamBar[] = [];
  for (const [task, assignmentId] of tasks) {
    const { start = null, finish = null } = task ?? {};
    if (task && start !== null && finish !== null) bars.push({ task, assignmentId, start, finish, lane: 0 });
  }
  bars.sort((a, b) => a.start - b.start);
  let end = -Infinity;
  for (const bar of bars) {
    if (end > bar.start) bar.lane = 1;
    else end = Math.max(end, bar.finish);
  }
  return bars.slice(0, most);
}
