/** What a map holds under a key; when there is nothing yet, it is made and kept. */
export function entryOf<Key, Value>(map: Map<Key, Value>, key: Key, make: () => Value): Value {
  let value = map.get(key);
  if (value === undefined) {
    value = make();
    map.set(key, value);
  }
  return value;
}

/** A record that has one value under each of some names. */
export function each<const Value, Name extends string>(value: Value, ...names: Name[]): Record<Name, Value> {
  return Object.fromEntries(names.map((name) => [name, value])) as Record<Name, Value>;
}

/** The items by a key, each group in the order of the list. */
export function groupedBy<Item, Key>(list: readonly Item[], keyOf: (item: Item) => Key): Map<Key, Item[]> {
  const groups = new Map<Key, Item[]>();
  for (const item of list) entryOf(groups, keyOf(item), () => []).push(item);
  return groups;
}

/** How many items there are by a key. */
export function countedBy<Item, Key>(list: Iterable<Item>, keyOf: (item: Item) => Key): Map<Key, number> {
  const counts = new Map<Key, number>();
  for (const item of list) {
    const key = keyOf(item);
    counts.set(key, (counts.get(key) ?? 0) + 1);
  }
  return counts;
}

/** A record under other keys, without what has none there. */
export function rekeyed<Value>(
  record: Record<string, Value>,
  newKey: (key: string) => string | undefined,
): Record<string, Value> {
  const entries = Object.entries(record).map(([key, value]) => [newKey(key), value] as const);
  return Object.fromEntries(entries.filter(([key]) => key !== undefined));
}
