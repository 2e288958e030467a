/*
 * Checks the round trip of a resource through its form: open, edit some fields, apply. The helper
 * saved does all three on a project with a single resource, and the tests compare what comes out
 * with what went in. They cover untouched fields, grouped digits, the assumed limit, a change of
 * kind and unreadable numbers.
 */
import { expect, it } from 'vitest';
import { exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Resource } from '../../schedule/resources';
import { applyResourceForm, formOfKind, type ResourceForm, resourceFormOf } from './resource-form';

/**
 * Equipment with a limit of 0.333 exposes needless writes: the form shows 33 and the kind Work,
 * which written back would give 0.33 and labor.
 */
const mason = exampleResource('mason', { name: 'Mason', type: 'equipment', maxUnitsPerHour: 0.333, group: 'Site' });

function saved(resource: Resource, edit: (form: ResourceForm) => Partial<ResourceForm>): Resource {
  const schedule = exampleProject({}, [], { resources: [resource] });
  const form = resourceFormOf(resource);
  return applyResourceForm(schedule, resource.id, form, { ...form, ...edit(form) }).resources[0];
}

it('changes only what was changed in the form', () => {
  // toBe asks for the very same object, not just an equal one.
  expect(saved(mason, () => ({}))).toBe(mason);
  const there = (form: ResourceForm) => ({ ...form, ...formOfKind(form, 'Material') });
  // Kind and unit must both return to their opening values, or the change of kind would count as
  // an edit.
  expect(saved(mason, (form) => formOfKind(there(form), 'Work'))).toBe(mason);
  // The typed 150 is a percentage and becomes 1.5; the emptied group is gone from the result.
  expect(saved(mason, () => ({ group: '', maxUnits: '150', standardRate: '1,200' }))).toEqual(
    exampleResource('mason', { name: 'Mason', type: 'equipment', maxUnitsPerHour: 1.5, pricePerUnit: 1200 }),
  );
});

it('groups the digits of its figures, which are read again as they were', () => {
  const crane = exampleResource('crane', { pricePerUnit: 1234567.8912, maxUnitsPerHour: 15 });
  expect(resourceFormOf(crane)).toMatchObject({ standardRate: '1,234,567.8912', maxUnits: '1,500', costPerUse: '0' });
  // The leading blank makes both fields differ from the opened form, so they are really parsed and
  // written.
  expect(saved(crane, (form) => ({ standardRate: ` ${form.standardRate}`, maxUnits: ` ${form.maxUnits}` }))).toEqual(
    crane,
  );
});

it('gives a resource the limit that its form only assumes, once that is typed', () => {
  const crew = exampleResource('crew');
  expect(saved(crew, () => ({ group: 'Site' }))).not.toHaveProperty('maxUnitsPerHour');
  // The form already showed 100, so only the flag differs, and that alone has to store a limit of
  // 1.
  expect(saved(crew, () => ({ hasLimit: true }))).toEqual({ ...crew, maxUnitsPerHour: 1 });
  // 33.3 percent is 0.333 again, and typing it also takes away notLeveled.
  expect(saved({ ...mason, notLeveled: true }, () => ({ hasLimit: true, maxUnits: '33.3' }))).toEqual(mason);
});

it('forgets the label of a material that becomes work and a material again', () => {
  const sand = exampleResource('sand', { type: 'material', unit: 'm3' });
  const back = saved(sand, (form) => formOfKind({ ...form, ...formOfKind(form, 'Work') }, 'Material'));
  expect(back).toEqual({ ...sand, unit: 'unit' });
});

it('refuses a number that cannot be read', () => {
  expect(() => saved(mason, () => ({ overtimeRate: '1.2.3' }))).toThrow('"1.2.3" is not a number.');
});
