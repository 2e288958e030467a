import { Calculator, Eraser, Gauge } from 'lucide-react';
import { counted } from '../../basics/texts';
import { recalculateAssignmentCosts } from '../../core/cost/assignment-costs';
import { progressToDataDate, removeProgress } from '../../core/edits/progress';
import { projectStore } from '../../state/project-store';
import { type Command, hasProject } from '../command';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { scheduleIfConfirmed } from '../questions';
import { hasSelection, onSelection } from './selection';

export const estimateProgress: Command = {
  label: 'Estimate Progress (selected)',
  icon: Gauge,
  enabled: hasProject,
  action: 'Estimating progress',
  run: onSelection((schedule, ids) => {
    const result = progressToDataDate(schedule, ids.length > 0 ? ids : undefined);
    if (!commitSchedule(() => result.schedule, 'Estimate progress')) return;
    const { started, finished, progressed } = result;
    setStatusText(
      `Estimated progress to the data date: ${started} started, ${finished} finished, ${progressed} in progress.`,
    );
  }),
};

export const removeProgressOfSelected: Command = {
  label: 'Remove Progress (selected)',
  icon: Eraser,
  enabled: hasSelection,
  action: 'Removing progress',
  run: onSelection(async (_, ids) => {
    const schedule = await scheduleIfConfirmed(`Remove all progress from ${counted(ids.length, 'activity')}?`);
    if (!schedule) return;
    const { schedule: reset, changed } = removeProgress(schedule, ids);
    if (!commitSchedule(() => reset, 'Remove progress')) return;
    setStatusText(`Removed progress from ${counted(changed, 'activity')}. Press F9 to reschedule.`);
  }),
};

export const recalculateCosts: Command = {
  label: 'Recalculate Assignment Costs',
  icon: Calculator,
  enabled: hasProject,
  action: 'Recalculating costs',
  run: () => {
    const { schedule } = projectStore.getState();
    if (!schedule) return;
    const { schedule: priced, changed } = recalculateAssignmentCosts(schedule);
    // A copy, so that this is an undo step even when no cost has changed.
    if (!commitSchedule(() => ({ ...priced }), 'Recalculate assignment costs')) return;
    setStatusText(`Recalculated costs on ${counted(changed, 'assignment')} from resource prices.`);
  },
};
