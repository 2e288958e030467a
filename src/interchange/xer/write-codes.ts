import { countedBy } from '../../basics/grouping';
import type { Steps } from '../../basics/steps';
import { fullName } from '../../core/schedule/field-names';
import type { CodeType, CodeValue, XerRow, XerTables } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { encoded } from '../values';
import { type CodeNames, codeNames, codesCalledNow, hasNewName, newCodeNames } from './code-names';
import { activityCodeTables, type CodeTables, codeScopes, projectCodeTables, resourceCodeTables } from './codes';
import type { XerExport } from './export-state';
import {
  KeyedRows,
  type Records,
  removeXerRows,
  replaceXerTexts,
  replaceXerTextsInSteps,
  type TextRows,
} from './row-edits';

export function* writeActivityCodes({ tables, schedule, asRead, tasks }: XerExport): Steps {
  const { projectId } = schedule;
  const codes = writeCodeTypes(tables, {
    ...activityCodeTables,
    names: codeNames(asRead.sourceXer!, activityCodeTables, projectId),
    now: schedule.codeTypes ?? [],
    asRead: asRead.codeTypes ?? [],
    typeFields: ({ scope = 'project' }) => ({
      actv_code_type_scope: encoded(codeScopes, scope) ?? 'AS_Project',
      proj_id: scope === 'project' ? projectId : '',
    }),
    typeDefaults: (position) => ({ actv_short_len: '60', seq_num: String(10 * position) }),
    valueFields: ({ color }) => ({ color: color?.slice(1).toUpperCase() ?? '' }),
    valueDefaults: (position) => ({ seq_num: String(10 * position) }),
  });
  yield* replaceXerTextsInSteps(tables, {
    ...codes,
    ownerField: 'task_id',
    owners: tasks.map(({ id, activity, asRead }) => ({
      id,
      now: activity.codes,
      asRead: codes.asCalledNow(asRead?.codes),
    })),
    defaults: { proj_id: projectId },
  });
  codes.removeDeleted();
}

/** Writes the resource code types; the result tells how a resource is given one of their values. */
export function writeResourceCodeTypes({ tables, schedule, asRead }: XerExport): WrittenCodes {
  return writeCodeTypes(tables, {
    ...resourceCodeTables,
    names: codeNames(asRead.sourceXer!, resourceCodeTables, ''),
    now: schedule.resourceCodeTypes ?? [],
    asRead: asRead.resourceCodeTypes ?? [],
    typeDefaults: () => ({ rsrc_catg_short_len: '20' }),
    valueDefaults: () => ({ seq_num: '0' }),
  });
}

/** The project codes that came with the file, and those that the project has been given since. */
export function writeProjectCodes({ tables, schedule, asRead }: XerExport): void {
  const { projectId, projectCodes } = schedule;
  const codes = writeCodeTypes(tables, {
    ...projectCodeTables,
    names: codeNames(asRead.sourceXer!, projectCodeTables, ''),
    now: schedule.projectCodeTypes ?? [],
    asRead: asRead.projectCodeTypes ?? [],
    typeDefaults: () => ({ proj_catg_short_len: '20' }),
  });
  const owners = [{ id: projectId, now: projectCodes, asRead: codes.asCalledNow(asRead.projectCodes) }];
  replaceXerTexts(tables, { ownerField: 'proj_id', owners, ...codes });
  codes.removeDeleted();
}

/** One kind of codes, with what its rows hold beyond names and descriptions. Positions count from 1. */
interface CodeKind extends CodeTables, Records<CodeType> {
  /** What the tables held before the export. */
  names: CodeNames;
  typeFields?: (type: CodeType) => XerRow;
  typeDefaults: (position: number) => XerRow;
  valueFields?: (value: CodeValue) => XerRow;
  valueDefaults?: (position: number) => XerRow;
}

interface WrittenCodes extends Pick<TextRows, 'table' | 'nameOf' | 'fields'> {
  /** Codes that were read, by what their types and values are called now. */
  asCalledNow: (codes: Record<string, string> | undefined) => Record<string, string> | undefined;
  /**
   * Takes out the types and values that were deleted, but for those that somebody still has. Values that lose their place in
   * the tree by this, or by a new name that another one there has, go to the top.
   */
  removeDeleted: () => void;
}

/** Writes new and changed types and values. Those that are used without being listed are added as they are met. */
function writeCodeTypes(tables: XerTables, kind: CodeKind): WrittenCodes {
  const { typeId, valueId, shortName } = kind;
  const calledNow = newCodeNames(kind.names, kind.now);
  const isRenamed = kind.now.some(hasNewName);
  const typeNames = new Map([...kind.names.types].map(([id, name]) => [id, calledNow(name, '').type]));
  const valueNames = new Map([...kind.names.values].map(([id, { type, value }]) => [id, calledNow(type, value)]));
  const types = new KeyedRows(tables, {
    table: kind.types,
    idField: typeId,
    keyOf: (row) => typeNames.get(row[typeId]),
  });
  const keyOfValue = (row: XerRow) => {
    const code = valueNames.get(row[valueId]);
    return code && valueKey(code.type, code.value);
  };
  const values = new KeyedRows(tables, { table: kind.values, idField: valueId, keyOf: keyOfValue });

  const readTypes = new Map<string, CodeType>();
  const readValues = new Map<string, CodeValue>();
  for (const type of kind.asRead) {
    readTypes.set(calledNow(type.name, '').type, type);
    for (const value of type.values) {
      const code = calledNow(type.name, value.value);
      readValues.set(valueKey(code.type, code.value), value);
    }
  }

  const typeFields = (type: CodeType) => ({ [kind.typeName]: type.name, ...kind.typeFields?.(type) });
  const valueFields = (value: CodeValue, short: string) => ({
    [shortName]: short,
    [kind.name]: value.description || short,
    ...kind.valueFields?.(value),
  });
  const valueCounts = new Map<string, number>();
  const renamed = new Set<string>();
  const putType = (type: CodeType) => {
    valueCounts.set(type.name, 0);
    const defaults = kind.typeDefaults(valueCounts.size);
    const read = readTypes.get(type.name) ?? type;
    if (read.scope === type.scope) {
      types.put(type.name, typeFields(type), { asRead: typeFields(read), defaults });
      return;
    }
    // In another scope, a type of that name may be there already.
    const namesakes = rowsOf(tables, kind.types).filter((row) => row[kind.typeName] === type.name);
    const name = namesakes.length > 1 ? fullName(read) : type.name;
    types.put(type.name, typeFields({ ...type, name }), { asRead: kind.typeFields?.(read), defaults });
  };
  const putValue = (type: string, value: CodeValue) => {
    const position = valueCounts.get(type)! + 1;
    valueCounts.set(type, position);
    const defaults = { [typeId]: types.find(type)![typeId], [kind.parentId]: '', ...kind.valueDefaults?.(position) };
    const key = valueKey(type, value.value);
    const read = readValues.get(key) ?? value;
    const short = values.find(key)?.[shortName] ?? value.value;
    const row = values.put(key, valueFields(value, shortNow(value.value, read.value, short)), {
      asRead: valueFields(read, short),
      defaults,
    });
    if (row[shortName] !== short) renamed.add(row[valueId]);
    return row;
  };
  for (const type of kind.now) {
    putType(type);
    for (const value of type.values) putValue(type.name, value);
  }

  return {
    table: kind.assignments,
    nameOf: (row) => valueNames.get(row[valueId])?.type,
    fields: (type, value) => {
      if (!valueCounts.has(type)) putType({ name: type, values: [] });
      const row = values.find(valueKey(type, value)) ?? putValue(type, { value });
      return { [typeId]: row[typeId], [valueId]: row[valueId] };
    },
    asCalledNow: (codes) => (codes && isRenamed ? codesCalledNow(codes, calledNow) : codes),
    removeDeleted: () => {
      const goneTypes = new Set(readTypes.keys());
      const goneValues = new Set(readValues.keys());
      for (const { name, values } of kind.now) {
        goneTypes.delete(name);
        for (const { value } of values) goneValues.delete(valueKey(name, value));
      }
      if (goneTypes.size + goneValues.size + renamed.size === 0) return;

      const used = new Set(rowsOf(tables, kind.assignments).map((row) => row[valueId]));
      const isGone = (row: XerRow) => goneValues.has(keyOfValue(row) ?? '') && !used.has(row[valueId]);
      const removed = new Set(
        rowsOf(tables, kind.values)
          .filter(isGone)
          .map((row) => row[valueId]),
      );
      const left = rowsOf(tables, kind.values).filter((row) => !removed.has(row[valueId]));
      const placeOf = (row: XerRow) => JSON.stringify([row[typeId], row[kind.parentId], row[shortName]]);
      const places = countedBy(left, placeOf);
      const hasPlace = (row: XerRow) =>
        !removed.has(row[kind.parentId]) && !(renamed.has(row[valueId]) && places.get(placeOf(row))! > 1);
      // At the top they go by the name that they have here: their own may be taken there.
      tables[kind.values] = left.map((row) =>
        hasPlace(row)
          ? row
          : { ...row, [kind.parentId]: '', [shortName]: valueNames.get(row[valueId])?.value ?? row[shortName] },
      );
      const filled = new Set(tables[kind.values].map((row) => row[typeId]));
      removeXerRows(
        tables,
        kind.types,
        (row) => goneTypes.has(typeNames.get(row[typeId]) ?? '') && !filled.has(row[typeId]),
      );
    },
  };
}

const valueKey = (type: string, value: string) => JSON.stringify([type, value]);

/** The short name of a value that is called by its path: as the path was changed, so is its last part. */
function shortNow(value: string, asRead: string, short: string): string {
  if (value === asRead) return short;
  const path = asRead.endsWith(`.${short}`) ? asRead.slice(0, -short.length) : '';
  return value.length > path.length && value.startsWith(path) ? value.slice(path.length) : value;
}
