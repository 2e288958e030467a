import { type DateSpan, widenedSpan } from '../../basics/date-span';
import { firstIndex } from '../../basics/numbers';
import { dayMs, type Time, utcDayStart } from '../../basics/time';
import type { WorkCount, WorkSpan } from '../schedule/work-spans';
import { type Distribution, linear } from './curves';

/** An amount that is used from one time to another. */
export interface Use extends WorkSpan {
  readonly amount: number;
  /** How much of it is used by a time. */
  by(time: Time): number;
}

/** An amount that is used along with the work from one time to another. */
export function alongWork(amount: number, { from, to }: WorkSpan, count: WorkCount, curve: Distribution): Use {
  return to > from ? new WorkUse(amount, from, to, count, curve) : atOnce(amount, from);
}

export function atOnce(amount: number, time: Time): Use {
  return new WorkUse(amount, time, time + 1, never, linear);
}

const never: WorkCount = () => 0;

/** A class, as a project may have hundreds of thousands of them at once. Of most, no period asks how far they are within. */
class WorkUse implements Use {
  readonly amount: number;
  readonly from: Time;
  readonly to: Time;
  private readonly count: WorkCount;
  private readonly curve: Distribution;
  /** The working time before it and during it, once they are asked for. */
  private before = 0;
  private work = Number.NaN;

  constructor(amount: number, from: Time, to: Time, count: WorkCount, curve: Distribution) {
    this.amount = amount;
    this.from = from;
    this.to = to;
    this.count = count;
    this.curve = curve;
  }

  by(time: Time): number {
    if (time <= this.from) return 0;
    if (time >= this.to) return this.amount;
    if (Number.isNaN(this.work)) {
      this.before = this.count(this.from);
      this.work = this.count(this.to) - this.before;
    }
    // Without any working time, all falls on the first day.
    return this.work > 0 ? this.amount * this.curve((this.count(time) - this.before) / this.work) : this.amount;
  }
}

/**
 * Sums uses over a span of time that reaches all of them, but for those that are centuries away. Most lie within the dates of
 * the activities: only where some do not is it done again, so that no project has to keep all of its uses at once.
 */
export function summedOver<Result>(
  dates: DateSpan,
  sumWithin: (span: DateSpan, seen: (use: Use) => void) => Result,
): Result {
  const outside: Use[] = [];
  const result = sumWithin(dates, (use) => {
    if (use.from < dates.start || use.to > dates.finish) outside.push(use);
  });
  const reach = widenedSpan(dates, (add) => {
    for (const { from, to } of outside) {
      add(from);
      add(to);
    }
  })!;
  return reach.start === dates.start && reach.finish === dates.finish ? result : sumWithin(reach, () => {});
}

/** Hands out the parts of a use that fall into some periods, which are in order. */
export function eachPart(
  use: Use,
  periods: readonly { start: Time; end: Time }[],
  take: (place: number, part: number) => void,
): void {
  const { from, to } = use;
  let reached = Number.NaN;
  let before = 0;
  for (let i = firstIndex(periods, ({ end }) => end > from); i < periods.length && periods[i].start < to; i++) {
    const { start, end } = periods[i];
    const used = use.by(end);
    take(i, used - (start === reached ? before : use.by(start)));
    reached = end;
    before = used;
  }
}

/** Adds to the sums of some periods, which are in order, what falls into each. */
export function addParts(sums: number[], use: Use, periods: readonly { start: Time; end: Time }[]): void {
  eachPart(use, periods, (place, part) => {
    sums[place] += part;
  });
}

/** More days are a mistyped year. */
const mostDays = 5200;

/** Hands out the parts of a use day by day, from the first on which anything is used. */
export function eachDay(use: Use, take: (day: Time, part: number) => void): void {
  const first = utcDayStart(use.from);
  const end = Math.min(use.to, first + mostDays * dayMs);
  let before = 0;
  for (let day = first; day < end; day += dayMs) {
    const used = use.by(day + dayMs);
    if (used !== before) take(day, used - before);
    before = used;
  }
}
