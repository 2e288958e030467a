import { withList } from '../../../basics/unchanged';
import { repriced } from '../../cost/assignment-costs';
import { changeRecord } from '../../edits/change-records';
import { withRepeatedRates } from '../../edits/dated-rates';
import type { Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';

/**
 * The project with a resource changed. Where its price is another, so is what its work will cost. Costs that were not worked out
 * from the price stay.
 */
export function changeResource(schedule: Schedule, id: string, change: (resource: Resource) => Resource): Schedule {
  const changed = changeRecord(schedule, 'resources', id, (resource) => withRepeatedRates(resource, change(resource)));
  if (changed === schedule) return schedule;
  const assignments = schedule.assignments.map((assignment) =>
    assignment.resourceId === id ? repriced(schedule, changed, assignment) : assignment,
  );
  return withList(changed, 'assignments', assignments);
}
