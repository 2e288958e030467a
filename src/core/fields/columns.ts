import { formatDay } from '../../basics/dates';
import { textOf, withText } from '../../basics/keyed-texts';
import { roundTo } from '../../basics/numbers';
import { remembered, rememberedLast } from '../../basics/remembered';
import { dayMs, utcDayStart } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { hasInactive } from '../schedule/counted';
import { formerIds } from '../schedule/field-names';
import { figureText, holdsFigures, keptFigure } from '../schedule/field-values';
import { codeTypesInUse, userFieldsInUse } from '../schedule/names-in-use';
import type { Schedule, UdfDefinition } from '../schedule/schedule';
import { parseNumber } from '../schedule/typed-text';
import { activityColumnCatalogue } from './catalogue';
import { type ColumnDef, namesHad } from './column';
import { choiceColumn, numberColumn, numberSetter, textColumn, typedNumber } from './column-builders';
import { formatMoney, withGroupedDigits } from './display';
import { compileFormula, type FieldLookup, type FormulaEvaluator, indicatorOf } from './formula';
import { indicatorIcons } from './labels';

/**
 * All columns of a schedule: those that every activity has, then its activity codes and its user fields. Where some
 * activities are inactive, one more tells which.
 */
export function columnsFor(schedule: Schedule | null): readonly ColumnDef[] {
  return schedule ? columnsOf(schedule) : activityColumnCatalogue;
}

/**
 * The columns of a schedule by their id. One that is asked for by the id of a former name goes by that, so that whoever keeps
 * it, such as a layout, can be changed as it stands.
 */
export const columnsById = remembered((schedule: Schedule): ReadonlyMap<string, ColumnDef> => {
  const columns = columnsFor(schedule);
  const former = columns.flatMap((column) => (column.ids ?? []).map((id) => ({ ...column, id })));
  return new Map([...former, ...columns].map((column) => [column.id, column]));
});

/** The columns to choose from where some are chosen: under the ids that these are kept by, so that none is there twice. */
export function columnsBeside(columns: readonly ColumnDef[], chosen: readonly string[]): readonly ColumnDef[] {
  return columns.flatMap((column) => {
    const kept = column.ids?.filter((id) => chosen.includes(id)) ?? [];
    return kept.length === 0 ? column : kept.map((id) => ({ ...column, id }));
  });
}

const columnsOf = remembered((schedule: Schedule): readonly ColumnDef[] => {
  const { activities, codeTypes = [], udfDefs = [] } = schedule;
  const codes = allNames(codeTypesInUse(activities), codeTypes).map(codeColumn);
  const types = new Map(udfDefs.map(({ name, type }) => [name, type]));
  const fields = allNames(userFieldsInUse(activities), udfDefs).map((name) =>
    fieldColumn(name, types.get(name) ?? 'text'),
  );
  const former = formerIds(schedule);
  const named = [...codes, ...fields].map((column) => {
    const ids = former.get(column.id);
    return ids ? { ...column, ids: [column.id, ...ids] } : column;
  });
  const stored = [...activityColumnCatalogue, ...(hasInactive(schedule) ? [activeColumn] : []), ...named];
  const computed = computedColumns(udfDefs, stored);
  return stored.map((column) => {
    const found = computed.get(column.id);
    return found ? { ...found, ids: column.ids } : column;
  });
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

/** The column of a user field by its type. Figures are kept as texts: what cannot be read is shown, but not taken. */
function fieldColumn(name: string, type: UdfDefinition['type']): ColumnDef {
  if (type === 'indicator') return indicatorColumn(name);
  const kept = ({ userFields }: Activity) => textOf(userFields, name);
  const keep = ({ userFields }: Activity, text: string) => ({ userFields: withText(userFields, name, text) });
  const plain = textColumn(`user:${name}`, name, 'User Defined Fields', 110, kept, { set: keep });
  if (!holdsFigures(type)) return plain;
  const get = (activity: Activity) => keptFigure(type, kept(activity)) ?? (kept(activity).trim() || null);
  const shown = (figure: number) => {
    if (type === 'date') return formatDay(figure);
    return type === 'cost' ? formatMoney(figure) : withGroupedDigits(String(figure));
  };
  const column: ColumnDef = {
    ...plain,
    type: type === 'date' ? 'date' : 'number',
    kept,
    get,
    text: (activity) => {
      const value = get(activity);
      return typeof value === 'number' ? shown(value) : (value ?? '');
    },
    set: numberSetter((activity, value) => {
      const text = value === null ? '' : figureText(type, value);
      return text === null ? null : keep(activity, text);
    }),
  };
  if (type === 'date') return { ...column, onDay: (_activity, day) => day };
  return { ...column, align: 'right', ...(type === 'cost' && { group: 'Costs' }) };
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
  const lookup = fieldLookup(columns, computed);
  for (const { name, type, formula, indicatorRule } of definitions) {
    const id = `user:${name}`;
    if (formula && (type === 'number' || type === 'cost')) {
      try {
        const group = type === 'cost' ? 'Costs' : 'User Defined Fields';
        computed.set(id, numberColumn(id, name, group, 110, workedOut(compileFormula(formula, lookup))));
      } catch {
        // The dialog in which formulas are written shows what is wrong with them.
      }
    } else if (type === 'indicator' && indicatorRule?.field) {
      computed.set(id, shownAsIcon(name, indicatorOf(indicatorRule, lookup)));
    }
  }
  return computed;
}

/** The results of a formula; none where that would need its own. Fields that build on each other ask for one several times. */
function workedOut(evaluate: FormulaEvaluator): FormulaEvaluator {
  let isAsked = false;
  return rememberedLast((activity, context) => {
    if (isAsked) return null;
    isAsked = true;
    const value = evaluate(activity, context);
    isAsked = false;
    return value === null ? null : roundTo(value, 2);
  });
}

/** Finds the column that formulas mean by a label: of several the last, and any of today before one that was called so. */
export function columnFinder(columns: readonly ColumnDef[]): (label: string) => ColumnDef | undefined {
  const former = columns.flatMap((column) => namesHad(column).map((name) => [name, column] as const));
  const labels = columns.map((column) => [column.label, column] as const);
  const byLabel = new Map([...former, ...labels].map(([label, column]) => [label.toLowerCase(), column]));
  return (label) => byLabel.get(label.toLowerCase());
}

/**
 * Finds fields for formulas by their label. Durations are in days, whatever is shown, and dates count as whole days, whatever
 * their hour. Some columns may be found only once they are worked out.
 */
export function fieldLookup(
  columns: readonly ColumnDef[],
  computed: ReadonlyMap<string, ColumnDef> = new Map(),
): FieldLookup {
  const columnOf = columnFinder(columns);
  return (label) => {
    const column = columnOf(label);
    if (!column) return null;
    return (activity, context) => {
      const { type, get, inUnit } = computed.get(column.id) ?? column;
      const value = inUnit ? inUnit(activity, context, 'd') : get(activity, context);
      if (type === 'date') return typeof value === 'number' ? utcDayStart(value) / dayMs : null;
      return (typeof value === 'string' ? parseNumber(value) : typedNumber(value)) ?? null;
    };
  };
}
