import { textOf } from '../../basics/keyed-texts';
import { eachInSteps, resultOf, type Steps } from '../../basics/steps';
import { byId } from '../../core/schedule/lookups';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { namedIds } from './rows';

/*
 * A schedule is written into the tables that it came from, and these hold much that it knows nothing of. So what is
 * written is the difference: the texts that a record gives now are held against those it gave when it was read, and
 * where the two are equal, the row keeps what P6 wrote. Rows that were never read are never touched.
 *
 * The rows and lists of the source are shared with the schedule: they are replaced here, never changed.
 */

/** A row with new texts in the fields where they are not as they were read; the very same row when none is. */
export function mergeXerRow(old: XerRow, values: XerRow, asRead?: XerRow): XerRow {
  let row = old;
  for (const field in values) {
    const text = values[field];
    if (text === (old[field] ?? '') || text === asRead?.[field]) continue;
    if (row === old) row = { ...old };
    row[field] = text;
  }
  return row;
}

/** An empty row with the fields of a table, and with some that it has to have. */
export function blankXerRow(tables: XerTables, table: string, required: readonly string[] = []): XerRow {
  const fields = [...Object.keys(rowsOf(tables, table)[0] ?? {}), ...required];
  return Object.fromEntries(fields.map((field) => [field, '']));
}

export function removeXerRows(tables: XerTables, table: string, isGone: (row: XerRow) => boolean): void {
  if (Object.hasOwn(tables, table)) tables[table] = tables[table].filter((row) => !isGone(row));
}

/** P6 takes only whole numbers as ids. */
export const isXerId = (id: string) => /^\d{1,15}$/.test(id);

/** Hands out the numbers above the largest of a column, but for those that are spoken for. */
export function xerRowCounter(rows: readonly XerRow[], field: string, isTaken?: (id: string) => boolean): () => string {
  let last: number | undefined;
  return () => {
    last ??= rows.reduce((most, { [field]: id = '' }) => (isXerId(id) ? Math.max(most, Number(id)) : most), 0);
    do last++;
    while (isTaken?.(String(last)));
    return String(last);
  };
}

interface Identified {
  id: string;
}

/** The records of one list: as they are now, and as they were read. */
export interface Records<Item> {
  now: readonly Item[];
  asRead: readonly Item[];
}

/** Tells the id that a record has in the file; empty for no record. */
export type XerId = (id: string | null | undefined) => string;

/**
 * The ids of records in a table. Those that were read keep theirs. So do new ones, if it is a whole number that no row
 * of the file names; the others get the next free numbers.
 */
export function xerIdAllocator(
  tables: XerTables,
  { table, idField, now, asRead }: Records<Identified> & { table: string; idField: string },
): XerId {
  // Long lists are mostly as they were read, and nobody asks for their ids.
  const isRead = (id: string) => byId(asRead).has(id);
  const added = now.filter(({ id }, index) => id !== asRead[index]?.id && !isRead(id)).map(({ id }) => id);
  const held = added.length > 0 ? namedIds(tables, idField) : new Set<string>();
  const kept = new Set(added.filter((id) => isXerId(id) && !held.has(id)));
  const next = xerRowCounter(rowsOf(tables, table), idField, (id) => kept.has(id) || held.has(id));
  const ids = new Map(added.map((id) => [id, kept.has(id) ? id : next()]));
  return (id) => (id ? (isRead(id) ? id : (ids.get(id) ?? '')) : '');
}

interface KeyedTable {
  table: string;
  /** What a row is found by; nothing for rows that are of no concern. */
  keyOf: (row: XerRow) => string | undefined;
  /** The field in which new rows get the next free number, unless they bring one. */
  idField?: string | undefined;
  /** Which of several rows with one key is the one that is read; usually the last. */
  counts?: 'first' | 'last';
}

/** A table whose rows are found, changed and added by a key. It is created when the file has none. */
export class KeyedRows {
  readonly #rows: XerRow[];
  readonly #table: KeyedTable;
  readonly #nextId: () => string;
  #places: Map<string, number> | undefined;

  constructor(tables: XerTables, table: KeyedTable) {
    this.#rows = [...rowsOf(tables, table.table)];
    this.#table = table;
    this.#nextId = xerRowCounter(this.#rows, table.idField ?? '');
    tables[table.table] = this.#rows;
  }

  get length(): number {
    return this.#rows.length;
  }

  find(key: string): XerRow | undefined {
    const place = this.#index().get(key);
    return place === undefined ? undefined : this.#rows[place];
  }

  /** Merges texts into the row of a key, or adds it with the defaults for its other fields. */
  put(
    key: string,
    values: XerRow,
    { asRead, defaults }: { asRead?: XerRow | undefined; defaults?: XerRow | undefined } = {},
  ): XerRow {
    const place = this.#index().get(key);
    if (place !== undefined) {
      this.#rows[place] = mergeXerRow(this.#rows[place], values, asRead);
      return this.#rows[place];
    }
    const { idField } = this.#table;
    const row = { ...(idField && { [idField]: this.#nextId() }), ...defaults, ...values };
    this.#index().set(key, this.#rows.push(row) - 1);
    return row;
  }

  #index(): Map<string, number> {
    if (this.#places) return this.#places;
    const { keyOf, counts } = this.#table;
    const places = new Map<string, number>();
    this.#rows.forEach((row, place) => {
      const key = keyOf(row);
      if (key !== undefined && (counts !== 'first' || !places.has(key))) places.set(key, place);
    });
    this.#places = places;
    return places;
  }
}

/** How the records of a list stand in a table, one row each. */
interface RecordRows<Item> extends Records<Item> {
  table: string;
  idField: string;
  /** The texts of a record, which may depend on the row that it has so far. */
  fields: (record: Item, old: XerRow | undefined) => XerRow;
  /** What new rows hold besides. */
  defaults?: XerRow;
  /** Needed where other tables refer to the records. */
  xerId?: XerId;
  /** The id of the record that was read from a row, where that is not simply the row's own. */
  recordIdOf?: (row: XerRow) => string | undefined;
  /** Spares long lists the making of texts that would not be written. */
  isUnchanged?: (record: Item, asRead: Item) => boolean;
}

/** Writes new and changed records. The rows of records that are gone stay, as other projects may need them. */
export function upsertXerRows<Item extends Identified>(tables: XerTables, records: RecordRows<Item>): void {
  resultOf(upsertXerRowsInSteps(tables, records));
}

function* upsertXerRowsInSteps<Item extends Identified>(tables: XerTables, records: RecordRows<Item>): Steps {
  const { table, idField, now, asRead, fields, defaults, isUnchanged, recordIdOf = (row) => row[idField] } = records;
  // Made only when the first record has to be written.
  let rows: KeyedRows | undefined;
  let { xerId } = records;
  yield* eachInSteps(now, (record, index) => {
    const read = asRead[index]?.id === record.id ? asRead[index] : byId(asRead).get(record.id);
    if (read && isUnchanged?.(record, read)) return;
    rows ??= new KeyedRows(tables, { table, keyOf: recordIdOf, counts: 'first' });
    if (read) {
      const old = rows.find(record.id);
      rows.put(record.id, fields(record, old), { asRead: fields(read, old) });
    } else {
      xerId ??= xerIdAllocator(tables, records);
      const id = xerId(record.id);
      rows.put(id, { [idField]: id, ...fields(record, undefined), ...defaults });
    }
  });
}

/** Writes new and changed records, and removes the rows of those that are gone. */
export function replaceXerRows<Item extends Identified>(tables: XerTables, records: RecordRows<Item>): void {
  resultOf(replaceXerRowsInSteps(tables, records));
}

/** The same in short steps, for lists as long as that of the activities. */
export function* replaceXerRowsInSteps<Item extends Identified>(tables: XerTables, records: RecordRows<Item>): Steps {
  const { table, idField, recordIdOf = (row) => row[idField] } = records;
  yield* upsertXerRowsInSteps(tables, records);
  const gone = goneIds(records);
  if (gone.size > 0) removeXerRows(tables, table, (row) => gone.has(recordIdOf(row) ?? ''));
}

/** The ids of the records that were read and are there no more. */
export function goneIds({ now, asRead }: Records<Identified>): Set<string> {
  const gone = asRead.filter(({ id }, index) => id !== now[index]?.id && !byId(now).has(id));
  return new Set(gone.map(({ id }) => id));
}

type Texts = Readonly<Record<string, string>> | undefined;

/** How texts that go by name, such as the codes of an activity, stand in a table, one row each. */
export interface TextRows {
  table: string;
  ownerField: string;
  idField?: string;
  owners: readonly { id: string; now: Texts; asRead: Texts }[];
  nameOf: (row: XerRow) => string | undefined;
  fields: (name: string, text: string) => XerRow;
  defaults?: XerRow;
  /** Names whose texts have to be written even where they are as they were read. */
  rewritten?: ReadonlySet<string>;
}

/** Writes new and changed texts, and removes the rows of those that are gone or empty. */
export function replaceXerTexts(tables: XerTables, texts: TextRows): void {
  resultOf(replaceXerTextsInSteps(tables, texts));
}

/** The same in short steps, for the texts of activities. */
export function* replaceXerTextsInSteps(tables: XerTables, texts: TextRows): Steps {
  const { table, ownerField, idField, owners, nameOf, fields, defaults, rewritten } = texts;
  const key = (owner: string, name: string | undefined) => (name === undefined ? undefined : `${owner}\t${name}`);
  const keyOf = (row: XerRow) => key(row[ownerField], nameOf(row));
  const rows = new KeyedRows(tables, { table, keyOf, idField });
  const gone = new Set<string | undefined>();
  yield* eachInSteps(owners, ({ id, now = {}, asRead }) => {
    for (const name in now) {
      const isEdited = now[name] && (now[name] !== textOf(asRead, name) || rewritten?.has(name));
      if (isEdited) rows.put(key(id, name)!, { [ownerField]: id, ...fields(name, now[name]) }, { defaults });
    }
    for (const name in asRead) if (!textOf(now, name)) gone.add(key(id, name));
  });
  if (gone.size > 0) removeXerRows(tables, table, (row) => gone.has(keyOf(row)));
}
