/*
 * Checks which activities and WBS elements of an open plan are found again in a later file,
 * although names, numbers or places have changed. Each activity case builds two plans from short
 * lists of tasks, matches them, and writes the result as one code per open activity. What tells
 * them apart is partly in the activities and partly in the tables that a plan came with, so the
 * ids given to tasks matter as much as their codes and names.
 */
import { expect, test } from 'vitest';
import type { Activity } from './activity';
import { counterparts, sameElements } from './counterparts';
import { exampleProject } from './example-project.fixture';
import type { Schedule } from './schedule';

type Tasks = readonly (readonly [code: string, name: string, special?: Partial<Activity>])[];

/**
 * A plan of tasks with the file that it came with, which has their GUIDs and lacks those that were added here, and with an export
 * of all that was not new by then.
 */
function plan(tasks: Tasks, side: string, guids: Readonly<Record<string, string>> = {}): Schedule {
  const wbs = ['Ground floor', 'Upper floor'].map((name, seq) => ({ id: name, parentId: null, code: name, name, seq }));
  const activities = tasks.flatMap(([code, name, special], place) => {
    // The id is the side and the place, such as "a0" or "b3", so the two plans share no id by
    // default. The special fields come last and may replace it.
    return exampleProject({ [code]: { id: `${side}${place}`, name, ...special } }).activities;
  });
  const rows = activities.map(({ id, code, name }) => ({ task_id: id, task_code: code, task_name: name }));
  // Ids that begin with neither side, "own 1" or "new", stay out of the file that the plan came
  // with, which marks their activities as added here.
  const inFile = rows.filter((row) => row.task_id.startsWith(side));
  const TASK = inFile.map((row) => (guids[row.task_code] ? { ...row, guid: guids[row.task_code] } : row));
  // Activities with an "own" id are in the export, while those with a "new" id are in neither
  // table.
  const tables = {
    sourceXer: { PROJECT: [{ proj_id: '1' }], TASK },
    sentXer: { TASK: rows.filter((row) => !row.task_id.startsWith('new')) },
  };
  return { ...exampleProject({}, [], { wbs, ...tables }), activities };
}

const ground = { wbsId: 'Ground floor' };
const upper = { wbsId: 'Upper floor' };
const three: Tasks = [
  ['T1', 'Dig'],
  ['T2', 'Slab'],
  ['T3', 'Walls'],
];

/**
 * These ids can stand in both plans, as they do where two copies share what was added.
 */
const [approval, permit, delay] = ['own 1', 'own 2', 'own 3'].map((id) => ({ id }));

// The found text has one place for each open activity, in order, with its code in the later file
// or a dash where it has none. In the first case, "T1 T3 T4" says that Slab, once T2, is now T3,
// because T2 has gone to Drain. The GUIDs are keyed by code, first those of the open plan and then
// those of the file. In the GUID case, Slab therefore becomes T1, now called Raft, and not the T2
// that still bears its name.
test.each<[text: string, from: Tasks, to: Tasks, found: string, guids?: Readonly<Record<string, string>>[]]>([
  [
    'a row was inserted, so that others have the numbers of their neighbours',
    three,
    [three[0], ['T2', 'Drain'], ['T3', 'Slab'], ['T4', 'Walls']],
    'T1 T3 T4',
  ],
  ['one was renamed, and numbers stayed', three, [three[0], ['T2', 'Ground slab'], three[2]], 'T1 T2 T3'],
  [
    'one was renamed, and numbers were dealt out anew',
    three,
    [
      ['T7', 'Dig'],
      ['T8', 'Raft'],
      ['T2', 'Walls'],
    ],
    'T7 - T2',
  ],
  [
    'the file has lost letters, and dealt out numbers anew',
    [
      ['T1', 'Wykop'],
      ['T2', 'Ławy i stopy'],
      ['T3', 'Płyta'],
    ],
    [
      ['T1', 'Wykop'],
      ['T2', 'Drenaż'],
      ['T3', '?awy i stopy'],
      ['T4', 'P?yta'],
    ],
    'T1 T3 T4',
  ],
  [
    'unique ids stay while rows pass on',
    [
      ['T1', 'Dig', { mspUid: 1 }],
      ['T2', 'Walls', { mspUid: 2 }],
      ['T3', 'Roof', { mspUid: 3 }],
      ['T4', 'Pour', { mspUid: 4 }],
      ['T5', 'Pour', { mspUid: 5 }],
      ['T6', 'Cure', { mspUid: 6 }],
    ],
    [
      ['T1', 'Dig', { mspUid: 1 }],
      ['T2', 'Walls', { mspUid: 2 }],
      ['T3', 'Roof', { mspUid: 3 }],
      ['T4', 'Drain', { mspUid: 7 }],
      ['T5', 'Pour', { mspUid: 4 }],
      ['T6', 'Pour', { mspUid: 5 }],
      ['T7', 'Curing', { mspUid: 6 }],
    ],
    'T1 T2 T3 T5 T6 T7',
  ],
  [
    'something else has got the number of work that is gone',
    three,
    [three[0], ['T2', 'Drain'], three[2]],
    'T1 - T3',
    [
      { T1: 'g1', T2: 'g2', T3: 'g3' },
      { T1: 'g1', T2: 'g4', T3: 'g3' },
    ],
  ],
  [
    'work is gone whose name others have elsewhere',
    [
      ['A1', 'Dig'],
      ['A2', 'Paint', ground],
      ['A3', 'Paint', upper],
    ],
    [
      ['B1', 'Dig'],
      ['B2', 'Paint', ground],
      ['B3', 'Paint'],
    ],
    'B1 B2 -',
  ],
  [
    'a floor came below others, and unique ids stay',
    [
      ['T1', 'Dig', { mspUid: 1 }],
      ['T2', 'Roof', { mspUid: 2 }],
      ['T3', 'Paint', { mspUid: 3, ...ground }],
    ],
    [
      ['T1', 'Dig', { mspUid: 1 }],
      ['T2', 'Roof', { mspUid: 2 }],
      ['T3', 'Paint', { mspUid: 4, ...ground }],
      ['T4', 'Paint', { mspUid: 3, ...upper }],
    ],
    'T1 T2 T4',
  ],
  [
    'P6 knows it by its GUID, whatever it is called',
    three,
    [
      ['T3', 'Dig'],
      ['T1', 'Raft'],
      ['T2', 'Slab'],
    ],
    'T3 T1 -',
    [{ T2: 'g2' }, { T1: 'g2' }],
  ],
  [
    'each floor has work of the same name',
    [
      ['A1', 'Paint', ground],
      ['A2', 'Paint', upper],
      ['A3', 'Tile', upper],
    ],
    [
      ['B1', 'Paint', upper],
      ['B2', 'Paint', ground],
      ['B3', 'Tile', ground],
    ],
    'B2 B1 B3',
  ],
  [
    'one floor has some of the same name, of which one moved up',
    [
      ['A1', 'Dig'],
      ['A2', 'Paint', ground],
      ['A3', 'Paint', ground],
      ['A4', 'Paint', ground],
    ],
    [
      ['A1', 'Dig'],
      ['A2', 'Paint', ground],
      ['A3', 'Paint', upper],
      ['A4', 'Paint', ground],
    ],
    'A1 A2 A3 A4',
  ],
  [
    'the same, numbered anew',
    [
      ['A1', 'Dig'],
      ['A2', 'Paint', ground],
      ['A3', 'Paint', ground],
    ],
    [
      ['B1', 'Dig'],
      ['A3', 'Paint', ground],
      ['A4', 'Paint', ground],
    ],
    'B1 A3 A4',
  ],
  [
    'the file has other work under the number of what was added here',
    [...three, ['T4', 'Approval', approval]],
    [...three, ['T4', 'Scaffolding']],
    'T1 T2 T3 -',
  ],
  [
    'the file answers an export, and has another name for some of what was added here',
    [...three, ['T4', 'Approval', approval], ['T5', 'Permit', permit]],
    [...three, ['T4', 'Approval by client'], ['T5', 'Permit']],
    'T1 T2 T3 T4 T5',
  ],
  [
    'the file answers an export, and has other work under the number of what was added here since',
    [...three, ['T4', 'Permit', permit], ['T5', 'Delay', { id: 'new' }]],
    [...three, ['T4', 'Permit'], ['T5', 'Strike']],
    'T1 T2 T3 T4 -',
  ],
  [
    'two copies share what was added, while one has renamed it and the other has new work under its number',
    [...three, ['T4', 'Approval by client', approval], ['T5', 'Permit', permit], ['T6', 'Delay', delay]],
    [...three, ['T4', 'Scaffolding'], ['T5', 'Permit', permit], ['T6', 'Strike'], ['T7', 'Approval', approval]],
    'T1 T2 T3 T7 T5 -',
  ],
])('finds the same work where %s', (_, from, to, found, guids = []) => {
  // The sides must differ, since the ids and the rows of the source file are told by them.
  const [open, file] = [plan(from, 'a', guids[0]), plan(to, 'b', guids[1])];
  const later = counterparts(open, file);
  // Walking through the open activities, not the map, keeps the order of the codes fixed and shows
  // those without a counterpart.
  expect(open.activities.map(({ id }) => later.get(id)?.code ?? '-').join(' ')).toBe(found);
});

test('an element that was added here is none of those that the file lists under its number', () => {
  // Both plans list the rows 1, 2 and 3 in their source tables, whatever elements they are given,
  // so an element with the id "own" has no row there.
  const planOf = (...wbs: [id: string, code: string, name: string][]) =>
    exampleProject({ A: { name: 'Dig' } }, [], {
      wbs: wbs.map(([id, code, name], seq) => ({ id, parentId: null, code, name, seq })),
      sourceXer: { PROJECT: [{ proj_id: '1' }], PROJWBS: [{ wbs_id: '1' }, { wbs_id: '2' }, { wbs_id: '3' }] },
    });
  const open = planOf(['1', 'A', 'Civil'], ['2', 'B', 'Steel'], ['own', 'C', 'Approvals']);
  const file = planOf(['1', 'A', 'Civil works'], ['2', 'B', 'Steel'], ['3', 'C', 'Roof']);
  // Civil is found in spite of its new name. Approvals shares the code C with Roof, yet must not
  // appear in the result.
  expect(Object.fromEntries(sameElements(open, file))).toEqual({ 1: '1', 2: '2' });
});
