/*
 * Checks the columns of the resource sheet in both directions: how typed text becomes a change of
 * a resource, and how a resource is shown as text. Columns are found by their label, so a renamed
 * label breaks these tests. One resource of work and one of material stand for the two kinds that
 * the columns treat differently.
 */
import { expect, it } from 'vitest';
import { exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Resource } from '../../schedule/resources';
import { resourceSheetColumns } from './resource-columns';

const resources = {
  mason: exampleResource('mason', { name: 'Mason', type: 'equipment', maxUnitsPerHour: 2, pricePerUnit: 20 }),
  sand: exampleResource('sand', { name: 'Sand', type: 'material', unit: 'm3' }),
};
type Who = keyof typeof resources;

/**
 * Runs the edit of one column and keeps only the fields that now differ from the resource. Null
 * means that the text was refused; an accepted text that changes nothing gives an empty object.
 */
function typed(who: Who, label: string, text: string, currency = '$'): Partial<Resource> | null {
  const resource = resources[who];
  const schedule = exampleProject({}, [], { projectSettings: { currency } });
  const changed = resourceSheetColumns.find((column) => column.label === label)!.edit!(resource, text, schedule);
  return (
    changed && Object.fromEntries(Object.entries(changed).filter(([field, value]) => value !== resource[field as 'id']))
  );
}

// Changing the type brings a fitting unit along, since hours make no sense for material. A
// material has neither maximum units nor an overtime rate, and work has no material label, so
// those entries are refused.
it.each<[Who, string, string, Partial<Resource> | null]>([
  ['mason', 'Resource Name', ' Senior mason ', { name: 'Senior mason' }],
  ['mason', 'Resource Name', ' ', null],
  ['mason', 'Initials', '', null],
  ['mason', 'Type', 'Material', { type: 'material', unit: 'unit' }],
  ['sand', 'Type', 'Work', { type: 'labor', unit: 'h' }],
  ['sand', 'Material Label', ' ', { unit: 'unit' }],
  ['mason', 'Material Label', 't', null],
  ['mason', 'Max.', '33.3%', { maxUnitsPerHour: 0.333 }],
  ['sand', 'Max.', '150', null],
  ['sand', 'Ovt. Rate', '5', null],
  ['mason', 'Cost/Use', '$1,234.50', { costPerUse: 1234.5 }],
  ['mason', 'Accrue At', 'End', { accrueAt: 'end' }],
])('%s takes for its %s "%s"', (who, label, text, expected) => {
  expect(typed(who, label, text)).toEqual(expected);
});

// A currency may end in a dot of its own: "Rs.60" is 60 and not 0.60, while "$.5" is a half. Text
// without digits is a rate of 0, but a malformed number or a rate per day is refused.
it.each([
  ['Rs.', 'Rs.60', 60],
  ['Rs.', 'Rs.1,260.50/hr', 1260.5],
  ['د.إ', 'د.إ.60', 60],
  ['Dhs', '60 Dhs', 60],
  ['', '60 / h', 60],
  ['$', '$.5', 0.5],
  ['$', 'none', 0],
  ['$', '1.2.3', undefined],
  ['$', '60/day', undefined],
])('with the currency "%s", "%s" is a rate of %s', (currency, text, pricePerUnit) => {
  // The mason has a rate of 20, which no case repeats, so undefined can only mean a refusal here.
  expect(typed('mason', 'Std. Rate', text, currency)?.pricePerUnit).toBe(pricePerUnit);
});

it('tells of a resource what concerns its kind', () => {
  const schedule = exampleProject({}, [], { projectSettings: { currency: '$' } });
  // All columns are joined in their order, so adding or moving one changes both texts below.
  const told = (resource: Resource) => resourceSheetColumns.map(({ text }) => text(resource, schedule)).join('|');
  // Equipment is shown as work, and 2 units an hour as 200%.
  expect(told({ ...resources.mason, code: 'M1', overtimeRate: 1234.5 })).toBe(
    'Mason|Work||M1||200%|$20.00/hr|$1,234.50/hr|$0.00|Prorated|Standard|M1',
  );
  // A price of material has no "/hr", and its units and overtime stay blank. The code is the same
  // as the name here: the initials show it, the last column does not.
  expect(told({ ...resources.sand, code: 'Sand', accrueAt: 'start', calendarId: 'std' })).toBe(
    'Sand|Material|m3|Sand|||$0.00||$0.00|Start|Standard 5-day|',
  );
});
