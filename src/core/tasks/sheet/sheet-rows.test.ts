/*
 * Checks the rows of the task sheet from a small schedule through to the texts in its cells. Each
 * test makes a schedule, has rowsOf build the context and the rows from it, and compares names,
 * column texts, keys or the row objects themselves. The expected lists cover numbering, filters,
 * sorting, groups by resource, rolled-up figures and which rows survive an edit. Most of them
 * depend on the order of rows, so a change to the shared project moves several expectations at
 * once.
 */
import { expect, test } from 'vitest';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import { columnByKey } from './columns';
import type { MspRowOptions } from './records';
import { buildSheetContext } from './sheet-context';
import { sheetOptions } from './sheet-options.fixture';
import { buildSheetRows } from './sheet-rows';

const node = (id: string, parentId: string | null = null): WbsNode => ({ id, parentId, code: id, name: '', seq: 0 });
/**
 * The two weeks give several tasks the same start, which the sorting cases need to show what
 * happens among equals.
 */
const week = { start: at('2026-03-02 08:00'), finish: at('2026-03-06 17:00') };
const laterWeek = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };

/**
 * The task lost names a summary task that is not in the tree, and none of the lists expected below
 * has a row for it. Empty has no tasks, so it shows up only where summary tasks are kept without
 * regard to what they hold.
 */
const project = exampleProject(
  {
    a: { ...week, name: 'Survey' },
    b: { ...laterWeek, name: 'Permits' },
    c: { ...week, name: 'Dig', wbsId: 'Ground' },
    d: { ...laterWeek, name: 'Pour', wbsId: 'Ground', critical: true },
    e: { ...laterWeek, name: 'Tile', wbsId: 'Roof' },
    lost: { ...week, wbsId: 'gone' },
  },
  [],
  { wbs: [node('Ground'), node('Roof'), node('Empty', 'Roof')] },
);

/**
 * Rows and texts have to come from the same context, as the columns look up numbers and links in
 * it. In names, each row is its depth, its name and a plus sign if it is collapsed, so '1 Ground
 * +' is a closed summary task one step in. Options not given are those of sheetOptions.
 */
function rowsOf(schedule: Schedule, options: Partial<MspRowOptions> = {}) {
  const context = buildSheetContext(schedule);
  const rows = buildSheetRows(context, { ...sheetOptions, ...options });
  const text = (key: string) => rows.map((row) => columnByKey(key)!.text(row, context));
  const names = rows.map(({ depth, name, a, collapsed }) => `${depth} ${a?.name ?? name}${collapsed ? ' +' : ''}`);
  return { rows, text, names };
}

// Closing Ground hides Dig and Pour, yet they keep the numbers 4 and 5, which is why the IDs jump
// from 3 to 6. The row of the project takes 0 and pushes the others one step in without
// renumbering them.
test('tasks and summary tasks are numbered through the outline, whatever is shown', () => {
  const { text, names } = rowsOf(project);
  expect(names).toEqual(['0 Survey', '0 Permits', '0 Ground', '1 Dig', '1 Pour', '0 Roof', '1 Tile', '1 Empty']);
  expect(text('outline')).toEqual(['1', '2', '3', '3.1', '3.2', '4', '4.1', '4.2']);
  const inProject = rowsOf(project, { projectSummary: true, collapsed: new Set(['Ground']) });
  expect(inProject.names).toEqual(['0 Example', '1 Survey', '1 Permits', '1 Ground +', '1 Roof', '2 Tile', '2 Empty']);
  expect(inProject.text('id')).toEqual(['0', '1', '2', '3', '6', '7', '8']);
});

// Each case differs from the starting options only by what it names. By start descending, the
// later week comes first with Permits, Pour and Tile, and within each week the order of IDs stays,
// which simply reversing an ascending list would break. With the summary filter, Empty is shown
// although Roof is collapsed, and Roof has no plus sign. The custom filter finds 'TI' in Tile
// whatever the case of the letters.
test.each<[string, Partial<MspRowOptions>, string[]]>([
  ['a filter hides summary tasks without a task that passes', { filter: 'critical' }, ['0 Ground', '1 Pour']],
  [
    'summary tasks alone are all shown',
    { filter: 'summary', collapsed: new Set(['Roof']) },
    ['0 Ground', '0 Roof', '1 Empty'],
  ],
  [
    'without summary tasks, equals stay in the order of their IDs also when descending',
    { summaryTasks: false, sort: { by: 'start', desc: true } },
    ['0 Permits', '0 Pour', '0 Tile', '0 Survey', '0 Dig'],
  ],
  [
    'under summary tasks, only their own tasks are sorted',
    { sort: { by: 'name', desc: false } },
    ['0 Permits', '0 Survey', '0 Ground', '1 Dig', '1 Pour', '0 Roof', '1 Tile', '1 Empty'],
  ],
  [
    'a custom filter takes the place of the built-in one',
    {
      filter: 'completed',
      custom: { name: 'x', rows: [{ join: 'and', field: 'name', test: 'contains', value: 'TI' }] },
    },
    ['0 Roof', '1 Tile'],
  ],
])('%s', (_, options, expected) => {
  expect(rowsOf(project, options).names).toEqual(expected);
});

// Dig has two resources and so two rows, whose keys must differ although the task is the same.
// Crew 2 stands before Crew 10 because groups are sorted with numbers read as numbers; letter by
// letter it would be the other way round.
test('a task stands in the group of each of its resources', () => {
  const crew = (id: string, name: string) =>
    ({ id, code: id, name, type: 'labor', unit: 'h', pricePerUnit: 1 }) as const;
  const assigned = {
    ...project,
    resources: [crew('r2', 'Crew 2'), crew('r10', 'Crew 10')],
    assignments: [exampleAssignment('c', 'r10'), exampleAssignment('c', 'r2'), exampleAssignment('d', 'r10')],
  };
  const { rows, names } = rowsOf(assigned, { group: 'resource' });
  expect(names).toEqual([
    '0 Crew 2',
    '1 Dig',
    '0 Crew 10',
    '1 Dig',
    '1 Pour',
    '0 No Resource Assigned',
    '1 Survey',
    '1 Permits',
    '1 Tile',
  ]);
  expect(new Set(rows.map(({ key }) => key)).size).toBe(rows.length);
});

// Gang adds up Dig, 40 + 60 = 100, and its part of Pour, 600, to 700; the 900 for concrete counts
// only under Concrete and brings no hours. Pour has no variances or eac because each of its rows
// holds just a part of the task, and neither has Cure, whose expense of 7000 lies outside the
// crane's 50. Tidy is listed again without a resource, at zero, so that its 200 is not counted
// twice.
test('in the group of a resource, a task has only what that costs and works there; what a baseline says of all of it stays out', () => {
  const resources = [
    exampleResource('Gang'),
    exampleResource('Crane'),
    exampleResource('Concrete', { type: 'material' }),
  ];
  const schedule = exampleProject({ Dig: {}, Pour: {}, Cure: {}, Tidy: {} }, [], {
    resources,
    assignments: [
      exampleAssignment('Dig', 'Gang', {
        budgetCost: 100,
        actualQty: 2,
        actualCost: 40,
        remainingQty: 3,
        remainingCost: 60,
      }),
      exampleAssignment('Pour', 'Gang', { remainingQty: 30, remainingCost: 600 }),
      exampleAssignment('Pour', 'Concrete', { remainingQty: 9, remainingCost: 900 }),
      exampleAssignment('Cure', 'Crane', { remainingQty: 1, remainingCost: 50 }),
      // Nobody is left to finish it.
      exampleAssignment('Tidy', 'Crane', { takenOff: true, actualQty: 4, actualCost: 200 }),
    ],
    registers: { expenses: [{ id: 'x', activityId: 'id-Cure', values: { 'Remaining Cost': '7000' } }] },
  });
  const { rows, text } = rowsOf(schedule, { group: 'resource', sort: { by: 'cost', desc: true } });
  const columns = ['cost', 'actualCost', 'work', 'costVar', 'workVar', 'eac'].map(text);
  // The texts come column by column, so those at the same place are put together to read as one
  // line for each row.
  expect(
    rows.map(({ a, name }, place) => [a?.code ?? name, ...columns.map((texts) => texts[place])].join('|')),
  ).toEqual([
    'Concrete|900.00|0.00|0 hrs|||',
    'Pour|900.00|0.00|0 hrs|||',
    'Crane|250.00|200.00|5 hrs|||',
    'Tidy|200.00|200.00|4 hrs|200.00|4 hrs|200.00',
    'Cure|50.00|0.00|1 hr|||',
    'Gang|700.00|40.00|35 hrs|||',
    'Pour|600.00|0.00|30 hrs|||',
    'Dig|100.00|40.00|5 hrs|0.00|5 hrs|100.00',
    'No Resource Assigned|0.00|0.00|0 hrs|||',
    'Tidy|0.00|0.00|0 hrs|||',
  ]);
});

test('a task and a summary task that share their id have rows, numbers and keys of their own', () => {
  const shared = exampleProject({ A: { id: '1010', wbsId: '1010' }, B: { wbsId: '1010' } }, ['A FS B'], {
    wbs: [node('1010')],
  });
  // The link is made to name the shared id. That B shows 2, the row of task A, and not 1, the row
  // of the summary task, proves that the link is read as one between tasks.
  const relationships = shared.relationships.map((link) => ({ ...link, predecessorId: '1010' }));
  const { rows, text } = rowsOf({ ...shared, relationships });
  expect(text('id')).toEqual(['1', '2', '3']);
  expect(text('pred')).toEqual(['', '', '2']);
  expect(new Set(rows.map(({ key }) => key)).size).toBe(3);
});

// S holds done and, through T, also open. Its share is weighted by hours: 80 of 80 + 240 are done,
// which is 25%. Its duration runs from its earliest start to its latest finish, two working weeks
// or 10 days, and is no sum of durations. Cost is 500 + 50 against a budget of 450, so the
// variance is 100. Work counts the 8 hours of the crew and not the 5 m3 of material.
test('summary tasks roll up all that lies below them', () => {
  const material = { id: 'm', code: 'm', name: 'Concrete', type: 'material', unit: 'm3', pricePerUnit: 100 } as const;
  const crew = { ...material, id: 'r', name: 'Crew', type: 'labor', unit: 'h' } as const;
  const days = (hours: number, percentComplete: number, rest = {}) => ({ hours, percentComplete, ...week, ...rest });
  const schedule = exampleProject(
    {
      done: { ...days(80, 100), wbsId: 'S', actualFinish: at('2026-03-06 17:00') },
      open: { ...days(240, 0), wbsId: 'T', finish: at('2026-03-16 08:00') },
      short: { wbsId: 'U', start: at('2026-03-02 08:00'), finish: at('2026-03-02 17:00') },
    },
    [],
    {
      wbs: [node('S'), node('T', 'S'), node('U')],
      resources: [material, crew],
      assignments: [
        exampleAssignment('open', 'm', { remainingQty: 5, remainingCost: 500, budgetCost: 400 }),
        exampleAssignment('open', 'r', { remainingQty: 8, remainingCost: 50, budgetCost: 50 }),
      ],
    },
  );
  const { text } = rowsOf(schedule, { filter: 'summary' });
  // Each list below is one column, with the values of S, T and U in that order.
  const rolledUp = ['duration', 'pct', 'actualFinish', 'cost', 'costVar', 'work'].map(text);
  expect(rolledUp).toEqual([
    ['10 days', '10 days', '1 day'],
    ['25%', '0%', '0%'],
    ['', '', ''],
    ['550.00', '550.00', '0.00'],
    ['100.00', '100.00', '0.00'],
    ['8 hrs', '8 hrs', '0 hrs'],
  ]);
});

test('an edit of a task makes new rows only beside it, and new figures above it', () => {
  const opened = { ...project, activities: [...project.activities] };
  const before = rowsOf(opened).rows;
  const activities = opened.activities.map((task) => (task.name === 'Tile' ? { ...task, percentComplete: 50 } : task));
  const after = rowsOf({ ...opened, activities }).rows;
  // Rows are compared as objects, place by place, which works because the edit moves none of them.
  // Summary tasks are left out, as their rows are made anew at each build.
  const isNew = after.filter((row, place) => row.a && row !== before[place]);
  expect(isNew.map(({ a }) => a!.name)).toEqual(['Tile']);
  // Place 5 is Roof. Tile is the only task below it, so its 50% is that of Roof too.
  expect(after[5].fig.pct).toBe(50);
});
