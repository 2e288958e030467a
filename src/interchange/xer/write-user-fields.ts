import type { Steps } from '../../basics/steps';
import { columnContext } from '../../core/fields/column-context';
import { columnsById } from '../../core/fields/columns';
import type { Activity } from '../../core/schedule/activity';
import { holdsFigures, keptFigure } from '../../core/schedule/field-values';
import type { Schedule, UdfDefinition, XerRow } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import { encoded } from '../values';
import { indicatorColors, xerUserFieldTypes } from './codes';
import type { XerExport } from './export-state';
import { userFieldNames } from './read-activities';
import { KeyedRows, removeXerRows, replaceXerTextsInSteps } from './row-edits';
import { formatXerAmount, formatXerDate, parseXerNumber } from './rows';

type FieldType = UdfDefinition['type'];

export function* writeUserFields({ tables, schedule, asRead, tasks }: XerExport): Steps {
  const types = fieldTypes(schedule);
  for (const { userFields } of schedule.activities) {
    for (const name in userFields) if (!types.has(name)) types.set(name, 'text');
  }
  const known = userFieldNames(tables);
  const definitions = new KeyedRows(tables, {
    table: 'UDFTYPE',
    idField: 'udf_type_id',
    keyOf: (row) => known.get(row.udf_type_id),
  });
  const readTypes = fieldTypes(asRead);
  const typeFields = (type: FieldType) => ({ logical_data_type: encoded(xerUserFieldTypes, type) ?? 'FT_TEXT' });
  let position = definitions.length;
  for (const [name, type] of types) {
    position++;
    const defaults = {
      table_name: 'TASK',
      udf_type_name: `user_field_${position}`,
      udf_type_label: name,
      super_flag: 'N',
    };
    // P6 knows more kinds of fields, such as whole numbers; each stays what it is until its type is changed here.
    const readType = readTypes.get(name);
    definitions.put(name, typeFields(type), { defaults, asRead: readType && typeFields(readType) });
  }

  const names = userFieldNames(tables);
  const fieldsOf = withComputedFields(schedule);
  yield* replaceXerTextsInSteps(tables, {
    table: 'UDFVALUE',
    ownerField: 'fk_id',
    owners: tasks.map(({ id, activity, asRead }) => ({ id, now: fieldsOf(activity), asRead: asRead?.userFields })),
    rewritten: new Set([...types.keys()].filter((name) => types.get(name) !== readTypes.get(name))),
    nameOf: (row) => names.get(row.udf_type_id),
    fields: (name, text) => ({
      udf_type_id: definitions.find(name)!.udf_type_id,
      ...userValue(types.get(name)!, text),
    }),
    defaults: { proj_id: schedule.projectId },
  });

  // A field that was deleted here stays while activities of another project have it.
  const isDeleted = (name: string | undefined) => name !== undefined && readTypes.has(name) && !types.has(name);
  if (![...readTypes.keys()].some(isDeleted)) return;
  const used = new Set(rowsOf(tables, 'UDFVALUE').map((row) => row.udf_type_id));
  for (const table of ['UDFTYPE', 'UDFCODE']) {
    removeXerRows(tables, table, ({ udf_type_id: id }) => isDeleted(names.get(id)) && !used.has(id));
  }
}

function fieldTypes({ udfDefs = [] }: Schedule): Map<string, FieldType> {
  return new Map(udfDefs.map(({ name, type = 'text' }) => [name, type]));
}

/** Gives the user fields of an activity with those that a formula or a rule works out. */
function withComputedFields(schedule: Schedule): (activity: Activity) => Activity['userFields'] {
  const computed = (schedule.udfDefs ?? []).filter(({ formula, indicatorRule }) => formula || indicatorRule?.field);
  if (computed.length === 0) return ({ userFields }) => userFields;
  const context = columnContext(schedule);
  const columns = computed.map(({ name }) => [name, columnsById(schedule).get(`user:${name}`)!] as const);
  return (activity) => ({
    ...activity.userFields,
    ...Object.fromEntries(columns.map(([name, column]) => [name, String(column.get(activity, context) ?? '')])),
  });
}

/** Values are kept as they were typed, such as "1,200" or "31-Mar-26"; P6 needs them in its own forms. */
function userValue(type: FieldType, text: string): XerRow {
  const row = { udf_text: '', udf_number: '', udf_date: '' };
  if (type === 'indicator') return { ...row, udf_text: encoded<string>(indicatorColors, text) ?? '' };
  const figure = holdsFigures(type) ? keptFigure(type, text) : null;
  // What is no number and no date must not stand where P6 expects one.
  if (figure === null) return { ...row, udf_text: text };
  if (type === 'date') return { ...row, udf_date: formatXerDate(figure) };
  return { ...row, udf_number: parseXerNumber(text) === null ? formatXerAmount(figure) : text };
}
