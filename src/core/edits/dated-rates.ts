import { dayMs, type Time, utcDayStart, wallClockNow } from '../../basics/time';
import { datedRates } from '../cost/rates';
import type { RateEntry, Resource, Role } from '../schedule/resources';

/** The holder with one more dated rate, at the last price: from the data date on, or a year after the last one. */
export function addRate<Holder extends Resource | Role>(
  holder: Holder,
  dataDate: Time | null,
  now: Time = wallClockNow(),
): Holder {
  const rates = datedRates(holder);
  const last = rates.at(-1);
  const from = last ? utcDayStart(last.from) + 365 * dayMs : utcDayStart(dataDate ?? now);
  return { ...holder, rates: [...rates, { from, pricePerUnit: (last ?? holder).pricePerUnit }] };
}

/** The holder with another rate in the place of one of its own, or without that when there is none. */
export function replaceRate<Holder extends Resource | Role>(
  holder: Holder,
  rate: RateEntry,
  changed: RateEntry | null,
): Holder {
  const rates = datedRates(holder);
  if (changed === rate || !rates.includes(rate)) return holder;
  const next: Holder = { ...holder, rates: rates.flatMap((one) => (one === rate ? (changed ?? []) : one)) };
  if (next.rates?.length === 0) delete next.rates;
  return next;
}

/** A resource, role or dated rate with another limit of units per hour; null removes it. */
export function withMaxUnits<Holder extends Resource | Role | RateEntry>(holder: Holder, limit: number | null): Holder {
  const changed: Holder = { ...holder };
  if (limit === null) delete changed.maxUnitsPerHour;
  else changed.maxUnitsPerHour = Math.max(0, limit);
  return changed.maxUnitsPerHour === holder.maxUnitsPerHour ? holder : changed;
}
