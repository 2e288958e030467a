import { dayMs, monthAbbrev, monthStartPlus, type Time, twoDigits } from '../../basics/time';
import { offsetOf, type Stretch, type Timescale, timeAt } from './timescale';

/** The periods that one row of a chart's head is divided into. They are numbered, so any of them is found at once. */
interface Tier {
  numberAt: (time: Time) => number;
  startOf: (number: number) => Time;
  /** Of the period that begins on a day, the longest name first. */
  names: (start: Date) => readonly string[];
}

/** The two rows of dates above a chart. */
export interface Tiers {
  top: Tier;
  bottom: Tier;
}

export interface TierCell extends Stretch {
  start: Time;
  names: readonly string[];
}

export function dayTier(names: Tier['names']): Tier {
  return evenTier(0, dayMs, names);
}

/** Weeks that begin on Monday. */
export function weekTier(names: Tier['names']): Tier {
  const aMonday = 4 * dayMs;
  return evenTier(aMonday, 7 * dayMs, names);
}

/** Periods of some months, counted from the year 0: 3 for quarters, 12 for years, 120 for decades. */
export function monthTier(months: number, names: Tier['names']): Tier {
  return {
    numberAt: (time) => {
      const date = new Date(time);
      return Math.floor((date.getUTCFullYear() * 12 + date.getUTCMonth()) / months);
    },
    startOf: (number) => monthStartPlus(0, number * months - 1970 * 12),
    names,
  };
}

export const weeks = weekTier((date) => [twoDigits(date.getUTCDate())]);

const fullYear = (date: Date) => String(date.getUTCFullYear()).padStart(4, '0');
const yearNames = (date: Date) => [fullYear(date), `'${fullYear(date).slice(-2)}`];

export const years = monthTier(12, yearNames);

/** The years; where they are too narrow for their labels, every second, fifth or tenth. */
export function yearsWithRoom(pxPerDay: number): Tier {
  const least = yearWidth / (pxPerDay * 365);
  const count = yearCounts.find((count) => count >= least);
  return count === undefined || count === 1 ? years : monthTier(12 * count, yearNames);
}

/** Of a label, in pixels. */
const yearWidth = 34;
const yearCounts = [1, 2, 5, 10, 20, 50, 100];

export const halfYears = monthTier(6, (date) => [`H${date.getUTCMonth() / 6 + 1}`]);
export const quarters = monthTier(3, (date) => [`Q${date.getUTCMonth() / 3 + 1}`]);
export const months = monthTier(1, shortMonthNames);
export const monthsWithYear = monthTier(1, (date) => [
  `${monthAbbrev(date)} ${fullYear(date)}`,
  ...shortMonthNames(date),
]);

/** Of a month whose year is told elsewhere. */
export function shortMonthNames(date: Date): string[] {
  return [monthAbbrev(date), monthAbbrev(date)[0]];
}

/** The cells of a tier that touch a stretch of the chart, cut at the chart's edges. */
export function tierCells(tier: Tier, scale: Timescale, { left, width }: Stretch): TierCell[] {
  const edgeOf = (number: number) => Math.round(offsetOf(scale, tier.startOf(number)));
  const end = Math.min(scale.width, left + width);
  const cells: TierCell[] = [];
  for (let number = tier.numberAt(timeAt(scale, Math.max(0, left))); edgeOf(number) < end; number++) {
    const start = tier.startOf(number);
    const from = Math.max(0, edgeOf(number));
    const to = Math.min(scale.width, edgeOf(number + 1));
    cells.push({ start, left: from, width: to - from, names: tier.names(new Date(start)) });
  }
  return cells;
}

/** How many cells a tier has over all days of the chart. */
export function cellCount({ numberAt }: Tier, { origin, days }: Timescale): number {
  return numberAt(origin + days * dayMs - 1) - numberAt(origin) + 1;
}

function evenTier(anyStart: Time, length: number, names: Tier['names']): Tier {
  return {
    numberAt: (time) => Math.floor((time - anyStart) / length),
    startOf: (number) => anyStart + number * length,
    names,
  };
}
