import { roundTo, sum } from '../../../basics/numbers';
import { type Activity, isMilestone } from '../../schedule/activity';
import { assignmentsOf } from '../../schedule/activity-records';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { changeWork, isWork, unitsOver, withWork } from './assignment-work';

/**
 * Shares all the work that an effort-driven task had among the people and machines that it has now, by their units. While
 * they are the same as before, each keeps its own.
 */
export function shareEffort(schedule: Schedule, task: Activity, before: readonly Assignment[]): Schedule {
  if (!task.effortDriven || isMilestone(task)) return schedule;
  const workersBefore = before.filter((one) => isWork(schedule, one));
  const workers = assignmentsOf(schedule, task.id).filter((one) => isWork(schedule, one));
  const ids = new Set([...workersBefore, ...workers].map(({ id }) => id));
  const areSame = ids.size === workersBefore.length && ids.size === workers.length;
  if (areSame || workersBefore.length === 0 || workers.length === 0) return schedule;

  const unitsOf = (assignment: Assignment) => unitsOver(assignment, task.originalDurationHours);
  const work = sum(workersBefore.map(({ budgetQty }) => budgetQty));
  const allUnits = sum(workers.map(unitsOf)) || 1;
  return changeWork(schedule, task.id, (assignment) => {
    const units = unitsOf(assignment);
    return withWork(schedule, { units: roundTo(units, 3), ...assignment }, roundTo((work * units) / allUnits, 2));
  });
}
