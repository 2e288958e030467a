import { entryOf } from '../../../basics/grouping';
import { firstIndex } from '../../../basics/numbers';
import type { Time } from '../../../basics/time';

/**
 * Finds the items that have a date between two times, both included and in either order, without looking at the
 * others. An item is visited once for each such date. The index is built at the first question, as most lists are
 * replaced by the next edit before the playback date moves.
 */
export function dateIndex<Item>(
  items: readonly Item[],
  datesOf: (item: Item) => (Time | null)[],
): (from: Time, to: Time, visit: (item: Item) => void) => void {
  const itemsAt = new Map<Time, Item[]>();
  let dates: Time[] | undefined;
  const build = () => {
    for (const item of items) {
      for (const date of datesOf(item)) if (date !== null) entryOf(itemsAt, date, () => []).push(item);
    }
    return [...itemsAt.keys()].sort((a, b) => a - b);
  };
  return (from, to, visit) => {
    dates ??= build();
    const [first, last] = from < to ? [from, to] : [to, from];
    for (let place = firstIndex(dates, (date) => date >= first); dates[place] <= last; place++) {
      for (const item of itemsAt.get(dates[place])!) visit(item);
    }
  };
}
