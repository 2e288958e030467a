import { firstIndex } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import type { Use } from './over-time';

/** How much of some amounts is used by each of some times, which are in order. */
export function runningTotal(times: readonly Time[], uses: Iterable<Use>): number[] {
  const growing = new Float64Array(times.length);
  /** What has come to its full amount by each time, from the time before on. */
  const whole = new Float64Array(times.length);
  for (const use of uses) {
    const { amount, from, to } = use;
    let i = firstIndex(times, (time) => time > from);
    for (; i < times.length && times[i] < to; i++) growing[i] += use.by(times[i]);
    if (i < times.length) whole[i] += amount;
  }
  let done = 0;
  return Array.from(growing, (own, i) => {
    done += whole[i];
    return done + own;
  });
}
