import { entryOf } from '../../basics/grouping';
import { roundTo } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { dayMs, hourMs, type Time, utcDayStart } from '../../basics/time';
import { withFields } from '../../basics/unchanged';
import type { WorkCalendar } from '../calendar/calendar';
import { workHoursBetween } from '../calendar/work-time';
import { byId } from '../schedule/lookups';
import type { Assignment, RateEntry, Resource, Role, WorkShift } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { type Distribution, linear, spreadInPeriod } from './curves';

/** Whatever has prices: a resource, a role, or the price that overrides them. */
export type RateHolder = Pick<Resource | Role, 'pricePerUnit' | 'prices' | 'rates'>;

export const priceLevelLabels = [
  'Price / Unit',
  'Price / Unit 2',
  'Price / Unit 3',
  'Price / Unit 4',
  'Price / Unit 5',
];

const byDate = remembered((rates: readonly RateEntry[]) => [...rates].sort((a, b) => a.from - b.from));

/** The dated rates of a resource or role in the order in which they come into force. */
export function datedRates({ rates }: RateHolder): readonly RateEntry[] {
  return rates && rates.length > 0 ? byDate(rates) : [];
}

/** The plain prices of a resource or role, or those of one of its dated rates. */
export interface PriceHolder {
  pricePerUnit: number;
  prices?: number[] | undefined;
}

/** A price by the place of its level in `priceLevelLabels`, 0 being the price per unit. */
export function priceAtLevel({ pricePerUnit, prices }: PriceHolder, place: number): number {
  return place <= 0 ? pricePerUnit : (prices?.[place] ?? 0);
}

/** The holder with another price at a level. A list of prices is only kept while one beyond the first level is set. */
export function withPriceLevel<Holder extends PriceHolder>(holder: Holder, place: number, price: number): Holder {
  if (priceAtLevel(holder, place) === price) return holder;
  const prices = priceLevelLabels.map((_, level) => priceAtLevel(holder, level)).with(place, price);
  const changed: Holder = { ...holder, pricePerUnit: prices[0], prices };
  if (prices.slice(1).every((other) => other === 0)) delete changed.prices;
  return changed;
}

/** The price per unit that is in force at a time; levels go from 1 to 5. */
export function priceAt(holder: RateHolder | null | undefined, time: Time, level = 1): number {
  if (!holder) return 0;
  let price = priceAtLevel(holder, level - 1);
  for (const { from, pricePerUnit, prices = holder.prices } of datedRates(holder)) {
    if (from > time) break;
    price = priceAtLevel({ pricePerUnit, prices }, level - 1);
  }
  return price;
}

/** The units per working hour that a resource or role can deliver at a time; none when it has no limit. */
export function maxUnitsAt(resource: Resource | Role, time: Time): number | undefined {
  let limit = resource.maxUnitsPerHour;
  for (const { from, maxUnitsPerHour } of datedRates(resource)) {
    if (from > time) break;
    limit = maxUnitsPerHour ?? limit;
  }
  return limit;
}

/** The units that a shift provides on the day that begins at a time. */
export function shiftCapacity({ periods }: WorkShift, calendar: WorkCalendar, day: Time): number {
  const sorted = [...periods].sort((a, b) => a.start - b.start);
  return sorted.reduce((units, { start, maxUnits }, index) => {
    const end = sorted[index + 1]?.start ?? 24;
    return units + maxUnits * workHoursBetween(calendar, day + start * hourMs, day + end * hourMs);
  }, 0);
}

/** What a quantity costs that is spent from one time to another, at the prices of each day. */
export function costOverTime(
  holder: RateHolder | null | undefined,
  quantity: number,
  from: Time,
  to: Time,
  distribution: Distribution = linear,
  level = 1,
): number {
  if (!holder) return 0;
  const changes = datedRates(holder).filter((rate) => rate.from > from && rate.from < to);
  if (to <= from || changes.length === 0) return quantity * priceAt(holder, from, level);
  // The price of a day is that of its start, so each price holds for a run of whole days.
  let cost = 0;
  let start = utcDayStart(from);
  for (const { from: change } of changes) {
    const end = utcDayStart(change + dayMs - 1);
    cost +=
      spreadInPeriod(quantity, from, to, start, end, distribution) * priceAt(holder, Math.max(start, from), level);
    start = end;
  }
  return cost + spreadInPeriod(quantity, from, to, start, to, distribution) * priceAt(holder, start, level);
}

/** Whose prices an assignment is charged at; null when neither its resource nor its role exists. */
export function rateHolder(schedule: Schedule, assignment: Assignment): RateHolder | null {
  const { rateSource, priceOverride, resourceId, roleId } = assignment;
  if (rateSource === 'override') return { pricePerUnit: priceOverride ?? 0 };
  const resource = byId(schedule.resources).get(resourceId) ?? null;
  const role = (roleId && schedule.roles && byId(schedule.roles).get(roleId)) || null;
  return rateSource === 'role' ? (role ?? resource) : (resource ?? role);
}

/** An assignment whose units cost a price each. Costs without any units are a lump sum and stay. */
export function withPrice(assignment: Assignment, price: number): Assignment {
  if (!hasUnits(assignment)) return assignment;
  const { budgetQty, actualQty, remainingQty } = assignment;
  return withFields(assignment, {
    budgetCost: roundTo(budgetQty * price, 2),
    actualCost: roundTo(actualQty * price, 2),
    remainingCost: roundTo(remainingQty * price, 2),
  });
}

export function hasUnits({ budgetQty, actualQty, remainingQty }: Assignment): boolean {
  return budgetQty !== 0 || actualQty !== 0 || remainingQty !== 0;
}

const resourcesByRole = remembered((resources: readonly Resource[]): ReadonlyMap<string, readonly Resource[]> => {
  const found = new Map<string, Resource[]>();
  for (const resource of resources) {
    for (const roleId of new Set(resource.roleIds)) entryOf(found, roleId, () => []).push(resource);
  }
  return found;
});

/** The resources that can fill a role. */
export function resourcesWithRole({ resources }: Pick<Schedule, 'resources'>, roleId: string): readonly Resource[] {
  return resourcesByRole(resources).get(roleId) ?? [];
}
