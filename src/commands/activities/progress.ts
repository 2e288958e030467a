/*
 * Holds the commands that change progress and costs in the open project. Each gets a result from
 * the core or from the progress update, and reports its counts in the status line only once the
 * change has gone through. Estimating falls back to the whole project when nothing is selected,
 * whereas removing progress needs a selection and asks first.
 */
import { Calculator, Eraser, Gauge } from 'lucide-react';
import { counted } from '../../basics/texts';
import { recalculateAssignmentCosts } from '../../core/cost/costs-by-date';
import { removeProgress } from '../../core/edits/removed-progress';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { shownActivities } from '../../state/table-rows';
import { type Command, hasProject } from '../command';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { isConfirmed, scheduleIfConfirmed } from '../questions';
import { recordProgressToDataDate } from '../update-progress';
import { hasSelection, onSelection } from './selection';

export const estimateProgress: Command = {
  label: 'Estimate Progress (selected)',
  icon: Gauge,
  enabled: hasProject,
  action: 'Estimating progress',
  run: onSelection(async (project, ids) => {
    // No selection is passed on as undefined instead of an empty list, which stands for the whole
    // project. An empty list here does mean that nothing is selected, because onSelection stops
    // earlier when the selection is merely hidden.
    const estimated = ids.length > 0 ? ids : undefined;
    if (!estimated && !(await isWholeMeant(project))) return;
    const result = recordProgressToDataDate(estimated, 'Estimate progress');
    if (!result) return;
    const { started, finished, progressed } = result;
    setStatusText(
      `Estimated progress to the data date: ${started} started, ${finished} finished, ${progressed} in progress.`,
    );
  }),
};

/** Without a selection, the whole project is meant. Where some of it is hidden, the planner is asked. */
async function isWholeMeant({ activities: { length } }: Schedule): Promise<boolean> {
  // With 50 activities of which 47 are shown, 3 are hidden and the question names them. With none
  // hidden, the planner sees all that will change and is not asked.
  const hidden = length - shownActivities().length;
  if (hidden === 0) return true;
  const them = hidden === 1 ? 'one that is' : `${hidden} that are`;
  return isConfirmed(
    `Nothing is selected. Estimate the progress of all ${counted(length, 'activity')}, with ${them} not shown?`,
  );
}

export const removeProgressOfSelected: Command = {
  label: 'Remove Progress (selected)',
  icon: Eraser,
  enabled: hasSelection,
  action: 'Removing progress',
  run: onSelection(async (_, ids) => {
    // The removal works on the schedule that comes back with the answer, not on the one the
    // command was started with. The ids are still those from before the question.
    const schedule = await scheduleIfConfirmed(`Remove all progress from ${counted(ids.length, 'activity')}?`);
    if (!schedule) return;
    const { schedule: reset, changed } = removeProgress(schedule, ids);
    if (!commitSchedule(() => reset, 'Remove progress')) return;
    setStatusText(`Removed progress from ${counted(changed, 'activity')}. Press F9 to reschedule.`);
  }),
};

/**
 * Prices all assignments again, whatever is selected, so an open project is all it needs.
 */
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
