import { groupedBy } from '../src/basics/grouping';
import { randomNumbers } from '../src/basics/random-numbers.fixture';
import { dayMs } from '../src/basics/time';
import type { Assignment, Resource } from '../src/core/schedule/resources';
import type { Schedule } from '../src/core/schedule/schedule';
import { scheduleSpan } from '../src/core/schedule/span';

/** The project with crews that have limits and prices, and two of them at work on every activity. */
export function withResources(schedule: Schedule, resourceCount: number): Schedule {
  const random = randomNumbers(7);
  const resources = Array.from(
    { length: resourceCount },
    (_, r): Resource => ({
      id: `r${r}`,
      code: `CREW${r + 1}`,
      name: `Crew ${r + 1}`,
      type: 'labor',
      unit: 'h',
      pricePerUnit: 40 + r,
    }),
  );
  const assignments: Assignment[] = [];
  for (const { id, originalDurationHours, remainingDurationHours } of schedule.activities) {
    for (let part = 0; part < 2; part++) {
      const { id: resourceId, pricePerUnit } = resources[Math.floor(random() * resourceCount)];
      const budgetQty = originalDurationHours!;
      const remainingQty = remainingDurationHours!;
      const actualQty = budgetQty - remainingQty;
      assignments.push({
        id: `${id}-${part}`,
        activityId: id,
        resourceId,
        budgetQty,
        actualQty,
        remainingQty,
        budgetCost: budgetQty * pricePerUnit,
        actualCost: actualQty * pricePerUnit,
        remainingCost: remainingQty * pricePerUnit,
      });
    }
  }
  // Half as much again as is needed on average, so that the busy times of each crew have to be spread.
  const weeks = (scheduleSpan(schedule)!.finish - schedule.dataDate!) / (7 * dayMs);
  const open = groupedBy(assignments, ({ resourceId }) => resourceId);
  const limited = resources.map((resource) => {
    const hours = open.get(resource.id)!.reduce((sum, { remainingQty }) => sum + remainingQty, 0);
    return { ...resource, maxUnitsPerHour: Math.ceil((1.5 * hours) / (weeks * 40)) };
  });
  return { ...schedule, resources: limited, assignments };
}
