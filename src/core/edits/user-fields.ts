import { countedBy } from '../../basics/grouping';
import { textOf, withNamesChanged } from '../../basics/keyed-texts';
import { remembered } from '../../basics/remembered';
import { compareText } from '../../basics/texts';
import { sameJson } from '../../basics/unchanged';
import type { Activity } from '../schedule/activity';
import { userFieldsInUse } from '../schedule/names-in-use';
import type { IndicatorRule, Schedule, UdfDefinition } from '../schedule/schedule';
import { mapActivities } from './change-activities';

export const userFieldTypes = [
  'text',
  'number',
  'date',
  'cost',
  'indicator',
] as const satisfies UdfDefinition['type'][];

/** The user fields of a project by name: those that are defined and, as texts, those that only activities have. */
export function allUserFields({ activities, udfDefs = [] }: Schedule): UdfDefinition[] {
  const defined = new Set(udfDefs.map(({ name }) => name));
  const found = userFieldsInUse(activities).filter((name) => !defined.has(name));
  return [...udfDefs, ...found.map((name): UdfDefinition => ({ name, type: 'text' }))].sort((a, b) =>
    compareText(a.name, b.name),
  );
}

/** How many activities have a text in each user field, by its name. */
export const activitiesWithUserField = remembered((activities: readonly Activity[]) =>
  countedBy(filledFields(activities), (name) => name),
);

function* filledFields(activities: readonly Activity[]): Generator<string> {
  for (const { userFields } of activities) {
    for (const name in userFields) if (textOf(userFields, name) !== '') yield name;
  }
}

/** Whether a field is worked out, so that nothing is typed into it. */
export function isCalculated({ formula, indicatorRule }: UdfDefinition): boolean {
  return !!formula || !!indicatorRule?.field;
}

export function hasFormula(type: UdfDefinition['type']): boolean {
  return type === 'number' || type === 'cost';
}

/** The project with another user field. */
export function addUserField(schedule: Schedule, field: UdfDefinition): Schedule {
  return { ...schedule, udfDefs: [...allUserFields(schedule), field] };
}

/** The project with what a change makes of one of its user fields. Those that only activities had are defined with it. */
export function changeUserField(
  schedule: Schedule,
  name: string,
  change: (field: UdfDefinition) => UdfDefinition,
): Schedule {
  const fields = allUserFields(schedule);
  const place = fields.findIndex((field) => field.name === name);
  const changed = place < 0 ? undefined : change(fields[place]);
  return changed && !sameJson(changed, fields[place])
    ? { ...schedule, udfDefs: fields.with(place, changed) }
    : schedule;
}

/** The project without a user field, also on the activities. */
export function deleteUserField(schedule: Schedule, name: string): Schedule {
  const left = withUserFieldNames(schedule, new Map([[name, null]]));
  return { ...left, udfDefs: allUserFields(schedule).filter((field) => field.name !== name) };
}

/** The project with what activities have in some user fields under other names, or with null without it. */
export function withUserFieldNames(schedule: Schedule, names: ReadonlyMap<string, string | null>): Schedule {
  return mapActivities(schedule, (activity) => {
    const userFields = activity.userFields && withNamesChanged(activity.userFields, names);
    return userFields === activity.userFields ? activity : { ...activity, userFields: userFields! };
  });
}

/** The field with another type. It keeps its formula or its condition only if that type has one. */
export function withFieldType({ formula, indicatorRule, ...field }: UdfDefinition, type: UdfDefinition['type']) {
  return {
    ...field,
    type,
    ...(formula && hasFormula(type) && { formula }),
    ...(indicatorRule && type === 'indicator' && { indicatorRule }),
  } satisfies UdfDefinition;
}

/** The field with a typed formula; without one its values are entered by hand. */
export function withFormula({ formula: _old, ...field }: UdfDefinition, typed: string): UdfDefinition {
  const formula = typed.trim();
  return formula === '' ? field : { ...field, formula };
}

/** The rule with the label of the column that it tests; an empty one leaves the colours to be set by hand. */
export function ruleOnField({ rules, otherwise = 'Green' }: IndicatorRule, field: string): IndicatorRule {
  const usual: IndicatorRule['rules'] = [
    { op: '<', value: 0, color: 'Red' },
    { op: '<', value: 10, color: 'Yellow' },
  ];
  return { field, rules: rules.length > 0 ? rules : usual, otherwise };
}

/** The field with another condition; one that says nothing is left out. */
export function withIndicatorRule(
  { indicatorRule: _old, ...field }: UdfDefinition,
  rule: IndicatorRule,
): UdfDefinition {
  return rule.field === '' && rule.rules.length === 0 ? field : { ...field, indicatorRule: rule };
}
