import { mapActivities, withPatch } from '../../edits/change-activities';
import { notBegun } from '../../edits/progress';
import type { Schedule } from '../../schedule/schedule';

/**
 * Takes the start back from those tasks that have begun and are not complete, for planners who count a task only when it is
 * done. The ids are those of tasks that had not started before; whatever work goes on longer keeps its progress.
 */
export function withStartsTakenBack(
  schedule: Schedule,
  notStartedBefore: ReadonlySet<string>,
): { schedule: Schedule; takenBack: number } {
  let takenBack = 0;
  const changed = mapActivities(schedule, (task) => {
    if (task.status !== 'in-progress' || !notStartedBefore.has(task.id)) return task;
    takenBack++;
    return withPatch(task, notBegun(task));
  });
  return { schedule: changed, takenBack };
}
