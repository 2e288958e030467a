import { SquareChartGantt } from 'lucide-react';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { selectedTasksInRowOrder } from '../../state/task-selection';
import { focusedActivity } from '../activities/selection';
import type { Command } from '../command';
import { hasTask, patchTasks } from './selected-tasks';

/** Puts the selected tasks on the timeline, which then shows; all come off it when the first of the project's list is there. */
export const toggleTimelineForSelection: Command = {
  label: 'Add to Timeline',
  icon: SquareChartGantt,
  enabled: hasTask,
  checked: () => focusedActivity()?.onTimeline === true,
  action: 'Changing the timeline',
  run: () => {
    const ids = new Set(selectedTasksInRowOrder());
    const first = projectStore.getState().schedule?.activities.find(({ id }) => ids.has(id));
    if (!first) return;
    const onTimeline = !first.onTimeline;
    const label = onTimeline ? 'Add to Timeline' : 'Remove from Timeline';
    if (patchTasks([...ids], label, () => ({ onTimeline })) && onTimeline) mspUiStore.setState({ showTimeline: true });
  },
};
