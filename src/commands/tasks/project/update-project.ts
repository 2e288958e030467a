import { formatGiven } from '../../../basics/dates';
import type { Time } from '../../../basics/time';
import { dayOrTime, statusOn } from '../../../core/schedule/day-edges';
import { projectAlone } from '../../../core/schedule/project-alone';
import { withStartsTakenBack } from '../../../core/tasks/project/whole-progress';
import { projectStore } from '../../../state/project-store';
import { commitResult, setStatusText } from '../../commit-schedule';
import { recordProgress } from '../../update-progress';
import { neededTasks } from '../selected-tasks';
import type { PlanScope } from './baseline-plans';

/**
 * Records that the active tasks went as planned through a day, or up to an hour of it, which becomes the status date. With
 * `wholeOnly`, tasks that would only have begun by then stay as if they had not; that is an undo step of its own. False when it
 * was refused.
 */
export function updateProjectTo(date: Time, scope: PlanScope, wholeOnly = false): boolean {
  const { schedule } = projectStore.getState();
  const selected = scope === 'selected' ? new Set(neededTasks()) : null;
  if (!schedule || selected?.size === 0) return false;
  const tasks = schedule.activities.filter(({ id, inactive }) => !inactive && (!selected || selected.has(id)));
  const notStarted = new Set(tasks.filter(({ status }) => status === 'not-started').map(({ id }) => id));

  const result = recordProgress(date, selected ? tasks.map(({ id }) => id) : undefined, 'Update project', statusOn);
  if (!result) return false;
  const takenBack = wholeOnly
    ? (commitResult((now) => withStartsTakenBack(now, notStarted), 'Update project (0/100)')?.takenBack ?? 0)
    : 0;
  const { started, finished, progressed } = result;
  const reached = formatGiven(dayOrTime(date, (day) => statusOn(projectAlone(schedule, null), day)));
  setStatusText(
    `Updated to ${reached}: ${started - takenBack} started, ${finished} completed, ${progressed - takenBack} in progress.`,
  );
  return true;
}
