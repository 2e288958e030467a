import { activityColumnCatalogue } from './catalogue';
import { displaySettings } from './display';
import type { ActivityFilter, FilterRule } from './filters';

/**
 * Filters of earlier builds compare durations in the unit that is shown. They get that of today, so that they go on meaning the
 * same once another one is shown; filters that lack nothing are the very same.
 */
export function withUnits(filters: ActivityFilter[]): ActivityFilter[] {
  const { durationUnit: unit } = displaySettings;
  const lacksUnit = (rule: FilterRule) => !rule.unit && rule.value !== undefined && durations.has(rule.field);
  if (!filters.some(({ rules }) => rules.some(lacksUnit))) return filters;
  return filters.map((filter) => ({
    ...filter,
    rules: filter.rules.map((rule) => (lacksUnit(rule) ? { ...rule, unit } : rule)),
  }));
}

const durations = new Set(activityColumnCatalogue.flatMap(({ id, inUnit }) => (inUnit ? id : [])));
