import { parseTypedDate } from '../../basics/dates';
import { textOf, withText } from '../../basics/keyed-texts';
import { roundTo } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { timeToDateInput } from '../../basics/time';
import { hasInactive } from '../schedule/counted';
import { codeTypesInUse, userFieldsInUse } from '../schedule/names-in-use';
import type { Schedule, UdfDefinition } from '../schedule/schedule';
import { parseNumber } from '../schedule/typed-text';
import { activityColumnCatalogue } from './catalogue';
import type { ColumnDef } from './column';
import { choiceColumn, numberColumn, textColumn, typedNumber } from './column-builders';
import { compileFormula, type FieldLookup, indicatorOf } from './formula';
import { indicatorIcons } from './labels';

/**
 * All columns of a schedule: those that every activity has, then its activity codes and its user fields. Where some
 * activities are inactive, one more tells which.
 */
export function columnsFor(schedule: Schedule | null): readonly ColumnDef[] {
  return schedule ? columnsOf(schedule) : activityColumnCatalogue;
}

/** The columns of a schedule by their id. */
export const columnsById = remembered(
  (schedule: Schedule): ReadonlyMap<string, ColumnDef> => new Map(columnsFor(schedule).map((c) => [c.id, c])),
);

const columnsOf = remembered((schedule: Schedule): readonly ColumnDef[] => {
  const { activities, codeTypes = [], udfDefs = [] } = schedule;
  const codes = allNames(codeTypesInUse(activities), codeTypes).map(codeColumn);
  const indicators = new Set(udfDefs.filter(({ type }) => type === 'indicator').map(({ name }) => name));
  const dates = new Set(udfDefs.filter(({ type }) => type === 'date').map(({ name }) => name));
  const fields = allNames(userFieldsInUse(activities), udfDefs).map((name) =>
    indicators.has(name) ? indicatorColumn(name) : fieldColumn(name, dates.has(name)),
  );
  const stored = [...activityColumnCatalogue, ...(hasInactive(schedule) ? [activeColumn] : []), ...codes, ...fields];
  const computed = computedColumns(udfDefs, stored);
  return stored.map((column) => computed.get(column.id) ?? column);
});

const activeColumn = choiceColumn(
  'active',
  'Active',
  'General',
  56,
  { yes: 'Yes', no: 'No' },
  ({ inactive }) => (inactive ? 'no' : 'yes'),
  { set: (_activity, active) => ({ inactive: active === 'no' || undefined }) },
);

/** The names that activities use with those that are only defined, in the order of their characters. */
function allNames(inUse: readonly string[], definitions: readonly { name: string }[]): string[] {
  return [...new Set([...inUse, ...definitions.map(({ name }) => name)])].sort();
}

function codeColumn(name: string): ColumnDef {
  return textColumn(`code:${name}`, name, 'Activity Codes', 110, ({ codes }) => textOf(codes, name), {
    set: ({ codes }, value) => ({ codes: withText(codes, name, value) }),
  });
}

/** Dates are kept as "2026-03-05", whatever form they are typed in. */
function fieldColumn(name: string, isDate: boolean): ColumnDef {
  return textColumn(`user:${name}`, name, 'User Defined Fields', 110, ({ userFields }) => textOf(userFields, name), {
    set: ({ userFields }, value) => {
      const day = isDate && value.trim() !== '' ? parseTypedDate(value) : undefined;
      if (day === null) return null;
      return { userFields: withText(userFields, name, day === undefined ? value : timeToDateInput(day)) };
    },
  });
}

/** The column of an indicator field whose colour is chosen by hand. */
function indicatorColumn(name: string): ColumnDef {
  return {
    ...shownAsIcon(name, ({ userFields }) => textOf(userFields, name)),
    set: ({ userFields }, value) => {
      const typed = String(value ?? '').toLowerCase();
      return { userFields: withText(userFields, name, colors.find((color) => color.toLowerCase() === typed) ?? '') };
    },
  };
}

const colors = Object.keys(indicatorIcons);

function shownAsIcon(name: string, get: ColumnDef['get']): ColumnDef {
  return {
    id: `user:${name}`,
    label: name,
    group: 'User Defined Fields',
    type: 'enum',
    width: 70,
    align: 'center',
    options: ['', ...colors],
    get,
    text: (activity, context) => {
      const color = String(get(activity, context));
      return Object.hasOwn(indicatorIcons, color) ? indicatorIcons[color as keyof typeof indicatorIcons] : '';
    },
  };
}

/** User fields that are worked out from other columns, by column id. A formula with a mistake leaves its field as it is. */
function computedColumns(
  definitions: readonly UdfDefinition[],
  columns: readonly ColumnDef[],
): ReadonlyMap<string, ColumnDef> {
  const computed = new Map<string, ColumnDef>();
  const lookup = fieldLookup(columns);
  for (const { name, type, formula, indicatorRule } of definitions) {
    const id = `user:${name}`;
    if (formula && (type === 'number' || type === 'cost')) {
      try {
        const evaluate = compileFormula(formula, lookup);
        const group = type === 'cost' ? 'Costs' : 'User Defined Fields';
        const column = numberColumn(id, name, group, 110, (activity, context) => {
          const value = evaluate(activity, context);
          return value === null ? null : roundTo(value, 2);
        });
        computed.set(id, column);
      } catch {
        // The dialog in which formulas are written shows what is wrong with them.
      }
    } else if (type === 'indicator' && indicatorRule?.field) {
      computed.set(id, shownAsIcon(name, indicatorOf(indicatorRule, lookup)));
    }
  }
  return computed;
}

/** Finds columns by label for formulas; of several with one label, the last. Durations are in days, whatever is shown. */
export function fieldLookup(columns: readonly ColumnDef[]): FieldLookup {
  const byLabel = new Map(columns.map((column) => [column.label.toLowerCase(), column]));
  return (label) => {
    const column = byLabel.get(label.toLowerCase());
    if (!column) return null;
    return (activity, context) => {
      const { get, inUnit } = column;
      const value = inUnit ? inUnit(activity, context, 'd') : get(activity, context);
      return (typeof value === 'string' ? parseNumber(value) : typedNumber(value)) ?? null;
    };
  };
}
