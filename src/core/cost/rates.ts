import { entryOf } from '../../basics/grouping';
import { sum } from '../../basics/numbers';
import { remembered, rememberedTogether } from '../../basics/remembered';
import { dayMs, hourMs, type Time, utcDayStart } from '../../basics/time';
import { type WorkCalendar, withinHours } from '../calendar/calendar';
import { type Period, workBetween, workClock } from '../calendar/work-clock';
import { calendarOfResource } from '../merged-projects/same-resource';
import { byId } from '../schedule/lookups';
import type { Assignment, RateEntry, Resource, Role, WorkShift } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';

/** Whatever has prices: a resource, a role, or the price that overrides them. */
type RateHolder = Pick<Resource | Role, 'pricePerUnit' | 'prices' | 'rates'>;

export const priceLevelLabels = [
  'Price / Unit',
  'Price / Unit 2',
  'Price / Unit 3',
  'Price / Unit 4',
  'Price / Unit 5',
];

const byDate = remembered((rates: readonly RateEntry[]) => [...rates].sort((a, b) => a.from - b.from));

/** The dated rates of a resource or role in the order in which they come into force. */
export function datedRates({ rates }: Pick<RateHolder, 'rates'>): readonly RateEntry[] {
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
  let { pricePerUnit, prices } = holder;
  for (const rate of datedRates(holder)) {
    if (rate.from > time) break;
    pricePerUnit = rate.pricePerUnit;
    prices = rate.prices ?? prices;
  }
  return priceAtLevel({ pricePerUnit, prices }, level - 1);
}

/** The units per working hour that a resource or role can deliver at a time; none when it has no limit. */
export function maxUnitsAt(
  resource: Pick<Resource | Role, 'maxUnitsPerHour' | 'rates'>,
  time: Time,
): number | undefined {
  let limit = resource.maxUnitsPerHour;
  for (const { from, maxUnitsPerHour } of datedRates(resource)) {
    if (from > time) break;
    limit = maxUnitsPerHour ?? limit;
  }
  return limit;
}

/** Tells how many units there are from one time to another. */
export type Supply = (from: Time, to: Time) => number;

/** What a resource can give: by its shift, or by the limits of its dates, and as its own calendar works. Without a limit, it is one. */
export function supplyOf(
  schedule: Schedule,
  resource: Resource,
  calendar = calendarOfResource(schedule, resource),
): Supply {
  const { shiftId, maxUnitsPerHour = 1, rates } = resource;
  const shift = byId(schedule.shifts ?? []).get(shiftId ?? '');
  if (shift) {
    const parts = shiftParts(shift, calendar);
    return (from, to) => sum(parts.map(({ maxUnits, clock }) => (maxUnits * workBetween(clock, from, to)) / hourMs));
  }
  const clock = workClock(calendar);
  const limits = { maxUnitsPerHour, rates: rates ?? [] };
  return (from, to) =>
    sum(
      ratePeriods(limits, from, to).map(
        ([start, end]) => (maxUnitsAt(limits, start)! * workBetween(clock, start, end)) / hourMs,
      ),
    );
}

/** The most units per hour that a resource ever gives. */
export function largestLimit({ shifts = [] }: Pick<Schedule, 'shifts'>, resource: Resource): number {
  const { shiftId, maxUnitsPerHour = 1, rates = [] } = resource;
  const shift = byId(shifts).get(shiftId ?? '');
  if (shift) return Math.max(0, ...shift.periods.map(({ maxUnits }) => maxUnits));
  return Math.max(maxUnitsPerHour, ...rates.map((rate) => rate.maxUnitsPerHour ?? 0));
}

/** The working time of a calendar in each part of a shift. */
const shiftParts = rememberedTogether(({ periods }: WorkShift, calendar: WorkCalendar) => {
  const sorted = [...periods].sort((a, b) => a.start - b.start);
  return sorted.map(({ start, maxUnits }, place) => {
    const end = sorted[place + 1]?.start ?? 24;
    return { maxUnits, clock: workClock(withinHours(calendar, start, end)) };
  });
});

/**
 * The stretches of time that have the same dated rate. A day goes by what is in force when it begins, so each of them but the
 * first begins at midnight.
 */
export function ratePeriods(holder: Pick<RateHolder, 'rates'>, from: Time, to: Time): readonly Period[] {
  const periods: Period[] = [];
  let start = from;
  for (const rate of datedRates(holder)) {
    const end = utcDayStart(rate.from + dayMs - 1);
    if (end <= start) continue;
    if (end >= to) break;
    periods.push([start, end]);
    start = end;
  }
  return [...periods, [start, to]];
}

/** What the units of an assignment are charged at, and at which of the price levels from 1 to 5. */
export interface Prices {
  holder: RateHolder;
  level: number;
}

/** The prices of an assignment; null when neither its resource nor its role exists. */
export function pricesOf({ resources, roles }: Schedule, assignment: Assignment): Prices | null {
  const { rateSource, rateType: level = 1, priceOverride = 0, resourceId, roleId } = assignment;
  if (rateSource === 'override') return { holder: { pricePerUnit: priceOverride }, level: 1 };
  const resource = byId(resources).get(resourceId);
  const role = roleId && roles ? byId(roles).get(roleId) : undefined;
  const holder = rateSource === 'role' ? (role ?? resource) : (resource ?? role);
  return holder ? { holder, level } : null;
}

/** Whether units ever cost anything. */
export function hasPrice(prices: Prices): boolean {
  return pricesOverTime(prices).some((price) => price !== 0);
}

/** What a unit costs at first, and from each date on at which that changes. */
export function pricesOverTime({ holder, level }: Prices): number[] {
  const times = [Number.NEGATIVE_INFINITY, ...datedRates(holder).map(({ from }) => from)];
  return times.map((time) => priceAt(holder, time, level));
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
export function resourcesWithRole(resources: readonly Resource[], roleId: string): readonly Resource[] {
  return resourcesByRole(resources).get(roleId) ?? [];
}
