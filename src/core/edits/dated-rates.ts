import { dayMs, type Time, utcDayStart, wallClockNow } from '../../basics/time';
import { datedRates, priceAtLevel, priceLevelLabels, withPriceLevel } from '../cost/rates';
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
  return changed && changed.maxUnitsPerHour !== rate.maxUnitsPerHour ? withLeveling(next) : next;
}

/**
 * A resource or role after an edit of its plain prices or limit. P6 also brings these as dated rates, which would hide the
 * edit: those that said the same before, up to the first that did not, say the same after it. An edit that goes on key by
 * key may meet a dated rate by chance, so it tells how the holder was before the first key.
 */
export function withRepeatedRates<Holder extends Resource | Role>(
  before: Holder,
  after: Holder,
  begun: Holder = before,
): Holder {
  if (after.rates !== before.rates) return after;
  const old = datedRates(after);
  let rates = old;
  for (const { plain, own, set } of terms) {
    const value = plain(after);
    if (value === plain(before)) continue;
    const said = plain(begun);
    const other = datedRates(begun).findIndex((rate) => (own(rate) ?? said) !== said);
    rates = rates.map((rate, place) =>
      (other < 0 || place < other) && own(rate) !== undefined ? set(rate, value) : rate,
    );
  }
  return rates.every((rate, place) => rate === old[place]) ? after : { ...after, rates: [...rates] };
}

/** What a dated rate says. What it has no word for stays as it is without it. */
interface Term {
  plain: (holder: Resource | Role) => number | undefined;
  own: (rate: RateEntry) => number | undefined;
  set: (rate: RateEntry, value: number | undefined) => RateEntry;
}

const terms: readonly Term[] = [
  ...priceLevelLabels.map(
    (_, level): Term => ({
      plain: (holder) => priceAtLevel(holder, level),
      own: (rate) => (level === 0 || rate.prices ? priceAtLevel(rate, level) : undefined),
      set: (rate, price = 0) => withPriceLevel(rate, level, price),
    }),
  ),
  {
    plain: ({ maxUnitsPerHour }) => maxUnitsPerHour,
    own: ({ maxUnitsPerHour }) => maxUnitsPerHour,
    set: (rate, limit) => withMaxUnits(rate, limit ?? null),
  },
];

/** A resource, role or dated rate with another limit of units per hour; null removes it. */
export function withMaxUnits<Holder extends Resource | Role | RateEntry>(holder: Holder, limit: number | null): Holder {
  const before = limit === null ? holder : withLeveling(holder);
  const changed: Holder = { ...before };
  if (limit === null) delete changed.maxUnitsPerHour;
  else changed.maxUnitsPerHour = Math.max(0, limit);
  return changed.maxUnitsPerHour === before.maxUnitsPerHour ? before : changed;
}

/** A resource that takes part in levelling, as whoever is given a limit does. */
export function withLeveling<Holder extends object>(holder: Holder): Holder {
  if (!('notLeveled' in holder)) return holder;
  const { notLeveled: _not, ...others } = holder;
  return others as Holder;
}
