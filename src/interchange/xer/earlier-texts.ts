import { entryOf } from '../../basics/grouping';
import { textOf } from '../../basics/keyed-texts';
import type { XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { decoded } from '../values';
import { type CodeNames, codeNames } from './code-names';
import { activityCodeTables, type CodeTables, indicatorColors } from './codes';
import { userFieldNames, userFieldText } from './read-activities';
import { firstText, identified } from './rows';

/*
 * Earlier builds knew codes and user fields by the names in the file, which several may share. Then they read only the last
 * of them, as if all were one.
 */

type Named = readonly [name: string, text: string];
export type Texts = Record<string, string>;

/** A text that a record has in the file, as earlier builds read it and as it is read now. */
export interface ReadTwice {
  once: Named;
  now: Named;
}

/** What a record has now that an earlier build kept some texts for it; what was edited since stays as it was typed. */
export function textsNow(kept: Texts = {}, inFile: readonly ReadTwice[] = [], nameNow: (text: Named) => Named): Texts {
  const read = Object.fromEntries(inFile.map(({ once }) => once));
  const edited = Object.entries(kept).filter(([name, text]) => text !== textOf(read, name));
  // What stood in its place may be a code of another type.
  const replaced = new Map(edited.flatMap((code) => (code[1] === '' ? [] : [[code[0], nameNow(code)[0]]])));
  const isKept = ({ once: [name, text], now }: ReadTwice) =>
    textOf(read, name) !== text || textOf(kept, name) === text || (replaced.get(name) ?? now[0]) !== now[0];
  const texts = [...inFile.filter(isKept).map(({ now }) => now), ...edited.map(nameNow)];
  return Object.fromEntries(texts.filter(([, text]) => text !== ''));
}

/** The codes of one kind. */
export interface CodesReadTwice {
  /** What they are called now. */
  names: CodeNames;
  /** The names of the types in the file, by those that they have now. */
  types: ReadonlyMap<string, string>;
  codes: readonly ReadTwice[];
  /** Those that each record has in the file. */
  byOwner: ReadonlyMap<string, ReadTwice[]>;
  nameNow: (code: Named) => Named;
}

export function codesReadTwice(
  tables: XerTables,
  kind: CodeTables,
  ownerField: string,
  projectId: string,
): CodesReadTwice {
  const names = codeNames(tables, kind, kind === activityCodeTables ? projectId : '');
  const types = new Map(rowsOf(tables, kind.types).map((row) => [row[kind.typeId], row[kind.typeName]]));
  const codes = new Map<string, ReadTwice>();
  const called = new Map<string, Named>();
  const keyOf = (code: Named) => JSON.stringify(code);
  for (const row of identified(rowsOf(tables, kind.values), kind.valueId)) {
    const now = names.values.get(row[kind.valueId]);
    if (!now) continue;
    const code: ReadTwice = {
      once: [types.get(row[kind.typeId]) ?? row[kind.typeId], firstText(row, kind.shortName, kind.name)],
      now: [now.type, now.value],
    };
    codes.set(row[kind.valueId], code);
    called.set(keyOf(code.once), code.now);
  }
  const rows = rowsOf(tables, kind.assignments).filter((row) => !row.proj_id || row.proj_id === projectId);
  return {
    names,
    types: new Map([...names.types].map(([id, name]) => [name, types.get(id) ?? id])),
    codes: [...codes.values()],
    byOwner: byOwner(rows, ownerField, (row) => codes.get(row[kind.valueId])),
    nameNow: (code: Named) => called.get(keyOf(code)) ?? code,
  };
}

/** The user fields that each activity has in the file. */
export function userFieldsReadTwice(tables: XerTables) {
  const names = userFieldNames(tables);
  const labels = new Map(
    rowsOf(tables, 'UDFTYPE').map((row) => [row.udf_type_id, firstText(row, 'udf_type_label', 'udf_type_name')]),
  );
  return byOwner(rowsOf(tables, 'UDFVALUE'), 'fk_id', (row) => {
    const name = names.get(row.udf_type_id);
    const plain = userFieldText(row);
    if (name === undefined || plain === '') return undefined;
    const text = decoded(indicatorColors, row.udf_text) ?? plain;
    // The colours of P6 were not known by these codes.
    const textOnce = /^UDF_G\d$/.test(plain) ? plain : text;
    return { once: [labels.get(row.udf_type_id)!, textOnce], now: [name, text] };
  });
}

function byOwner(rows: readonly XerRow[], ownerField: string, read: (row: XerRow) => ReadTwice | undefined) {
  const owners = new Map<string, ReadTwice[]>();
  for (const row of rows) {
    const text = read(row);
    if (text) entryOf(owners, row[ownerField], () => []).push(text);
  }
  return owners;
}
