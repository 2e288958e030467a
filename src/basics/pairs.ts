import { groupedBy } from './grouping';

/** Finds the same records in another list, each once. Records repeat, so the surest key comes first; undefined is none. */
export function paired<Item>(
  from: readonly Item[],
  to: readonly Item[],
  keys: readonly ((record: Item) => string | undefined)[],
): Map<Item, Item> {
  const found = new Map<Item, Item>();
  for (const keyOf of keys) {
    const waiting = groupedBy(without(to, found), keyOf);
    waiting.delete(undefined);
    for (const record of from) {
      const match = found.has(record) ? undefined : waiting.get(keyOf(record))?.shift();
      if (match !== undefined) found.set(record, match);
    }
  }
  return found;
}

/** The records of that other list that none was found for. */
export function without<Item>(list: readonly Item[], pairs: ReadonlyMap<Item, Item>): Item[] {
  const found = new Set(pairs.values());
  return list.filter((record) => !found.has(record));
}
