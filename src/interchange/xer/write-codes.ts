import { groupedBy } from '../../basics/grouping';
import { textOf } from '../../basics/keyed-texts';
import type { Steps } from '../../basics/steps';
import { sameJson } from '../../basics/unchanged';
import type { CodeType, CodeValue, XerRow, XerTables } from '../../core/schedule/schedule';
import { encoded } from '../values';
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
import { firstText, rowsOf } from './rows';

export function* writeActivityCodes({ tables, schedule, asRead, tasks }: XerExport): Steps {
  const { projectId } = schedule;
  // The codes of an EPS node name that node as their project; they are known by being used.
  const used = new Set<string>();
  for (const row of rowsOf(tables, 'TASKACTV')) {
    if (!row.proj_id || row.proj_id === projectId) used.add(row.actv_code_type_id);
  }
  const codes = writeCodeTypes(tables, {
    ...activityCodeTables,
    now: schedule.codeTypes ?? [],
    asRead: asRead.codeTypes ?? [],
    isInReach: (row) => !row.proj_id || row.proj_id === projectId || used.has(row.actv_code_type_id),
    typeFields: ({ scope = 'project' }) => ({
      actv_code_type_scope: encoded(codeScopes, scope) ?? 'AS_Project',
      proj_id: scope === 'project' ? projectId : '',
    }),
    typeDefaults: (position) => ({ actv_short_len: '60', seq_num: String(10 * position) }),
    valueFields: ({ color }) => ({ color: color ? formatColor(color) : '' }),
    valueDefaults: (position) => ({ seq_num: String(10 * position) }),
  });
  yield* replaceXerTextsInSteps(tables, {
    table: 'TASKACTV',
    ownerField: 'task_id',
    owners: tasks.map(({ id, activity, asRead }) => ({ id, now: activity.codes, asRead: asRead?.codes })),
    defaults: { proj_id: projectId },
    ...codes,
  });
  codes.removeDeleted('TASKACTV');
}

function formatColor(color: string): string {
  return String(Number.parseInt(color.slice(1), 16) || 0);
}

/** Writes the resource code types; the result tells how a resource is given one of their values. */
export function writeResourceCodeTypes({ tables, schedule, asRead }: XerExport): WrittenCodes {
  return writeCodeTypes(tables, {
    ...resourceCodeTables,
    now: schedule.resourceCodeTypes ?? [],
    asRead: asRead.resourceCodeTypes ?? [],
    typeDefaults: () => ({ rsrc_catg_short_len: '20' }),
    valueDefaults: () => ({ seq_num: '0' }),
  });
}

/** Of the project codes, which all projects share, only the values that this one has are written. */
export function writeProjectCodes({ tables, schedule, asRead }: XerExport): void {
  const { projectId, projectCodes, projectCodeTypes = [] } = schedule;
  const assigned = projectCodeTypes
    .map(({ name, values }) => ({ name, values: values.filter(({ value }) => value === textOf(projectCodes, name)) }))
    .filter(({ values }) => values.length > 0);
  const codes = writeCodeTypes(tables, {
    ...projectCodeTables,
    now: assigned,
    asRead: asRead.projectCodeTypes ?? [],
    typeDefaults: () => ({ proj_catg_short_len: '20' }),
  });
  const owners = [{ id: projectId, now: projectCodes, asRead: asRead.projectCodes }];
  replaceXerTexts(tables, { table: 'PROJPCAT', ownerField: 'proj_id', owners, ...codes });
}

/** One kind of codes, with what its rows hold beyond names and descriptions. Positions count from 1. */
interface CodeKind extends CodeTables, Records<CodeType> {
  /** Whether the project may use a type; all may be used unless this says otherwise. */
  isInReach?: (type: XerRow) => boolean;
  typeFields?: (type: CodeType) => XerRow;
  typeDefaults: (position: number) => XerRow;
  valueFields?: (value: CodeValue) => XerRow;
  valueDefaults?: (position: number) => XerRow;
}

interface WrittenCodes extends Pick<TextRows, 'nameOf' | 'fields'> {
  /** Takes out the types and values that were deleted, but for those that a row of the given table still names. */
  removeDeleted: (assignments: string) => void;
}

/** Writes new and changed types and values. Those that are used without being listed are added as they are met. */
function writeCodeTypes(tables: XerTables, kind: CodeKind): WrittenCodes {
  const { typeId, valueId, isInReach = () => true } = kind;
  const typeNameOf = (row: XerRow) => (isInReach(row) ? firstText(row, kind.typeName, typeId) : undefined);
  const typeNames = new Map(rowsOf(tables, kind.types).map((row) => [row[typeId], typeNameOf(row)]));
  const valueKey = (type: string | undefined, value: string) => JSON.stringify([type, value]);
  const types = new KeyedRows(tables, { table: kind.types, idField: typeId, keyOf: typeNameOf });
  const keyOfValue = (row: XerRow) => valueKey(typeNames.get(row[typeId]), firstText(row, kind.shortName, kind.name));
  const values = new KeyedRows(tables, { table: kind.values, idField: valueId, keyOf: keyOfValue });

  const typeFields = (type: CodeType) => ({ [kind.typeName]: type.name, ...kind.typeFields?.(type) });
  const valueFields = (one: CodeValue) => ({
    [kind.shortName]: one.value,
    [kind.name]: one.description || one.value,
    ...kind.valueFields?.(one),
  });
  const valueCounts = new Map<string, number>();
  const putType = (type: CodeType, asRead: CodeType | undefined) => {
    valueCounts.set(type.name, 0);
    const defaults = kind.typeDefaults(valueCounts.size);
    types.put(type.name, typeFields(type), { asRead: typeFields(asRead ?? type), defaults });
  };
  const putValue = (name: string, value: CodeValue, asRead: CodeValue | undefined) => {
    const position = valueCounts.get(name)! + 1;
    valueCounts.set(name, position);
    const defaults = { [typeId]: types.find(name)![typeId], [kind.parentId]: '', ...kind.valueDefaults?.(position) };
    return values.put(valueKey(name, value.value), valueFields(value), {
      asRead: valueFields(asRead ?? value),
      defaults,
    });
  };

  // P6 allows one name for several types, and for several values of a type. One that is as any of them was is no edit.
  const readTypes = groupedBy(kind.asRead, ({ name }) => name);
  for (const type of kind.now) {
    const namesakes = readTypes.get(type.name) ?? [];
    putType(type, namesakes.find(({ scope }) => scope === type.scope) ?? namesakes.at(-1));
    const readValues = groupedBy(
      namesakes.flatMap((namesake) => namesake.values),
      ({ value }) => value,
    );
    for (const value of type.values) {
      const read = readValues.get(value.value) ?? [];
      putValue(type.name, value, read.find((one) => sameJson(one, value)) ?? read.at(-1));
    }
  }

  const typeOfValue = new Map(rowsOf(tables, kind.values).map((row) => [row[valueId], typeNames.get(row[typeId])]));
  return {
    nameOf: (row) => typeOfValue.get(row[valueId]),
    fields: (name, value) => {
      if (!valueCounts.has(name)) putType({ name, values: [] }, undefined);
      const row = values.find(valueKey(name, value)) ?? putValue(name, { value }, undefined);
      return { [typeId]: row[typeId], [valueId]: row[valueId] };
    },
    removeDeleted: (assignments) => {
      const namesIn = (list: readonly CodeType[]) => list.map(({ name }) => name);
      const keysIn = (list: readonly CodeType[]) =>
        list.flatMap(({ name, values }) => values.map(({ value }) => valueKey(name, value)));
      const goneTypes = without(namesIn(kind.asRead), namesIn(kind.now));
      const goneValues = without(keysIn(kind.asRead), keysIn(kind.now));
      if (goneTypes.size + goneValues.size === 0) return;

      const used = new Set(rowsOf(tables, assignments).map((row) => row[valueId]));
      const removed = new Set<string | undefined>();
      for (const row of rowsOf(tables, kind.values)) {
        if (goneValues.has(keyOfValue(row)) && !used.has(row[valueId])) removed.add(row[valueId]);
      }
      // What stood below a value that is gone stands at the top.
      tables[kind.values] = rowsOf(tables, kind.values)
        .filter((row) => !removed.has(row[valueId]))
        .map((row) => (removed.has(row[kind.parentId]) ? { ...row, [kind.parentId]: '' } : row));
      const filled = new Set(tables[kind.values].map((row) => row[typeId]));
      removeXerRows(tables, kind.types, (row) => goneTypes.has(typeNames.get(row[typeId])) && !filled.has(row[typeId]));
    },
  };
}

function without(texts: readonly string[], others: readonly string[]): ReadonlySet<string | undefined> {
  const left = new Set(texts);
  for (const text of others) left.delete(text);
  return left;
}
