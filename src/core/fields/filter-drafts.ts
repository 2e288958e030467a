import { makeId } from '../../basics/ids';
import type { ColumnDef, ColumnType } from './column';
import { type DurationUnit, displaySettings } from './display';
import { withUnits } from './filter-units';
import { type ActivityFilter, type FilterOperator, type FilterRule, filterOperatorLabels, takesValue } from './filters';

const comparisons = ['eq', 'ne', 'lt', 'le', 'gt', 'ge'] as const;
const emptiness = ['empty', 'notEmpty'] as const;

const filterOperatorsByType: Record<ColumnType, readonly FilterOperator[]> = {
  text: ['eq', 'ne', 'contains', 'notContains', 'startsWith', ...emptiness],
  enum: ['eq', 'ne', 'contains', ...emptiness],
  number: [...comparisons, ...emptiness],
  duration: [...comparisons, ...emptiness],
  percent: comparisons,
  date: [...comparisons, ...emptiness],
  bool: ['isTrue', 'isFalse'],
};

/** The operators to choose from in a rule. Its own is among them, even where its column would not offer it. */
export function operatorsOf({ op }: FilterRule, column: ColumnDef | undefined): readonly FilterOperator[] {
  const offered = filterOperatorsByType[column?.type ?? 'text'];
  return offered.includes(op) ? offered : [...offered, op];
}

/** What a rule becomes when another column is chosen for it. */
export function ruleOn(field: string, column: ColumnDef | undefined): FilterRule {
  const op = filterOperatorsByType[column?.type ?? 'text'][0];
  return { field, op, value: '', ...(column?.inUnit && { unit: displaySettings.durationUnit }) };
}

export function newRule(): FilterRule {
  return { field: 'name', op: 'contains', value: '' };
}

export function newFilter(): ActivityFilter {
  return { id: makeId('flt'), name: '', match: 'all', rules: [newRule()] };
}

/** A filter of the user's own with the rules of another. */
export function copyOfFilter(filter: ActivityFilter): ActivityFilter {
  return { ...structuredClone(filter), id: makeId('flt'), name: `${filter.name} (copy)` };
}

/** An edited filter as it is kept, without the values that its operators no longer take; null while it is not whole. */
export function finishedFilter(draft: ActivityFilter): ActivityFilter | null {
  const name = draft.name.trim();
  if (name === '' || draft.rules.length === 0) return null;
  const rules = draft.rules.map((rule) => (takesValue(rule.op) ? rule : { field: rule.field, op: rule.op }));
  return withUnits([{ ...draft, name, rules }])[0];
}

/** What the durations of a rule are counted in, as a word; none where its column holds no duration. */
export function unitOf(
  { unit = displaySettings.durationUnit }: FilterRule,
  column: ColumnDef | undefined,
): string | null {
  if (column?.type !== 'duration') return null;
  return column.inUnit ? unitNames[unit] : unitNames.d;
}

const unitNames: Record<DurationUnit, string> = { d: 'days', h: 'hours' };

/** The rules of a filter in one line. */
export function describeFilter({ match, rules }: ActivityFilter): string {
  const texts = rules.map(({ field, op, value = '', unit }) =>
    `${field} ${filterOperatorLabels[op]} ${value}${unit ? ` ${unitNames[unit]}` : ''}`.trim(),
  );
  return texts.join(match === 'all' ? ' and ' : ' or ');
}
