/*
 * Plays a form of custom fields: it takes the fields at the opening, edits that list and applies
 * both lists to a project. The comparison of the two tells what was changed, so fields are
 * followed by their id and not by their name. The cases cover what tasks hold in the fields, the
 * definitions, refused names, and formulas and rules that refer to a field.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../../schedule/example-project.fixture';
import type { UdfDefinition } from '../../schedule/schedule';
import { applyEditedFields, type EditedField, editedFieldsOf, newEditedField } from './custom-fields';

const field = (name: string, more: Partial<UdfDefinition> = {}): UdfDefinition => ({ name, type: 'text', ...more });
const rule = { field: 'Total Float', rules: [] };
/**
 * "Loose" has a value in task A but no definition, and still counts as a field. "constructor" is a
 * name that every plain object inherits, so a lookup that takes inherited keys for entries would
 * go wrong on it.
 */
const project = exampleProject(
  { A: { userFields: { Area: 'North', Zone: 'East', constructor: 'Smith', Loose: 'kept' } }, B: {} },
  [],
  {
    udfDefs: [
      field('Area'),
      field('constructor'),
      field('Light', { type: 'indicator', indicatorRule: rule }),
      field('Zone'),
    ],
  },
);

/** Edits fields by their names at the opening: another name, or null to delete. Then adds new ones. */
function edit(changes: Record<string, string | null>, added: string[] = [], schedule = project) {
  // The form is always opened on the shared project, even when the changes go to another schedule;
  // that is how a project that changed meanwhile is imitated.
  const opened = editedFieldsOf(project);
  const edited = opened.flatMap((one): EditedField | [] => {
    // Without the check for an own key, `changes.constructor` would give the inherited function
    // instead of undefined.
    const name = Object.hasOwn(changes, one.now.name) ? changes[one.now.name] : one.now.name;
    if (name === null) return [];
    // An untouched field has to stay the same object, since a change is recognized by `now` no
    // longer being `was`.
    return name === one.now.name ? one : { ...one, now: { ...one.now, name } };
  });
  return applyEditedFields(schedule, opened, [...edited, ...added.map((name) => newEditedField(name, 'text'))]);
}

// Names are exchanged in one go: in the swap, North moves to Zone and East to Area, neither
// overwriting the other. A new field called Zone does not inherit East from the deleted one.
test.each<[string, Record<string, string | null>, string[], string]>([
  ['renamed', { Zone: ' Site ' }, [], 'Area=North Site=East constructor=Smith Loose=kept'],
  ['swapped', { Zone: 'Area', Area: 'Zone' }, [], 'Zone=North Area=East constructor=Smith Loose=kept'],
  ['deleted', { constructor: null }, [], 'Area=North Zone=East Loose=kept'],
  ['replaced by a new namesake', { Zone: null }, ['Zone'], 'Area=North constructor=Smith Loose=kept'],
  ['replaced by another one', { Zone: null, Area: 'Zone' }, [], 'Zone=North constructor=Smith Loose=kept'],
])('what tasks have goes with a field that is %s', (_, changes, added, expected) => {
  const { activities } = edit(changes, added);
  expect(
    Object.entries(activities[0].userFields!)
      .map((entry) => entry.join('='))
      .join(' '),
  ).toBe(expected);
  // Task B has no values, so it is passed on as the same object.
  expect(activities[1]).toBe(project.activities[1]);
});

test('a renamed field keeps its type and its rule, and remembers its name; new ones come last', () => {
  // The renamed field keeps the place of Light. Loose gains a definition here, because the list is
  // built from all fields in use.
  expect(edit({ Light: 'Lamp' }, ['Depth']).udfDefs).toEqual([
    field('Area'),
    field('constructor'),
    field('Lamp', { type: 'indicator', indicatorRule: rule, formerNames: ['Light'] }),
    field('Loose'),
    field('Zone'),
    field('Depth'),
  ]);
});

test('what was not changed in the form stays as it is, also when it has changed meanwhile', () => {
  expect(edit({})).toBe(project);
  // Crane was never in the form and Zone has another type by now; neither was edited, so both are
  // kept as the project has them.
  const meanwhile = { ...project, udfDefs: [field('Zone', { type: 'date' }), field('Crane')] };
  expect(edit({ Area: 'Site' }, [], meanwhile).udfDefs).toContainEqual(field('Zone', { type: 'date' }));
  expect(edit({ Area: 'Site' }, [], meanwhile).udfDefs).toContainEqual(field('Crane'));
});

// Names are compared after trimming, so "Site " clashes with "Site", and a blank one counts as
// empty.
test.each([
  [{ Zone: 'Area' }, [], "Two fields are named 'Area'."],
  // A field that only tasks have is one, too.
  [{ Zone: 'Loose' }, [], "Two fields are named 'Loose'."],
  [{ Zone: 'Site' }, ['Site '], "Two fields are named 'Site'."],
  [{ Zone: ' ' }, [], 'A field needs a name.'],
])('%s is refused', (changes, added, sentence) => {
  expect(() => edit(changes, added)).toThrow(sentence);
});

test('a new formula that cannot be worked out is refused, and one that was there before is not', () => {
  // The formula of Old refers to a field that does not exist. It passes because only formulas that
  // differ from those at the opening are checked.
  const schedule = exampleProject({ A: {} }, [], { udfDefs: [field('Old', { type: 'number', formula: '[Gone]' })] });
  const opened = editedFieldsOf(schedule);
  const withFormula = (formula: string) => {
    const added = newEditedField('Twice', 'number');
    return applyEditedFields(schedule, opened, [...opened, { ...added, now: { ...added.now, formula } }]);
  };
  expect(withFormula('[Original Duration] * 2').udfDefs).toHaveLength(2);
  expect(() => withFormula('[Duration] * 2')).toThrow(
    "The formula of 'Twice' cannot be worked out: Unknown field [Duration] at position 1.",
  );
});

test('what is worked out from a renamed field goes on doing so', () => {
  const udfDefs = [
    field('Quantity', { type: 'number' }),
    field('Twice', { type: 'number', formula: '[quantity] * 2' }),
    field('Light', { type: 'indicator', indicatorRule: { ...rule, field: 'Quantity' } }),
  ];
  const schedule = exampleProject({ A: {} }, [], { udfDefs });
  const opened = editedFieldsOf(schedule);
  // Only Quantity is renamed; Twice and Light are not touched in the form. The formula is
  // rewritten although it spells the name in lower case.
  const renamed = opened.map((one) => (one.now === udfDefs[0] ? { ...one, now: { ...one.now, name: 'm3' } } : one));
  expect(applyEditedFields(schedule, opened, renamed).udfDefs).toMatchObject([
    { name: 'Light', indicatorRule: { field: 'm3' } },
    { name: 'm3' },
    { name: 'Twice', formula: '[m3] * 2' },
  ]);
});
