import { ScissorsLineDashed, UnfoldHorizontal } from 'lucide-react';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { type Command, hasProject } from '../command';
import { setStatusText } from '../commit-schedule';

/** Has the next click on a bar split its task. */
export const splitTask: Command = {
  label: 'Split Task',
  icon: ScissorsLineDashed,
  enabled: hasProject,
  checked: () => mspUiStore.getState().splitMode,
  action: 'Split task',
  run: () => {
    const splitMode = !mspUiStore.getState().splitMode;
    mspUiStore.setState({ splitMode });
    if (splitMode) {
      setStatusText(
        'Split Task: click a bar where the work should stop. A one-day split is added; repeat to make it longer.',
      );
    }
  },
};

/** Lets a task be done without the pauses that interrupt it. */
export const removeSplitsOfTask: Command = {
  label: 'Remove Splits',
  icon: UnfoldHorizontal,
  enabled: () => hasSplits(),
  action: 'Remove splits',
  run: () => {},
};

function hasSplits(): boolean {
  const { schedule, selectedActivity } = projectStore.getState();
  return Boolean(schedule?.activities.find(({ id }) => id === selectedActivity)?.splits?.length);
}
