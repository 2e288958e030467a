/** The old list when the new one holds the very same items. */
export function sameItems<Item>(old: Item[], next: Item[]): Item[] {
  return old.length === next.length && old.every((item, index) => item === next[index]) ? old : next;
}

/** Whether two values are written alike; a missing one counts as null. */
export function sameJson(a: unknown, b: unknown): boolean {
  return a === b || JSON.stringify(a ?? null) === JSON.stringify(b ?? null);
}
