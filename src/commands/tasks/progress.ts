import { CircleCheckBig, Percent } from 'lucide-react';
import { counted } from '../../basics/texts';
import { formatShortDate } from '../../basics/time';
import { byOnePlan } from '../../core/edits/earlier-plan';
import { statusDateOf } from '../../core/schedule/data-dates';
import { doneTo } from '../../core/tasks/dates/task-dates';
import { projectStore } from '../../state/project-store';
import type { Command } from '../command';
import { setStatusText } from '../commit-schedule';
import { recordProgressToDataDate } from '../update-progress';
import { hasTask, neededTasks, patchTasks, type TaskChange } from './selected-tasks';

/** Each task is an undo step of its own, but for so many that they would push out all that was done before. */
const mostSteps = 20;

/** Sets the percent complete of the selected tasks. */
export function setSelectedPercent(percent: number): Command {
  const change: TaskChange = (task, context) => {
    const isSet = task.percentComplete === percent && (percent < 100 || task.status === 'complete');
    return isSet ? {} : doneTo(task, percent, context);
  };
  return {
    label: `${percent}%`,
    icon: Percent,
    enabled: hasTask,
    action: '% complete',
    run: () => {
      const ids = neededTasks();
      const steps = ids.length > mostSteps ? [ids] : ids.map((id) => [id]);
      const isTaken = byOnePlan(projectStore.getState().schedule, () =>
        steps.every((step) => patchTasks(step, 'Edit pct', change)),
      );
      if (isTaken && ids.length > 0) setStatusText(`${counted(ids.length, 'task')} set to ${percent}% complete.`);
    },
  };
}

/** Records the progress that the selected tasks should have at the status date. */
export const markOnTrack: Command = {
  label: 'Mark on Track',
  icon: CircleCheckBig,
  enabled: hasTask,
  action: 'Mark on track',
  run: () => {
    const ids = neededTasks();
    const { schedule } = projectStore.getState();
    if (!schedule || ids.length === 0) return;
    const statusDate = statusDateOf(schedule);
    if (statusDate === null) {
      setStatusText('Set the status date first (Project › Status Date).');
      return;
    }
    const result = recordProgressToDataDate(ids, 'Mark on track');
    if (!result) return;
    const { started, finished } = result;
    setStatusText(`Marked on track to ${formatShortDate(statusDate)}: ${started} started, ${finished} finished.`);
  },
};
