import { withFields } from '../../basics/unchanged';
import type { UdfDefinition } from './schedule';

const fieldForm = /\[([^\]]*)\]/g;

/** The labels of the fields that a formula names, as they are typed. */
export function fieldLabels(formula: string): string[] {
  return Array.from(formula.matchAll(fieldForm), ([, label]) => label.trim());
}

/**
 * A user field that is worked out from others, some of which have new labels, given by the former ones. These stand in its
 * project and change with it: two fields that swap their names must not swap their figures.
 */
export function withNewLabels(field: UdfDefinition, labels: ReadonlyMap<string, string | null>): UdfDefinition {
  const { formula, indicatorRule } = field;
  const labelsNow = new Map([...labels].map(([old, now]) => [old.toLowerCase(), now]));
  const labelNow = (label: string) => labelsNow.get(label.toLowerCase()) ?? label;
  return withFields(field, {
    ...(formula && { formula: formula.replace(fieldForm, (_, label: string) => `[${labelNow(label.trim())}]`) }),
    ...(indicatorRule && { indicatorRule: withFields(indicatorRule, { field: labelNow(indicatorRule.field) }) }),
  });
}
