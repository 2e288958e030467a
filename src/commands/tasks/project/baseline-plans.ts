import { counted } from '../../../basics/texts';
import { type ChosenActivities, clearBaseline, setBaseline } from '../../../core/edits/baselines';
import { findPlan, planName, withoutPlan, withPlan } from '../../../core/tasks/project/baseline-plans';
import { projectStore } from '../../../state/project-store';
import { selectedTasksInRowOrder } from '../../../state/task-selection';
import { commitSchedule, setStatusText } from '../../commit-schedule';

export type PlanScope = 'project' | 'selected';

/**
 * Takes the dates of the tasks as they are into one of the plans that a project keeps: number 0 is its own baseline, 1 to
 * 10 are stored ones. False when it was refused.
 */
export function setBaselinePlan(number: number, scope: PlanScope, isInterim = false): boolean {
  const tasks = tasksIn(scope);
  if (tasks?.size === 0) {
    setStatusText('Select the tasks to baseline.');
    return false;
  }
  const whose = tasks ? `${counted(tasks.size, 'selected task')}` : 'the entire project';
  if (isProjectBaseline(number, isInterim)) {
    const isTaken = commitSchedule((schedule) => setBaseline(schedule, tasks), 'Set baseline');
    if (isTaken) setStatusText(`Baseline set for ${whose}.`);
    return isTaken;
  }
  const name = planName(number, isInterim);
  const isTaken = commitSchedule((schedule) => withPlan(schedule, name, tasks), `Set ${name}`);
  if (isTaken) setStatusText(`${name} saved for ${whose}.`);
  return isTaken;
}

/** Takes the dates of the tasks out of one of those plans. False when it was refused. */
export function clearBaselinePlan(number: number, scope: PlanScope, isInterim = false): boolean {
  const { schedule } = projectStore.getState();
  const tasks = tasksIn(scope);
  if (!schedule || tasks?.size === 0) return false;
  if (isProjectBaseline(number, isInterim)) {
    return commitSchedule((current) => clearBaseline(current, tasks), 'Clear baseline');
  }
  const name = planName(number, isInterim);
  if (findPlan(schedule, name)) return commitSchedule((current) => withoutPlan(current, name, tasks), `Clear ${name}`);
  setStatusText(`${name} has not been saved.`);
  return true;
}

function tasksIn(scope: PlanScope): ChosenActivities {
  return scope === 'selected' ? new Set(selectedTasksInRowOrder()) : null;
}

function isProjectBaseline(number: number, isInterim: boolean): boolean {
  return number === 0 && !isInterim;
}
