import { roundTo } from '../../basics/numbers';
import { eachInSteps, type Steps } from '../../basics/steps';
import { withSettings } from '../../basics/unchanged';
import { currentPrice } from '../cost/assignment-costs';
import { datedRates, type Prices, priceAt, pricesOf } from '../cost/rates';
import { limitingRecord } from '../engine/resource-days';
import { distinctResources, recordsOfResource } from '../merged-projects/same-resource';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';

/**
 * What changes when each resource that open projects share becomes a single one. That is the record whose limit and calendar all of
 * its work is held against. Work at the prices of another record keeps what it costs.
 */
export function* joinedResourcesInSteps(schedule: Schedule): Steps<Partial<Schedule>> {
  const joined = new Map<string, string>();
  for (const resource of distinctResources(schedule)) {
    const { id: kept } = limitingRecord(schedule, resource);
    for (const { id } of recordsOfResource(schedule, resource.id)) if (id !== kept) joined.set(id, kept);
  }
  if (joined.size === 0) return {};
  const assignments: Assignment[] = [];
  yield* eachInSteps(schedule.assignments, (assignment) => {
    const resourceId = joined.get(assignment.resourceId);
    assignments.push(resourceId === undefined ? assignment : handedTo(schedule, assignment, resourceId));
  });
  const resources = schedule.resources.filter(({ id }) => !joined.has(id));
  const { levelingOptions } = schedule;
  if (!levelingOptions?.resourceIds) return { assignments, resources };
  const resourceIds = [...new Set(levelingOptions.resourceIds.map((id) => joined.get(id) ?? id))];
  return { assignments, resources, levelingOptions: { ...levelingOptions, resourceIds } };
}

/** An assignment under another record of its resource. Where that has other prices, it gets a price of its own. */
function handedTo(schedule: Schedule, assignment: Assignment, resourceId: string): Assignment {
  const handed = { ...assignment, resourceId };
  const [before, after] = [assignment, handed].map((one) => pricesOf(schedule, one)!);
  if (haveSamePrices(before, after)) return handed;
  const { remainingQty, remainingCost } = assignment;
  // Of prices that change over time, what is left may cost a mixture.
  const isMixed = datedRates(before.holder).length > 0 && remainingQty !== 0 && remainingCost !== 0;
  const priceOverride = isMixed ? roundTo(remainingCost / remainingQty, 4) : currentPrice(schedule, assignment);
  return withSettings(handed, { rateSource: 'override', priceOverride });
}

function haveSamePrices(one: Prices, other: Prices): boolean {
  const changes = [one, other].flatMap(({ holder }) => datedRates(holder).map(({ from }) => from));
  const times = [Number.NEGATIVE_INFINITY, ...changes];
  return times.every((time) => priceAt(one.holder, time, one.level) === priceAt(other.holder, time, other.level));
}
