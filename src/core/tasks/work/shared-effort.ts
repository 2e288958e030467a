import { sum } from '../../../basics/numbers';
import { type Activity, isMilestone } from '../../schedule/activity';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { isWork, unitsOver, withOwnUnits } from '../../schedule/work-units';
import { withUnitsFromWork, withWorkLeft, workLeft } from './assignment-work';
import { taskTypeOf } from './task-type';

/**
 * The assignments that an effort-driven task has now, with all the work that was left before shared among them by their
 * units. While the same people and machines work on it, each keeps its own.
 */
export function withSharedEffort(
  schedule: Schedule,
  task: Activity,
  before: readonly Assignment[],
  after: Assignment[],
): Assignment[] {
  if (!task.effortDriven || isMilestone(task) || task.status === 'complete') return after;
  const workersBefore = before.filter((one) => isWork(schedule, one));
  const workers = after.filter((one) => isWork(schedule, one));
  const ids = new Set([...workersBefore, ...workers].map(({ id }) => id));
  const areSame = ids.size === workersBefore.length && ids.size === workers.length;
  if (areSame || workersBefore.length === 0 || workers.length === 0) return after;

  const hours = task.originalDurationHours ?? 0;
  const work = sum(workersBefore.map((one) => workLeft(task, one)));
  const allUnits = sum(workers.map((one) => unitsOver(one, hours))) || 1;
  return after.map((assignment) => {
    if (!isWork(schedule, assignment)) return assignment;
    const share = (work * unitsOver(assignment, hours)) / allUnits;
    const shared = withWorkLeft(schedule, task, withOwnUnits(assignment, hours), share);
    return taskTypeOf(task) === 'fixed-duration' ? withUnitsFromWork(schedule, task, shared) : shared;
  });
}
