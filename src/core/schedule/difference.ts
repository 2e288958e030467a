import { entryOf } from '../../basics/grouping';
import { isRecord } from '../../basics/shapes';
import type { Schedule } from './schedule';

/**
 * What has to be changed in one schedule to get another. Of long lists it holds the changed fields only, by column:
 * after a scheduling run tens of thousands of activities differ, but each in a few numbers. Records go by their ids, so
 * the change can also be made in a schedule that has changed otherwise meanwhile. It is plain data, which another
 * window can be sent.
 */
export interface ScheduleDifference {
  fields: Partial<Schedule>;
  lists: [key: keyof Schedule, difference: ListDifference][];
}

interface ListDifference {
  removed: string[];
  /** Those among the remaining ones that stand in another order, in their new one. */
  moved: string[];
  /** New records that follow each other, with the id of the one before them; null at the start. */
  added: [after: string | null, records: Identified[]][];
  /** The records that have changed. */
  changed: string[];
  columns: Column[];
}

/** The values of one field where it differs; places count in the list of changed records. */
interface Column {
  field: string;
  /** The values are what of the field's record leads elsewhere; the rest of it stays. */
  isPartial: boolean;
  places: Uint32Array;
  values: Float64Array | unknown[];
}

type Identified = { id: string } & Record<string, unknown>;

/** What turns the base into the wanted schedule. */
export function differenceFrom(base: Schedule, wanted: Schedule): ScheduleDifference {
  const difference: ScheduleDifference = { fields: {}, lists: [] };
  for (const key of new Set([...Object.keys(base), ...Object.keys(wanted)]) as Set<keyof Schedule>) {
    const from = base[key];
    const to = wanted[key];
    if (from === to) continue;
    if (isListOfRecords(from) && isListOfRecords(to)) difference.lists.push([key, listDifference(from, to)]);
    else Object.assign(difference.fields, { [key]: to });
  }
  return difference;
}

/** The schedule with a change made, sharing with the one before what stays. */
export function withDifference(base: Schedule, { fields, lists }: ScheduleDifference): Schedule {
  const changed = lists.map(([key, difference]) => [key, changedList((base[key] ?? []) as Identified[], difference)]);
  return { ...base, ...fields, ...Object.fromEntries(changed) };
}

/** A list of records with what has become of another state of it. */
export function withListChanges<Item extends { id: string }>(
  list: readonly Item[],
  from: readonly Item[],
  to: readonly Item[],
): Item[] {
  const [present, base, wanted] = [list, from, to] as unknown as Identified[][];
  return changedList(present, listDifference(base, wanted)) as unknown as Item[];
}

function isListOfRecords(value: unknown): value is Identified[] {
  return Array.isArray(value) && value.length > 0 && typeof value[0]?.id === 'string';
}

function listDifference(base: Identified[], wanted: Identified[]): ListDifference {
  const shorter = Math.min(base.length, wanted.length);
  let before = 0;
  while (before < shorter && base[before].id === wanted[before].id) before++;
  let after = 0;
  while (after < shorter - before && base.at(-1 - after)!.id === wanted.at(-1 - after)!.id) after++;

  const changed: string[] = [];
  const columns: OpenColumns = { whole: new Map(), partial: new Map() };
  const compare = (from: Identified, to: Identified) => {
    if (from === to) return;
    collectFields(from, to, changed.length, columns);
    changed.push(to.id);
  };
  for (let i = 0; i < before; i++) compare(base[i], wanted[i]);
  const order = orderDifference(
    base.slice(before, base.length - after),
    wanted.slice(before, wanted.length - after),
    before > 0 ? wanted[before - 1].id : null,
    compare,
  );
  for (let i = after; i > 0; i--) compare(base.at(-i)!, wanted.at(-i)!);
  return {
    ...order,
    // The list that has grown has room to spare, which the undo history would keep sixty times.
    changed: changed.slice(),
    columns: [...closed(columns.whole, false), ...closed(columns.partial, true)],
  };
}

/** What has gone, come and moved between two lists. Records that are in both are handed to `compare`. */
function orderDifference(
  base: Identified[],
  wanted: Identified[],
  idBefore: string | null,
  compare: (from: Identified, to: Identified) => void,
): Pick<ListDifference, 'removed' | 'moved' | 'added'> {
  const known = new Map(base.map((record) => [record.id, record]));
  const added: ListDifference['added'] = [];
  const kept: Identified[] = [];
  let isAfterAdded = false;
  let previous = idBefore;
  for (const record of wanted) {
    const from = known.get(record.id);
    if (from) {
      compare(from, record);
      kept.push(from);
    } else if (isAfterAdded) added.at(-1)![1].push(record);
    else added.push([previous, [record]]);
    isAfterAdded = !from;
    previous = record.id;
  }
  const keptIds = new Set(kept.map(({ id }) => id));
  const remaining = base.filter(({ id }) => keptIds.has(id));
  const isMoved = remaining.some((record, place) => record !== kept[place]);
  return {
    removed: base.filter(({ id }) => !keptIds.has(id)).map(({ id }) => id),
    moved: isMoved ? [...keptIds] : [],
    added,
  };
}

/** By field: the places of the records in which it differs, and its values there. */
type ChangedFields = Map<string, { places: number[]; values: unknown[] }>;

interface OpenColumns {
  whole: ChangedFields;
  partial: ChangedFields;
}

function collectFields(from: Identified, to: Identified, place: number, { whole, partial }: OpenColumns): void {
  const collect = (field: string) => {
    const entries = changedEntries(from[field], to[field]);
    const column = entryOf(entries ? partial : whole, field, () => ({ places: [], values: [] }));
    column.places.push(place);
    column.values.push(entries ?? to[field]);
  };
  for (const field in to) if (to[field] !== from[field]) collect(field);
  for (const field in from) if (from[field] !== undefined && !(field in to)) collect(field);
}

function closed(fields: ChangedFields, isPartial: boolean): Column[] {
  return [...fields].map(([field, { places, values }]) => ({
    field,
    isPartial,
    places: Uint32Array.from(places),
    values: values.every((value) => typeof value === 'number') ? Float64Array.from(values) : values,
  }));
}

/** From here on, a record is worth taking apart. */
const manyEntries = 100;

/** A stored period has an entry for each activity, and a correction changes one of them. */
function changedEntries(from: unknown, to: unknown): Record<string, unknown> | null {
  if (!isRecord(from) || !isRecord(to)) return null;
  const keys = Object.keys(to);
  if (keys.length < manyEntries || keys.length !== Object.keys(from).length) return null;
  const changed = keys.filter((key) => to[key] !== from[key]);
  if (!changed.every((key) => Object.hasOwn(from, key))) return null;
  return Object.fromEntries(changed.map((key) => [key, to[key]]));
}

function changedList(base: Identified[], { removed, moved, added, changed, columns }: ListDifference): Identified[] {
  let list = removed.length > 0 ? without(base, removed) : base;
  if (moved.length > 0) list = reordered(list, moved);
  if (added.length > 0) list = withAdded(list, added);
  return changed.length > 0 ? withColumns(list, changed, columns) : list;
}

function without(list: Identified[], ids: string[]): Identified[] {
  const gone = new Set(ids);
  return list.filter(({ id }) => !gone.has(id));
}

/** The records with these ids change places among themselves. */
function reordered(list: Identified[], ids: string[]): Identified[] {
  const moving = new Set(ids);
  const records = new Map(list.filter(({ id }) => moving.has(id)).map((record) => [record.id, record]));
  const inOrder = ids.flatMap((id) => records.get(id) ?? []).values();
  return list.map((record) => (moving.has(record.id) ? inOrder.next().value! : record));
}

function withAdded(list: Identified[], added: ListDifference['added']): Identified[] {
  const runs = new Map(added);
  const fresh = new Set(added.flatMap(([, records]) => records.map(({ id }) => id)));
  const next: Identified[] = [];
  const addAfter = (id: string | null) => {
    const records = runs.get(id);
    runs.delete(id);
    if (records) next.push(...records);
  };
  addAfter(null);
  for (const record of list) {
    // It may have come here by another way already.
    if (!fresh.has(record.id)) next.push(record);
    addAfter(record.id);
  }
  // The records that they followed have gone.
  for (const records of runs.values()) next.push(...records);
  return next;
}

function withColumns(list: Identified[], changed: string[], columns: Column[]): Identified[] {
  const places = new Map(changed.map((id, place) => [id, place]));
  const copies: Identified[] = new Array(changed.length);
  const next = list.map((record) => {
    const place = places.get(record.id);
    if (place === undefined) return record;
    copies[place] = { ...record };
    return copies[place];
  });
  for (const { field, isPartial, places: where, values } of columns) {
    for (let i = 0; i < where.length; i++) {
      // A record that has been deleted meanwhile stays so.
      const copy = copies[where[i]];
      if (copy) copy[field] = isPartial ? { ...(copy[field] as object), ...(values[i] as object) } : values[i];
    }
  }
  return next;
}
