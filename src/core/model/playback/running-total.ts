import { firstIndex } from '../../../basics/numbers';
import type { Time } from '../../../basics/time';

/** Tells how much has come together by a time, where each item adds its amount at its date. Null is never. */
export function runningTotal<Item>(
  items: readonly Item[],
  dateOf: (item: Item) => Time | null,
  amountOf: (item: Item) => number,
): (time: Time) => number {
  const amountAt = new Map<Time, number>();
  for (const item of items) {
    const date = dateOf(item);
    if (date !== null) amountAt.set(date, (amountAt.get(date) ?? 0) + amountOf(item));
  }
  const dates = [...amountAt.keys()].sort((a, b) => a - b);
  let total = 0;
  const totals = dates.map((date) => (total += amountAt.get(date)!));
  return (time) => totals[firstIndex(dates, (date) => date > time) - 1] ?? 0;
}
