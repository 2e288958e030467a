import { firstIndex } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { linearFraction } from './earned-value';

/** A total at a row of times, of amounts that each grow evenly over their own span. */
export class RunningTotal {
  private readonly times: readonly Time[];
  /** From this time on, nothing grows any more. */
  private readonly until: Time;
  private readonly growing: Float64Array;
  /** What has come to its full amount by each time, from the time before on. */
  private readonly done: Float64Array;

  constructor(times: readonly Time[], until: Time = Number.POSITIVE_INFINITY) {
    this.times = times;
    this.until = until;
    this.growing = new Float64Array(times.length);
    this.done = new Float64Array(times.length);
  }

  add(amount: number, from: Time | null, to: Time | null): void {
    if (amount === 0 || from === null || to === null || from >= this.until) return;
    const end = Math.min(to, this.until);
    let i = firstIndex(this.times, (time) => time > from);
    for (; i < this.times.length && this.times[i] < end; i++) {
      this.growing[i] += amount * linearFraction(this.times[i], from, to);
    }
    if (i < this.times.length) this.done[i] += amount * linearFraction(this.until, from, to);
  }

  values(): number[] {
    let done = 0;
    return Array.from(this.growing, (growing, i) => {
      done += this.done[i];
      return done + growing;
    });
  }
}
