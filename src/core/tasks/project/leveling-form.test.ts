/*
 * Checks that the form shows the stored order of levelling, or "stored" for one it cannot express,
 * and that applying it without a change gives back the same project.
 */
import { expect, it } from 'vitest';
import { exampleProject } from '../../schedule/example-project.fixture';
import type { LevelingOptions } from '../../schedule/options';
import { chosenLevelingOptions, levelingFormOf, withLevelingForm } from './leveling-form';

const fields = (...names: string[]) => names.map((field) => ({ field }));
const standard = fields('total-float', 'early-start', 'msp-priority');

// The last column is what is levelled by when nothing is chosen: the order that is shown, or no
// override at all where it is "stored". Descending activity IDs do not pass for the form's "id"
// order.
it.each<[string, Partial<LevelingOptions> | undefined, string, Partial<LevelingOptions>]>([
  ['no order yet', undefined, 'standard', { priorities: standard }],
  ['one of the form', { priorities: fields('activity-id') }, 'id', { priorities: fields('activity-id') }],
  ['one of another layout', { priority: 'late-start' }, 'stored', {}],
  ['the reverse of one', { priorities: [{ field: 'activity-id', desc: true }] }, 'stored', {}],
])(
  'a project with %s is levelled by what the form shows, and untouched keeps what it has',
  (_, stored, order, used) => {
    const project = exampleProject({}, [], stored && { levelingOptions: stored });
    expect(levelingFormOf(project).order).toBe(order);
    expect(chosenLevelingOptions(project, {})).toEqual(used);
    expect(withLevelingForm(project, {})).toBe(project);
  },
);

// The resources and the older single priority survive beside the new list of priorities. The one
// answer about slack sets two options, `levelWithinFloat` and `preserveFinish`.
it('changes only the options that the form is about', () => {
  const project = exampleProject({}, [], { levelingOptions: { resourceIds: ['crew'], priority: 'late-start' } });
  const changed = withLevelingForm(project, { order: 'standard', isWithinSlack: true });
  expect(changed.levelingOptions).toEqual({
    resourceIds: ['crew'],
    priority: 'late-start',
    priorities: standard,
    levelWithinFloat: true,
    preserveFinish: true,
  });
});
