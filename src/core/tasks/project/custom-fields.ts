import { countedBy } from '../../../basics/grouping';
import { makeId } from '../../../basics/ids';
import { sameJson, withFields } from '../../../basics/unchanged';
import { allUserFields, withUserFieldNames } from '../../edits/user-fields';
import { withFieldLabels } from '../../fields/formula';
import { formulaFault } from '../../fields/formula-fields';
import { byId } from '../../schedule/lookups';
import type { Schedule, UdfDefinition } from '../../schedule/schedule';

export const customFieldTypeNames: Readonly<Record<UdfDefinition['type'], string>> = {
  text: 'Text',
  number: 'Number',
  cost: 'Cost',
  date: 'Date',
  indicator: 'Flag / Indicator',
};

/** A custom field in a form, where its name is no identity: it may change, and another field may take it. */
export interface EditedField {
  id: string;
  /** As it came into the form; null for a new one. */
  was: UdfDefinition | null;
  now: UdfDefinition;
}

export function editedFieldsOf(schedule: Schedule): EditedField[] {
  return allUserFields(schedule).map((field) => ({ id: makeId('field'), was: field, now: field }));
}

export function newEditedField(name: string, type: UdfDefinition['type']): EditedField {
  return { id: makeId('field'), was: null, now: { name, type } };
}

/**
 * The project with what was changed in a form of its custom fields since that opened. What tasks have in a field stays with
 * the field, whatever its name becomes, and goes with it. Throws a sentence when two fields cannot be told apart, or for a
 * new formula that cannot be worked out.
 */
export function applyEditedFields(
  schedule: Schedule,
  opened: readonly EditedField[],
  edited: readonly EditedField[],
): Schedule {
  const changes = new Map<string, UdfDefinition | null>();
  for (const { id, was } of opened) {
    const now = byId(edited).get(id)?.now;
    if (now !== was) changes.set(was!.name, now ? withTrimmedName(now) : null);
  }
  const names = new Map<string, string | null>();
  const before = allUserFields(schedule);
  const kept = before.flatMap((field) => {
    const change = changes.get(field.name);
    if (change === undefined) return field;
    if (change?.name !== field.name) names.set(field.name, change?.name ?? null);
    return change ?? [];
  });
  const added = edited.filter(({ was }) => was === null).map(({ now }) => withTrimmedName(now));
  const typed = new Set(edited.flatMap(({ was, now }) => (now.formula === was?.formula ? [] : now.name.trim())));
  const udfDefs = [...kept, ...added].map((field) =>
    typed.has(field.name) ? field : withNamesInFormula(field, names),
  );
  checkNames(udfDefs);
  if (names.size === 0 && sameJson(udfDefs, before)) return schedule;
  const changed = { ...withUserFieldNames(schedule, names), udfDefs };
  for (const field of udfDefs) if (typed.has(field.name)) checkFormula(field, changed);
  return changed;
}

function withTrimmedName(field: UdfDefinition): UdfDefinition {
  return { ...field, name: field.name.trim() };
}

/** A field that is worked out from others, which may have other names now. */
function withNamesInFormula(field: UdfDefinition, names: ReadonlyMap<string, string | null>): UdfDefinition {
  const { formula, indicatorRule } = field;
  const nameNow = new Map([...names].map(([old, now]) => [old.toLowerCase(), now]));
  const labelNow = (label: string) => nameNow.get(label.toLowerCase()) ?? label;
  return withFields(field, {
    ...(formula && { formula: withFieldLabels(formula, labelNow) }),
    ...(indicatorRule && { indicatorRule: withFields(indicatorRule, { field: labelNow(indicatorRule.field) }) }),
  });
}

function checkFormula(field: UdfDefinition, schedule: Schedule): void {
  const fault = field.formula ? formulaFault(field, schedule) : null;
  if (fault) throw new Error(`The formula of '${field.name}' cannot be worked out: ${fault}.`);
}

function checkNames(fields: readonly UdfDefinition[]): void {
  for (const [name, count] of countedBy(fields, (field) => field.name)) {
    if (name === '') throw new Error('A field needs a name.');
    if (count > 1) throw new Error(`Two fields are named '${name}'.`);
  }
}
