/*
 * Checks how a typed list of resource names, or a list already read, becomes the assignments of a
 * task, and what that does to its work, units, duration and cost. Most cases build a small
 * project, apply a text and compare a one-line summary of the outcome. The later tests cover what
 * a summary would hide: new resources, errors, assignments that must stay untouched, and prices.
 */
import { expect, it } from 'vitest';
import { withPacedDurations } from '../../edits/paced-durations';
import type { Activity } from '../../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Assignment } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import { applyResourceNames, setTaskAssignments } from './task-assignments';

/**
 * These names are chosen to collide: two Masons with different codes, two Sands with different
 * units, a name with a comma, and a Mas whose name is also the code of the first Mason.
 */
const resources = [
  exampleResource('mason', { name: 'Mason', code: 'MAS', pricePerUnit: 10 }),
  exampleResource('crane', { name: 'Crane', type: 'equipment' }),
  exampleResource('sand', { name: 'Sand', type: 'material', unit: 'm3' }),
  exampleResource('bags', { name: 'Sand', type: 'material', unit: 'bags' }),
  exampleResource('senior', { name: 'Engineer, Senior' }),
  exampleResource('mason2', { name: 'Mason', code: 'MAS2' }),
  exampleResource('mas', { name: 'Mas' }),
];

/**
 * Monday to Friday makes 40 hours; the fields of a case come last and can replace these.
 */
function project(task: Partial<Activity>, assignments: Assignment[] = []): Schedule {
  const start = at('2026-03-09 08:00');
  return exampleProject({ A: { start, finish: at('2026-03-13 17:00'), ...task } }, [], { resources, assignments });
}

/**
 * Nothing is done yet, as all of the budget remains, and the units are stated unless a case leaves
 * them out.
 */
const work = (resourceId: string, hours: number, rest: Partial<Assignment> = {}) =>
  exampleAssignment('A', resourceId, { budgetQty: hours, remainingQty: hours, units: 1, ...rest });

const mason = work('mason', 40);
const sand = exampleAssignment('A', 'sand', { budgetQty: 5, remainingQty: 5 });

/** The hours of the task, then each assignment: "40: mason 40 at 1, sand 80". */
function told({ activities, assignments }: Schedule): string {
  // Missing units are left out of the text, so a case also tells whether units were stored.
  const each = assignments.map(
    ({ resourceId, budgetQty, units }) => `${resourceId} ${budgetQty}${units === undefined ? '' : ` at ${units}`}`,
  );
  return `${activities[0].originalDurationHours}: ${each.join(', ')}`;
}

/**
 * The three differ in what gives way. When a mason with 40 hours of work goes to 50%, fixed units
 * keep the work and stretch the task to 80 hours, while a fixed duration keeps the 40 hours and
 * halves the work to 20.
 */
const fixedUnits: Partial<Activity> = { durationType: 'fixed-units-time' };
const fixedDuration: Partial<Activity> = { durationType: 'fixed-duration-units' };
/**
 * Here the work left is shared among whoever is assigned, by their units.
 */
const effortDriven: Partial<Activity> = { ...fixedUnits, effortDriven: true };

// Effort of 40 shared by two single units gives 20 each, in 20 hours; in a fixed duration of 40
// hours the same 20 become 0.5 units. The crew with 120 hours over 40 counts as 3, so with the
// crane 4 units share 120: 90 and 30, in 30 hours. For the smaller crew, 240 at 2 units takes 120
// hours, longer than the crane's 80 at 2, and the longest sets the duration.
it.each<[string, Partial<Activity>, Assignment[], string, string]>([
  ['a new resource', {}, [], 'mason', '40: mason 40 at 1'],
  ['one at half its time, by its code', {}, [], 'Mas2[50%]', '40: mason2 20 at 0.5'],
  ['one unit of a material', {}, [], 'Sand', '40: sand 1'],
  ['a quantity of a material', {}, [], 'Sand[80],Mason', '40: sand 80, mason 40 at 1'],
  ['no other quantity by the name alone', {}, [sand], 'Mason,Sand', '40: mason 40 at 1, sand 5'],
  ['the one of two materials that is counted so', {}, [sand], 'Sand[30 bags]', '40: bags 30'],
  ['one whose name holds a comma', {}, [mason], 'Mason,Engineer, Senior', '40: mason 40 at 1, senior 40 at 1'],
  ['other units, which keep the work', fixedUnits, [mason], 'Mason[50%]', '80: mason 40 at 0.5'],
  ['other units of a fixed duration', fixedDuration, [mason], 'Mason[50%]', '40: mason 20 at 0.5'],
  ['one more for the same effort', effortDriven, [mason], 'Mason,Crane', '20: mason 20 at 1, crane 20 at 1'],
  [
    'one less for the same effort',
    { ...effortDriven, hours: 20 } as Partial<Activity>,
    [work('mason', 20), work('crane', 20)],
    'Mason',
    '40: mason 40 at 1',
  ],
  [
    'one more for the same effort in a fixed duration',
    { ...fixedDuration, effortDriven: true },
    [mason],
    'Mason,Crane',
    '40: mason 20 at 0.5, crane 20 at 0.5',
  ],
  // A crew of three without units, as files from P6 have it.
  [
    'one more for the effort of a whole crew',
    effortDriven,
    [exampleAssignment('A', 'mason', { budgetQty: 120 })],
    'Mason[300%],Crane',
    '30: mason 90 at 3, crane 30 at 1',
  ],
  [
    'a smaller crew beside another one, which stays as it is',
    fixedUnits,
    [exampleAssignment('A', 'mason', { budgetQty: 240 }), exampleAssignment('A', 'crane', { budgetQty: 80 })],
    'Mason[200%],Crane[200%]',
    '120: mason 240 at 2, crane 80 at 2',
  ],
  // A third of the time is stored as 0.333 and shown as 33 %.
  [
    'one more beside units that are shown rounded',
    { ...fixedUnits, hours: 120 } as Partial<Activity>,
    [work('mason', 40, { units: 0.333 })],
    'Mason[33%],Crane',
    '120: mason 40 at 0.333, crane 120 at 1',
  ],
  [
    'one more when overtime made it shorter',
    fixedUnits,
    [work('mason', 60)],
    'Mason,Crane',
    '40: mason 60 at 1, crane 40 at 1',
  ],
  ['a resource that is listed twice', {}, [mason], 'Mason, mason[50%]', '80: mason 40 at 0.5'],
  ['the second of two with one name', {}, [work('mason2', 40)], 'Mason,Crane', '40: mason2 40 at 1, crane 40 at 1'],
  ['one named as the code of another', {}, [mason, work('mas', 40)], 'Mason,Mas', '40: mason 40 at 1, mas 40 at 1'],
  ['nothing', {}, [mason], '', '40: '],
])('gives a task %s', (_, task, assignments, text, expected) => {
  // Units that read the same once rounded count as unchanged: 33% keeps the stored 0.333 and the
  // 120 hours. Of a resource listed twice the last entry counts, so 40 of work at 50% takes 80
  // hours. The 60 hours done in 40 with overtime do not lengthen the task when a crane joins.
  expect(told(applyResourceNames(project(task, assignments), 'id-A', text))).toBe(expected);
});

// Commas and semicolons both separate names, and case does not matter. Of three names one is known
// and two are the same, which leaves one new resource and two assignments. Its code is the first
// 20 characters of the name.
it('makes a worker of a name that is not known yet', () => {
  const named = applyResourceNames(
    project({}),
    'id-A',
    'Scaffolder of the north face, mason; scaffolder of the North face',
  );
  expect(named.resources).toHaveLength(resources.length + 1);
  expect(named.resources.at(-1)).toMatchObject({ name: 'Scaffolder of the north face', code: 'Scaffolder of the no' });
  // Levelling passes over whoever has no limit.
  expect(named.resources.at(-1)).toHaveProperty('maxUnitsPerHour', 1);
  expect(named.assignments).toHaveLength(2);
});

// A bracket that cannot be read has to stop the whole edit, as it would otherwise end up in the
// name of a new resource. The cases are a wrong unit for a material, a quantity for a machine, and
// a quantity for an unknown name.
it.each([
  ['Mason,Sand[80 t]', '"80 t" is not a quantity of Sand: its Material Label is "m3".'],
  ['Sand,Crane[80 m3]', '"80 m3" is not a valid Units value: Crane is no material in the Resource Sheet.'],
  ['Gravel[80 m3]', '"80 m3" is not a valid Units value: Gravel is no material in the Resource Sheet.'],
])('makes nobody new of a number that cannot be read in "%s"', (text, sentence) => {
  expect(() => applyResourceNames(project({}), 'id-A', text)).toThrow(sentence);
});

it('leaves alone what is listed as it was, and what the list does not show', () => {
  const role = exampleAssignment('A', '', { id: 'role', roleId: 'welder', budgetCost: 900 });
  // One mason has two assignments, told apart by their units: the plain name stands for the first,
  // at 1, and the 20% for the second, at 0.2. The role between them does not appear in the list of
  // names.
  const twice = [work('mason', 40, { id: 'first' }), role, work('mason', 8, { id: 'second', units: 0.2 })];
  const before = project({}, twice);
  // The same list must give back the same schedule, not a copy.
  expect(applyResourceNames(before, 'id-A', 'Mason,Mason[20%]')).toBe(before);
  const more = applyResourceNames(before, 'id-A', 'Mason,Mason[20%],Crane');
  expect(more.assignments.slice(0, 3)).toEqual(twice);
  // Clearing the list removes both of the mason's assignments, but not the role, which the list
  // never showed.
  expect(applyResourceNames(before, 'id-A', '').assignments).toEqual([role]);
});

it('lets a crew that sets the dates of its task change without another duration, where that is fixed', () => {
  // The assignment carries a pace of 1 an hour from before. At that pace the new 120 hours of work
  // would take 120 hours, so the result shows whether it still stretches the task.
  const pace = { remainingPerHour: 1, pacedDurationHours: 40 };
  const paced = exampleAssignment('A', 'mason', { budgetQty: 40, remainingQty: 40, ...pace });
  const before = project({ ...fixedDuration, type: 'resource-dependent' }, [paced]);
  before.resources = [exampleResource('mason', { name: 'Mason', calendarId: before.calendars[0].id })];
  // The durations by pace are worked out after the edit. Three units over the fixed 40 hours give
  // 120 of work, and the duration stays.
  const after = withPacedDurations(before, applyResourceNames(before, 'id-A', 'Mason[300%]'));
  expect(told(after)).toBe('40: mason 120 at 3');
});

it('prices work at the start of the task, and keeps what has no price', () => {
  // This rate already applies when the task starts on 9 March, so the mason's 40 hours cost 800
  // rather than the 400 of the basic price.
  const rates = [{ from: at('2026-03-01'), pricePerUnit: 20 }];
  const dear = exampleResource('mason', { name: 'Mason', pricePerUnit: 10, rates });
  // The cost is a lump sum, not work times a price. Half the units halve the work to 20, but the
  // 50,000 must stay.
  const lumpSum = work('crane', 40, { budgetCost: 50_000, remainingCost: 50_000 });
  const own = work('sand', 5, { rateSource: 'override', priceOverride: 7, budgetCost: 35 });
  const before = { ...project(fixedDuration, [lumpSum, own]), resources: [dear, ...resources.slice(1)] };
  // The sand is listed with the quantity it has, so its assignment with its own price stays as it
  // is. The mason is new and comes after the two that were there.
  const listed = [
    { resourceId: 'crane', units: 0.5 },
    { resourceId: 'sand', units: 5 },
    { resourceId: 'mason', units: 1 },
  ];
  expect(setTaskAssignments(before, 'id-A', listed).assignments).toMatchObject([
    { budgetQty: 20, budgetCost: 50_000, remainingCost: 50_000 },
    own,
    { budgetQty: 40, budgetCost: 800, remainingCost: 800 },
  ]);
});
