import { mapActivities, withPatch } from '../../edits/change-activities';
import { withWorkUncounted } from '../../edits/earlier-plan';
import { notBegun } from '../../edits/progress';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';

/**
 * Takes the start back from those tasks that have begun and are not complete, for planners who count a task only when it is
 * done. The ids are those of tasks that had not started before; whatever work goes on longer keeps its progress. The next update
 * goes on from where they are.
 */
export function withStartsTakenBack(
  schedule: Schedule,
  notStartedBefore: ReadonlySet<string>,
): { schedule: Schedule; takenBack: number } {
  const underWay: Activity[] = [];
  const changed = mapActivities(schedule, (task) => {
    if (task.status !== 'in-progress' || !notStartedBefore.has(task.id)) return task;
    underWay.push(task);
    return withPatch(task, notBegun(task));
  });
  return { schedule: withWorkUncounted(changed, underWay), takenBack: underWay.length };
}
