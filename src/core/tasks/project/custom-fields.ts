import { countedBy } from '../../../basics/grouping';
import { makeId } from '../../../basics/ids';
import { sameJson } from '../../../basics/unchanged';
import { allUserFields, withUserFieldNames } from '../../edits/user-fields';
import { formulaFault } from '../../fields/formula-fields';
import { withNewNames } from '../../schedule/field-names';
import { withNewLabels } from '../../schedule/formula-labels';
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

/** What a form makes of its fields, as a formula that is typed there has to find them. */
export function fieldsInForm(fields: readonly EditedField[]): UdfDefinition[] {
  return fields.flatMap(({ was, now }) =>
    was ? withNewNames([{ ...now, name: was.name }], new Map([[was.name, now.name]])) : now,
  );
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
    return change ? { ...change, name: field.name } : [];
  });
  const added = edited.filter(({ was }) => was === null).map(({ now }) => withTrimmedName(now));
  const typed = new Set(edited.flatMap(({ was, now }) => (now.formula === was?.formula ? [] : now.name.trim())));
  const udfDefs = [...withNewNames(kept, names), ...added].map((field) =>
    typed.has(field.name) ? field : withNewLabels(field, names),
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
