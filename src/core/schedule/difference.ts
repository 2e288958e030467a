import { entryOf } from '../../basics/grouping';
import { isRecord } from '../../basics/shapes';
import type { Schedule } from './schedule';

/**
 * What has to be put back into one schedule to get another. Of long lists it holds the changed fields only, by
 * column: after a scheduling run tens of thousands of activities differ, but each in a few numbers.
 */
export interface ScheduleDifference {
  fields: Partial<Schedule>;
  lists: [key: keyof Schedule, difference: ListDifference][];
}

interface ListDifference {
  /** How many records at the start and at the end are the same, by id. */
  before: number;
  after: number;
  /** Where the records between them stand in the base; -1 for one that it lacks. */
  middle: Int32Array;
  /** Those that it lacks, in their order. */
  added: Identified[];
  columns: Column[];
}

/** The values of one field where it differs; positions count in the wanted list. */
interface Column {
  field: string;
  positions: Uint32Array;
  values: Float64Array | unknown[];
}

/** Of a record with the same keys as the base's, what they lead to where it differs. */
class ChangedEntries {
  readonly entries: Record<string, unknown>;

  constructor(entries: Record<string, unknown>) {
    this.entries = entries;
  }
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

/** The wanted schedule again, sharing with the base what they have in common. */
export function withDifference(base: Schedule, { fields, lists }: ScheduleDifference): Schedule {
  const restored = lists.map(([key, difference]) => [
    key,
    restoreList(base[key] as unknown as Identified[], difference),
  ]);
  return { ...base, ...fields, ...Object.fromEntries(restored) };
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

  const changes = new Map<string, { positions: number[]; values: unknown[] }>();
  const added: Identified[] = [];
  const compare = (to: Identified, position: number, place: number) => {
    if (place < 0) added.push(to);
    else if (base[place] !== to) collectChanges(base[place], to, position, changes);
  };
  const end = wanted.length - after;
  const places = new Map<string, number>();
  if (end > before) for (let i = before; i < base.length - after; i++) places.set(base[i].id, i);
  for (let i = 0; i < before; i++) compare(wanted[i], i, i);
  const middle = Int32Array.from(wanted.slice(before, end), ({ id }) => places.get(id) ?? -1);
  for (let i = before; i < end; i++) compare(wanted[i], i, middle[i - before]);
  for (let i = end; i < wanted.length; i++) compare(wanted[i], i, i + base.length - wanted.length);
  return {
    before,
    after,
    middle,
    added,
    columns: [...changes].map(([field, { positions, values }]) => ({
      field,
      positions: Uint32Array.from(positions),
      values: values.every((value) => typeof value === 'number') ? Float64Array.from(values) : values,
    })),
  };
}

function collectChanges(
  from: Identified,
  to: Identified,
  position: number,
  changes: Map<string, { positions: number[]; values: unknown[] }>,
): void {
  const collect = (field: string) => {
    const column = entryOf(changes, field, () => ({ positions: [], values: [] }));
    column.positions.push(position);
    column.values.push(valueToKeep(from[field], to[field]));
  };
  for (const field in to) if (to[field] !== from[field]) collect(field);
  for (const field in from) if (from[field] !== undefined && !(field in to)) collect(field);
}

/** From here on, a record is worth taking apart. */
const manyEntries = 100;

/** A stored period has an entry for each activity, and a correction changes one of them. */
function valueToKeep(from: unknown, to: unknown): unknown {
  if (!isRecord(from) || !isRecord(to)) return to;
  const keys = Object.keys(to);
  if (keys.length < manyEntries || keys.length !== Object.keys(from).length) return to;
  const changed = keys.filter((key) => to[key] !== from[key]);
  if (!changed.every((key) => Object.hasOwn(from, key))) return to;
  return new ChangedEntries(Object.fromEntries(changed.map((key) => [key, to[key]])));
}

function restoreList(base: Identified[], { before, after, middle, added, columns }: ListDifference): Identified[] {
  let next = 0;
  const between = Array.from(middle, (place) => (place < 0 ? added[next++] : base[place]));
  const restored = [...base.slice(0, before), ...between, ...base.slice(base.length - after)];
  const copied = new Uint8Array(restored.length);
  for (const { field, positions, values } of columns) {
    for (let i = 0; i < positions.length; i++) {
      const position = positions[i];
      if (!copied[position]) {
        copied[position] = 1;
        restored[position] = { ...restored[position] };
      }
      const value = values[i];
      restored[position][field] =
        value instanceof ChangedEntries ? { ...(restored[position][field] as object), ...value.entries } : value;
    }
  }
  return restored;
}
