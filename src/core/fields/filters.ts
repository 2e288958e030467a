import { parseDateText } from '../../basics/dates';
import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import { dayMs, type Time, utcDayStart } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { ownDataDate } from '../schedule/own-project';
import { type ColumnContext, type ColumnDef, typedFigure } from './column';
import type { DurationUnit } from './display';

export interface ActivityFilter {
  id: string;
  name: string;
  /** Whether every rule must hold or one is enough. */
  match: 'all' | 'any';
  rules: FilterRule[];
}

/** A comparison of what a column shows with a typed value. */
export interface FilterRule {
  field: string;
  op: FilterOperator;
  value?: string;
  /** Of a duration: what it is counted in, whatever is shown later. Absent, it is the unit shown. */
  unit?: DurationUnit;
}

export const filterOperatorLabels = {
  eq: 'equals',
  ne: 'is not equal to',
  lt: 'is less than',
  le: 'is less than or equal to',
  gt: 'is greater than',
  ge: 'is greater than or equal to',
  contains: 'contains',
  notContains: 'does not contain',
  startsWith: 'starts with',
  empty: 'is empty',
  notEmpty: 'is not empty',
  isTrue: 'is true',
  isFalse: 'is false',
};

export type FilterOperator = keyof typeof filterOperatorLabels;

type RuleText = readonly [field: string, op: FilterOperator, value?: string];

function builtIn(id: string, name: string, rules: readonly RuleText[], match: ActivityFilter['match'] = 'all') {
  return { id, name, match, rules: rules.map(([field, op, value]) => ({ field, op, ...(value && { value }) })) };
}

const notCompleted: RuleText = ['status', 'ne', 'Completed'];

export const builtInFilters: readonly ActivityFilter[] = [
  builtIn('critical', 'Critical', [['critical', 'isTrue']]),
  builtIn('longestPath', 'Longest Path', [['longestPath', 'isTrue']]),
  builtIn('lookahead2', 'Lookahead – next 2 weeks', [['start', 'le', 'DD+14'], ['finish', 'ge', 'DD'], notCompleted]),
  builtIn('lookahead6', 'Lookahead – next 6 weeks', [['start', 'le', 'DD+42'], ['finish', 'ge', 'DD'], notCompleted]),
  builtIn('negFloat', 'Negative Float', [['tf', 'lt', '0']]),
  builtIn('notStarted', 'Not Started', [['status', 'eq', 'Not Started']]),
  builtIn('inProgress', 'In Progress', [['status', 'eq', 'In Progress']]),
  builtIn('completed', 'Completed', [['status', 'eq', 'Completed']]),
  builtIn(
    'milestones',
    'Milestones',
    [
      ['type', 'eq', 'Start Milestone'],
      ['type', 'eq', 'Finish Milestone'],
    ],
    'any',
  ),
  builtIn('noPred', 'Activities without Predecessors', [['preds', 'empty']]),
  builtIn('noSucc', 'Activities without Successors', [['succs', 'empty']]),
  builtIn('constraints', 'Activities with Constraints', [['constraint', 'notEmpty']]),
  builtIn('late', 'Late against Baseline, also finished', [['finishVar', 'lt', '0']]),
  builtIn('loe', 'Level of Effort Activities', [['type', 'eq', 'Level of Effort']]),
];

/** The filters to choose from: the built-in ones, then the user's own. */
export function allFilters(custom: readonly ActivityFilter[]): readonly ActivityFilter[] {
  return [...builtInFilters, ...custom];
}

/** Whether an activity passes a filter; every activity passes one without rules. */
export function matchesFilter(
  { match, rules }: ActivityFilter,
  activity: Activity,
  columns: ReadonlyMap<string, ColumnDef>,
  context: ColumnContext,
): boolean {
  if (rules.length === 0) return true;
  const holds = (rule: FilterRule) => evaluateRule(rule, activity, columns.get(rule.field), context);
  return match === 'all' ? rules.every(holds) : rules.some(holds);
}

/** Whether a rule holds for an activity. A rule without its column or a readable value hides nothing. */
function evaluateRule(
  rule: FilterRule,
  activity: Activity,
  column: ColumnDef | undefined,
  context: ColumnContext,
): boolean {
  if (!column) return true;
  const { op, unit } = rule;
  const { get, inUnit } = column;
  const value = unit && inUnit ? inUnit(activity, context, unit) : get(activity, context);
  const isEmpty = value === null || value === '';
  if (op === 'empty') return isEmpty;
  if (op === 'notEmpty') return !isEmpty;
  const isTrue = value === true || value === 'Yes';
  if (op === 'isTrue') return isTrue;
  if (op === 'isFalse') return !isTrue;

  const wanted = ruleValues(context)(rule)(column)(activity);
  if (wanted === null) return true;
  if (isEmpty) return op === 'ne' || op === 'notContains';
  if (column.kept && typeof wanted === 'string') {
    return compareValues(op, column.kept(activity).toLowerCase(), wanted);
  }
  // A text in the place of a figure is no greater and no less than any.
  if (column.kept && typeof value === 'string') return op === 'ne';
  const own = typeof value === 'string' ? value.toLowerCase() : Number(value);
  if (typeof own !== 'number' || typeof wanted !== 'number') return compareValues(op, String(own), String(wanted));
  // The time of day does not count.
  if (column.type === 'date') return compareValues(op, utcDayStart(own), utcDayStart(wanted));
  return compareValues(op, own, wanted);
}

/** Whether an operator compares with a value that the rule must give. */
export function takesValue(op: FilterOperator): boolean {
  return !['empty', 'notEmpty', 'isTrue', 'isFalse'].includes(op);
}

/**
 * Whether a rule has its column and a value that can be read. One that has not holds for every activity, which does
 * no harm to a view, but must keep a change from being made.
 */
export function isReadableRule(rule: FilterRule, column: ColumnDef | undefined, dataDate: Time | null): boolean {
  return column !== undefined && (!takesValue(rule.op) || parseFilterValue(column, rule, dataDate) !== null);
}

/** What the values of rules mean, read once for all activities with the same data date that they are compared with. */
const ruleValues = remembered((context: ColumnContext) =>
  remembered((rule: FilterRule) =>
    remembered((column: ColumnDef) => {
      const values = new Map<Time | null, string | number | null>();
      return (activity: Activity) => {
        const dataDate = ownDataDate(context.s, activity);
        return entryOf(values, dataDate, () => parseFilterValue(column, rule, dataDate));
      };
    }),
  ),
);

const dataDateForm = /^DD(?:\s*([+-])\s*(\d+(?:\.\d+)?)\s*d?)?$/i;

/** The value of a rule as its column is compared; null when there is none or it cannot be read. */
function parseFilterValue(column: ColumnDef, { op, value }: FilterRule, dataDate: Time | null): string | number | null {
  if (value === undefined || value === '') return null;
  const figure = parseAs(column, value, dataDate);
  if (!column.kept) return figure;
  // Among texts that stand for figures, a part of one can be looked for, and words such as "none".
  const isWithin = op === 'contains' || op === 'notContains' || op === 'startsWith';
  const isWord = figure === null && (op === 'eq' || op === 'ne') && !/\d/.test(value);
  return isWithin || isWord ? value.toLowerCase() : figure;
}

function parseAs(column: ColumnDef, value: string, dataDate: Time | null): string | number | null {
  switch (column.type) {
    case 'date': {
      const fromDataDate = dataDate === null ? null : dataDateForm.exec(value.trim());
      if (!fromDataDate) return parseDateText(value);
      const [, sign, days = '0'] = fromDataDate;
      return dataDate! + (sign === '-' ? -1 : 1) * Number(days) * dayMs;
    }
    case 'number':
    case 'duration':
    case 'percent':
      return typedFigure(column, value.replaceAll('%', ''));
    default:
      return value.toLowerCase();
  }
}

/** Compares two numbers or two texts; the operators about parts of a text read both as texts. */
function compareValues<Value extends string | number>(op: FilterOperator, left: Value, right: Value): boolean {
  switch (op) {
    case 'eq':
      return left === right;
    case 'ne':
      return left !== right;
    case 'lt':
      return left < right;
    case 'le':
      return left <= right;
    case 'gt':
      return left > right;
    case 'ge':
      return left >= right;
    case 'contains':
      return String(left).includes(String(right));
    case 'notContains':
      return !String(left).includes(String(right));
    case 'startsWith':
      return String(left).startsWith(String(right));
    default:
      return true;
  }
}
