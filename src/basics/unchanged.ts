import { resultOf, type Steps } from './steps';

/* A change that changes nothing gives back the very same value, so that all that was computed from it still holds. */

/** The old list when the new one holds the very same items. */
export function sameItems<Item>(old: Item[], next: Item[]): Item[] {
  return old.length === next.length && old.every((item, index) => item === next[index]) ? old : next;
}

/**
 * A function for groups that are made anew with every edit. A group that holds the very same items as at the last call
 * becomes the very same list, so that what is remembered by it still holds.
 */
export function groupKeeper<Key, Item>() {
  /** The groups of the last call. They must not outlive their project for this. */
  let last: WeakRef<Map<Key, Item[]>> | null = null;
  return (groups: Map<Key, Item[]>): ReadonlyMap<Key, readonly Item[]> => {
    const before = last?.deref();
    if (before) for (const [key, group] of groups) groups.set(key, sameItems(before.get(key) ?? group, group));
    last = new WeakRef(groups);
    return groups;
  };
}

/** Whether two lists hold, place by place, records with the very same values in some fields. */
export function haveSame<Item>(
  fields: readonly (keyof Item)[],
  before: readonly Item[],
  after: readonly Item[],
): boolean {
  if (before === after) return true;
  const isSame = (old: Item, place: number) =>
    old === after[place] || fields.every((field) => old[field] === after[place][field]);
  return before.length === after.length && before.every(isSame);
}

/** The record with another list in a field; the very same record when it has the same items already. */
export function withList<Field extends string, Owner extends Record<Field, unknown[]>>(
  record: Owner,
  field: Field,
  items: Owner[Field],
): Owner {
  const old = record[field];
  return sameItems(old, items) === old ? record : { ...record, [field]: items };
}

/** Whether two values are written alike; a missing one counts as null. */
export function sameJson(a: unknown, b: unknown): boolean {
  return a === b || JSON.stringify(a ?? null) === JSON.stringify(b ?? null);
}

/** Whether two values hold the same, in whatever order their fields stand; a missing one counts as null. */
export function sameContent(a: unknown, b: unknown): boolean {
  return resultOf(sameContentInSteps(a, b));
}

/** Whether two large values hold the same, in whatever order their fields stand; a missing one counts as null. */
export function* sameContentInSteps(a: unknown, b: unknown): Steps<boolean> {
  if (a === b || !isObject(a) || !isObject(b)) return (a ?? null) === (b ?? null);
  if (Array.isArray(a) !== Array.isArray(b) || (Array.isArray(a) && a.length !== b.length)) return false;
  for (const key of Object.keys(a)) if (!(yield* sameContentInSteps(a[key], b[key]))) return false;
  for (const key of Object.keys(b)) if (!Object.hasOwn(a, key) && (b[key] ?? null) !== null) return false;
  yield 0;
  return true;
}

/** A short text that stands for a value: those that hold the same, in whatever order their fields stand, share it. */
export function contentMark(value: unknown): string {
  const inOrder = (_: string, field: unknown) =>
    isObject(field) && !Array.isArray(field) ? Object.fromEntries(Object.entries(field).sort(byName)) : field;
  const text = JSON.stringify(value, inOrder);
  let [first, second] = [0x811c9dc5, 0x41c6ce57];
  for (let i = 0; i < text.length; i++) {
    first = Math.imul(first ^ text.charCodeAt(i), 0x01000193);
    second = Math.imul(second ^ text.charCodeAt(i), 0x5f356495);
  }
  return (first >>> 0).toString(36) + (second >>> 0).toString(36);
}

const byName = ([a]: [string, unknown], [b]: [string, unknown]) => (a < b ? -1 : 1);

function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null;
}

/** The record with other values in some fields; the very same record when it holds them already. */
export function withFields<Item extends object>(record: Item, fields: Partial<Item>): Item {
  const isSame = (Object.keys(fields) as (keyof Item)[]).every((field) => sameJson(record[field], fields[field]));
  return isSame ? record : { ...record, ...fields };
}

/** New values for some fields of a record. Undefined removes a field, so that its default holds again. */
export type Settings<Item> = { [Field in keyof Item]?: Item[Field] | undefined };

/** The record with some settings made or removed; the very same record when it has them already. */
export function withSettings<Item extends object>(record: Item, settings: Settings<Item>): Item {
  const next = withFields(record, settings as Partial<Item>);
  if (next === record) return record;
  return Object.fromEntries(Object.entries(next).filter(([, value]) => value !== undefined)) as Item;
}

/** The fields in which two records do not hold the very same value. */
export function changedFields<Item extends object>(before: Item, after: Item): (keyof Item)[] {
  const fields = Object.keys({ ...before, ...after }) as (keyof Item)[];
  return fields.filter((field) => before[field] !== after[field]);
}
