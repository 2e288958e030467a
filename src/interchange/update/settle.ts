import { freeId } from '../../basics/ids';
import { paired, without } from '../../basics/pairs';
import { sameJson } from '../../basics/unchanged';

/*
 * Money, responsibilities, steps, notes and codes are kept both here and in P6, so there are three versions of each: that of
 * the older issue, that of the newer one, and that of the open project.
 */

/**
 * What an update makes of a value: what was entered here stays, unless the newer issue says something else than the older
 * one. Then it was changed in P6, and the file holds. Lists are settled record by record, and records field by field.
 */
export function settled<Value>(older: unknown, newer: Value, own: Value): Value {
  if (sameJson(older, own)) return newer;
  if (sameJson(older, newer)) return own;
  const sample = newer ?? own;
  // The numbers of a list, such as those of a curve, say something only together.
  if (Array.isArray(sample) && typeof sample[0] === 'number') return newer;
  if (Array.isArray(sample)) return orNone(newer, own, settledList(listOf(older), listOf(newer), listOf(own)));
  if (typeof sample === 'object') return orNone(newer, own, settledRecord(older, newer, own));
  return newer;
}

/** The same of a value whose parts say something only together, such as the hours of a weekday. */
export function settledWhole<Value>(older: unknown, newer: Value, own: Value): Value {
  return sameJson(older, newer) ? own : newer;
}

/** Some fields of a record, settled. Undefined is none. */
export function settledFields<Item extends object, Field extends keyof Item>(
  fields: readonly Field[],
  older: Partial<Item> | undefined,
  newer: Item,
  own: Item,
): { [Name in Field]: Item[Name] | undefined } {
  const result = {} as { [Name in Field]: Item[Name] | undefined };
  for (const field of fields) result[field] = settled(older?.[field], newer[field], own[field]);
  return result;
}

const listOf = (value: unknown) => (value ?? []) as unknown[];

/** What is empty is absent, if it was so on one side. */
function orNone<Value>(newer: Value, own: Value, result: object): Value {
  const isNone = Object.keys(result).length === 0 && (newer == null || own == null);
  return (isNone ? undefined : result) as Value;
}

function settledRecord(older: unknown, newer: unknown, own: unknown): object {
  const names = Object.keys({ ...(newer as object), ...(own as object) });
  const fields = names.map((name) => [
    name,
    settled(fieldOf(older, name), fieldOf(newer, name), fieldOf(own, name)) as unknown,
  ]);
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined));
}

/** Names may come from outside, such as those of codes. */
function fieldOf(record: unknown, name: string): unknown {
  return record != null && Object.hasOwn(record, name) ? (record as Record<string, unknown>)[name] : undefined;
}

/** A list that is settled record by record, be it in the same way as all values or in one of its own. */
export function settledList<Item>(
  older: Item[],
  newer: Item[],
  own: Item[],
  settle: (older: Item | undefined, newer: Item, own: Item) => Item = settled,
): Item[] {
  const kept = paired(older, own, [idOf, contentOf, nameOf]);
  // In another database, or in a copied project, an id is that of another record.
  const known = paired(newer, older, [contentOf, nameOf]);
  const added = without(own, kept);
  // What was added here may have come back from P6.
  const returned = paired(
    newer.filter((record) => !known.has(record)),
    added,
    [contentOf, nameOf],
  );
  const ids = new Set(newer.map((record) => idOf(record) ?? ''));
  return [
    ...newer.flatMap((now) => {
      const before = known.get(now);
      const mine = before === undefined ? returned.get(now) : kept.get(before);
      if (mine !== undefined) return [withId(settle(before, now, mine), idOf(now))];
      const isDeletedHere = before !== undefined && contentOf(before) === contentOf(now);
      return isDeletedHere ? [] : [now];
    }),
    ...without(added, returned).map((record) => withFreeId(record, ids)),
  ];
}

const idOf = (record: unknown) => fieldOf(record, 'id') as string | undefined;

const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** Without the ids of the record and of its parts, such as the periods of a shift. */
export const contentOf = (record: unknown) =>
  JSON.stringify(record, (name, value) => (name === 'id' ? undefined : value));

/** What planners know a record by. */
const naming = 'activityId resourceId roleId wbsId sourceId month date from reason name value'.split(' ');

export function nameOf(record: unknown): string {
  const names = naming.map((name) => fieldOf(record, name));
  return isRecord(record)
    ? JSON.stringify([...names, fieldOf(fieldOf(record, 'values'), 'Expense Item')])
    : String(record);
}

function withFreeId<Item>(record: Item, ids: Set<string>): Item {
  const id = idOf(record);
  return withId(record, id && freeId(id, ids));
}

/** P6 goes on knowing a record by the id that it has in the file. */
function withId<Item>(record: Item, id: string | undefined): Item {
  return id === undefined || id === idOf(record) ? record : { ...record, id };
}
