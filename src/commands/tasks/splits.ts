import { ScissorsLineDashed, UnfoldHorizontal } from 'lucide-react';
import type { Time } from '../../basics/time';
import { findActivity } from '../../core/schedule/lookups';
import { removeSplits, splitAtTime } from '../../core/tasks/dates/splits';
import { mspUiStore } from '../../state/msp-ui-store';
import { showsChart } from '../../state/msp-views';
import { projectStore } from '../../state/project-store';
import type { Command } from '../command';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { canWorkOnTasks } from './selected-tasks';

/** Has the next click on a bar split its task. */
export const splitTask: Command = {
  label: 'Split Task',
  icon: ScissorsLineDashed,
  enabled: (project) => canWorkOnTasks(project) && showsChart(mspUiStore.getState()),
  checked: () => mspUiStore.getState().splitMode,
  action: 'Split task',
  run: () => {
    const splitMode = !mspUiStore.getState().splitMode;
    mspUiStore.setState({ splitMode });
    const hint =
      'Split Task: click a bar where the work should stop. A one-day split is added; repeat to make it longer.';
    setStatusText(splitMode ? hint : '');
  },
};

/** Interrupts a task for a day at a time that was clicked within its bar. Split mode ends with it. */
export function splitTaskAt(taskId: string, time: Time): void {
  mspUiStore.setState({ splitMode: false });
  commitSchedule((schedule) => {
    const split = splitAtTime(schedule, taskId, time);
    if (split !== schedule) return split;
    throw new Error('Click inside the bar, away from its ends and after its progress, to split it.');
  }, 'Split task');
}

/** Lets a task be done without the pauses that interrupt it. */
export const removeSplitsOfTask: Command = {
  label: 'Remove Splits',
  icon: UnfoldHorizontal,
  enabled: ({ schedule, selectedActivity }) =>
    Boolean(schedule && selectedActivity && findActivity(schedule.activities, selectedActivity)?.splits?.length),
  action: 'Remove splits',
  run: () => {
    const { selectedActivity } = projectStore.getState();
    if (selectedActivity) commitSchedule((schedule) => removeSplits(schedule, selectedActivity), 'Remove splits');
  },
};
