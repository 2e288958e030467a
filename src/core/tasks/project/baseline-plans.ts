import { formatDay } from '../../../basics/dates';
import { wallClockAt } from '../../../basics/time';
import {
  type ChosenActivities,
  clearFromBaseline,
  createBaseline,
  deleteBaseline,
  refreshBaseline,
} from '../../edits/baselines';
import { assignedBaseline, isHeldAgainstPlan } from '../../schedule/assigned-baseline';
import type { Schedule, StoredBaseline } from '../../schedule/schedule';

/** What a plan is called, a stored one among the stored baselines. Number 0 is the project's own baseline. */
export function planName(number: number, isInterim: boolean): string {
  if (isInterim) return `Interim plan ${number}`;
  return number === 0 ? 'Baseline' : `Baseline ${number}`;
}

/** Whether a plan holds dates that setting it anew would overwrite. */
export function isPlanSaved(schedule: Schedule, number: number, isInterim: boolean): boolean {
  if (number === 0) {
    return schedule.activities.some(
      (activity) => activity.baselineStart !== null && !isHeldAgainstPlan(schedule, activity),
    );
  }
  return findPlan(schedule, planName(number, isInterim)) !== undefined;
}

/** A plan in a list to choose from, with the day on which it was last saved. Those of a file often come without a day. */
export function baselineLabel(schedule: Schedule, number: number, isInterim: boolean): string {
  const label = isInterim ? `Start${number}/Finish${number}` : planName(number, false);
  if (!isPlanSaved(schedule, number, isInterim)) return label;
  const moment =
    number === 0 ? assignedBaseline(schedule)?.assignedAt : findPlan(schedule, planName(number, isInterim))?.createdAt;
  const savedAt = Date.parse(moment ?? '');
  return `${label} (last saved on ${savedAt > 0 ? formatDay(wallClockAt(savedAt)) : 'file'})`;
}

export function findPlan({ baselines }: Schedule, name: string): StoredBaseline | undefined {
  return baselines?.find((baseline) => baseline.name === name);
}

/** Takes tasks as they are into the stored baseline of a name; other tasks keep what it has of them. */
export function withPlan(schedule: Schedule, name: string, tasks: ChosenActivities): Schedule {
  const plan = findPlan(schedule, name);
  return plan ? refreshBaseline(schedule, plan.id, tasks) : createBaseline(schedule, name, tasks).schedule;
}

/** Takes tasks out of the stored baseline of a name. For the entire project, it goes itself. */
export function withoutPlan(schedule: Schedule, name: string, tasks: ChosenActivities): Schedule {
  const plan = findPlan(schedule, name);
  if (!plan) return schedule;
  return tasks ? clearFromBaseline(schedule, plan.id, tasks) : deleteBaseline(schedule, plan.id);
}
