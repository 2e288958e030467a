import { Flag } from 'lucide-react';
import { projectBaselineName } from '../core/edits/baselines';
import { hasUnscheduledWork } from '../core/engine/planned-dates';
import { isPlanSaved } from '../core/tasks/project/baseline-plans';
import { projectStore } from '../state/project-store';
import type { Command } from './command';
import { isConfirmed } from './questions';
import { runSchedule } from './run-schedule';
import { setBaselinePlan } from './tasks/project/baseline-plans';

/** Has the project compared from now on with the plan as it is. */
export const setBaseline: Command = {
  label: 'Set baseline',
  icon: Flag,
  enabled: ({ schedule }) => schedule !== null && schedule.activities.length > 0,
  action: 'Setting the baseline',
  takesTyping: true,
  run: async () => {
    const schedule = projectStore.getState().schedule!;
    const present = schedule.projects
      ? 'baselines of all open projects'
      : `baseline "${projectBaselineName(schedule)}"`;
    const question = `Replace the ${present} by the plan as it is now?`;
    if (isPlanSaved(schedule, 0, false) && !(await isConfirmed(question))) return;
    if (waitsForDates()) runSchedule();
    // A run that failed has said why.
    if (!waitsForDates()) setBaselinePlan(0, 'project');
  },
};

/** Whether there are edits that only a run will give their dates: a baseline without these would tell nothing. */
function waitsForDates(): boolean {
  const { schedule, scheduleDirty } = projectStore.getState();
  return scheduleDirty && hasUnscheduledWork(schedule!);
}
