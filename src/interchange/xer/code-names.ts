import { distinctNames } from '../../basics/distinct-names';
import { groupedBy } from '../../basics/grouping';
import { makeTree, treePaths } from '../../basics/tree';
import { fullName } from '../../core/schedule/field-names';
import type { CodeType, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import type { CodeTables } from './codes';
import { firstText, identified, rowsBy } from './rows';
import { typeNames, usableTypes } from './type-names';

/** What a project calls a code. */
export interface Code {
  type: string;
  value: string;
}

/** What a project calls the types and the values of one kind of codes, by their ids in the file. */
export interface CodeNames {
  types: ReadonlyMap<string, string>;
  values: ReadonlyMap<string, Code>;
}

/**
 * P6 keeps the name of a value unique only below its parent, and that of a type only within its scope. A project knows both
 * by name alone, so here each gets one of its own. Types that it can't use have none.
 */
export function codeNames(tables: XerTables, kind: CodeTables, projectId: string): CodeNames {
  const types = typeNames(tables, kind, projectId);
  const known = new Set(rowsOf(tables, kind.types).map((row) => row[kind.typeId]));
  const values = new Map<string, Code>();
  for (const [typeId, rows] of rowsBy(identified(rowsOf(tables, kind.values), kind.valueId), kind.typeId)) {
    // Damaged files lack some types; then the id has to do.
    const type = types.get(typeId) ?? (known.has(typeId) ? undefined : typeId);
    if (type === undefined) continue;
    const named = rows.map((row) => ({
      id: row[kind.valueId],
      parentId: row[kind.parentId],
      name: firstText(row, kind.shortName, kind.name, kind.valueId),
    }));
    for (const [id, value] of distinctNames(named)) values.set(id, { type, value });
  }
  return { types, values };
}

/** A code of a project, with what its type is called in full. */
export interface PlacedCode extends Code {
  fullType: string;
}

/**
 * The same codes by what stays the same in another issue, where other codes may have come or gone: their places in the file.
 * Types are among them, each as one with an empty value.
 */
export function codesByPlace(tables: XerTables, kind: CodeTables, projectId: string): Map<string, PlacedCode> {
  const rows = identified(rowsOf(tables, kind.values), kind.valueId);
  const nodes = rows.map((row) => ({ id: row[kind.valueId], parentId: row[kind.parentId], row }));
  const paths = treePaths(
    makeTree(nodes, () => 0),
    ({ row }) => firstText(row, kind.shortName, kind.name, kind.valueId),
  );
  const { types, values } = codeNames(tables, kind, projectId);
  const fullTypes = new Map(usableTypes(tables, kind, projectId).map((type) => [type.id, fullName(type)]));
  const codes = new Map<string, PlacedCode>();
  for (const [id, fullType] of fullTypes) codes.set(fullType, { type: types.get(id)!, value: '', fullType });
  for (const { id, row } of nodes) {
    const code = values.get(id);
    const fullType = fullTypes.get(row[kind.typeId]);
    if (code && fullType) codes.set(JSON.stringify([fullType, paths.get(id)]), { ...code, fullType });
  }
  return codes;
}

/** Gives the names that a type and one of its values have now, by those that they had in the file. */
export type CalledNow = (type: string, value: string) => Code;

/** The codes of a record by the names that their types and values have now. */
export function codesCalledNow(codes: Record<string, string>, calledNow: CalledNow): Record<string, string> {
  const named = Object.entries(codes).map(([type, value]) => calledNow(type, value));
  return Object.fromEntries(named.map(({ type, value }) => [type, value]));
}

/** Whether a type or one of its values has another name than in the file. */
export function hasNewName({ nameInFile, values }: CodeType): boolean {
  return Boolean(nameInFile) || values.some((value) => value.nameInFile);
}

/** Follows types and values from the names that they have in a file to those that they were given here. */
export function newCodeNames(names: CodeNames, now: readonly CodeType[]): CalledNow {
  const types = newNames(names.types.values(), now);
  const values = new Map<string, ReadonlyMap<string, string>>();
  const typesNow = new Map(now.map((type) => [type.name, type]));
  for (const [type, codes] of groupedBy([...names.values.values()], (code) => code.type)) {
    const own = typesNow.get(types.get(type) ?? type)?.values ?? [];
    const named = own.map(({ value, nameInFile }) => ({ name: value, nameInFile }));
    const inFile = codes.map(({ value }) => value);
    values.set(type, newNames(inFile, named));
  }
  return (type, value) => ({ type: types.get(type) ?? type, value: values.get(type)?.get(value) ?? value });
}

/** The new names by the old ones. What took over the name of another record, or left its own to one, counts as that one. */
function newNames(
  inFile: Iterable<string>,
  now: readonly { name: string; nameInFile?: string | undefined }[],
): ReadonlyMap<string, string> {
  const known = new Set(inFile);
  const names = new Set(now.map(({ name }) => name));
  const renamed = now.filter(
    ({ name, nameInFile = name }) => known.has(nameInFile) && !names.has(nameInFile) && !known.has(name),
  );
  return new Map(renamed.map(({ name, nameInFile }) => [nameInFile!, name]));
}
