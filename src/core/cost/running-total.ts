import { firstIndex } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type { Use } from './uses';

/** How much of some amounts is used by each of some times, which are in order. */
export class RunningTotal {
  private readonly times: readonly Time[];
  private readonly growing: Float64Array;
  /** What has come to its full amount by each time, from the time before on. */
  private readonly done: Float64Array;

  constructor(times: readonly Time[]) {
    this.times = times;
    this.growing = new Float64Array(times.length);
    this.done = new Float64Array(times.length);
  }

  add(use: Use): void {
    const { amount, from, to } = use;
    let i = firstIndex(this.times, (time) => time > from);
    for (; i < this.times.length && this.times[i] < to; i++) this.growing[i] += use.by(this.times[i]);
    if (i < this.times.length) this.done[i] += amount;
  }

  values(): number[] {
    let done = 0;
    return Array.from(this.growing, (growing, i) => {
      done += this.done[i];
      return done + growing;
    });
  }
}
