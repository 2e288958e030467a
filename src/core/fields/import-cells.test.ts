/*
 * Feeds sheets and pasted blocks to the importers and checks what reaches the activities and what
 * is reported. A sheet finds its activities by Activity ID and its columns by title, whereas a
 * paste is given the ids of both; several tests run one set of cells through both routes and
 * expect the same. Cells of a row are judged together against the old values, so that the order of
 * columns does not matter and a repeated old value undoes nothing. Display preferences are shared
 * state that some tests change, and they are reset after each test.
 */
import { afterEach, expect, test } from 'vitest';
import { resultOf } from '../../basics/steps';
import { parseTabText, toTabText } from '../../basics/tab-text';
import { hourMs } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { activityColumnCatalogue } from './catalogue';
import { columnContext } from './column-context';
import { columnsById } from './columns';
import { applyDisplayPrefs, defaultDisplayPrefs } from './display';
import { importActivityRowsInSteps, pasteCellBlock } from './import-cells';
import { columnsByTitles } from './sheet-titles';
import { exportCellValue, parseSheetDate, type SheetValue } from './sheet-values';

// Units and date order are kept outside the schedule. Left at hours or month first, they would
// change how later tests read a bare "10" or "05/03/2026".
afterEach(() => applyDisplayPrefs(defaultDisplayPrefs));

/**
 * New activities go to the end of the list, so the last one is the place to look for them. Unless
 * they are asked for, rows with an unknown ID are skipped.
 */
function imported(schedule: Schedule, header: SheetValue[], rows: SheetValue[][], addNew = false) {
  const result = resultOf(importActivityRowsInSteps(schedule, header, rows, { addNew }));
  return { ...result, first: result.schedule.activities[0], last: result.schedule.activities.at(-1)! };
}

test('a sheet changes the activities that it names', () => {
  const schedule = exampleProject({ A: {}, B: {} });
  const header = ['activity id', 'ORIGINAL DURATION', 'name', 'Colour', ''];
  // The duration is 1,200 days × 8 = 9600 hours, and the remaining duration of an activity not yet
  // started follows it. X is reported as skipped, but the row with an empty ID is passed over
  // silently, and so is the empty title. B's row ends early, and cells it lacks change nothing.
  const result = imported(schedule, header, [['A', '1,200d', 'Walls', 'red'], ['X', 1], ['', 2], ['B']]);
  expect(result).toMatchObject({ updated: 1, added: 0, changes: 2, skipped: ['X'], unknownColumns: ['Colour'] });
  expect(result.first).toMatchObject({ name: 'Walls', originalDurationHours: 9600, remainingDurationHours: 9600 });
  expect(result.last).toBe(schedule.activities[1]);
  expect(imported(schedule, ['Name'], [['x']]).skipped[0]).toMatch(/^No Activity ID column/);
});

test('cells that repeat the old values do not undo an edited one', () => {
  const start = at('2026-03-09 08:00');
  const half = {
    status: 'in-progress',
    percentComplete: 40,
    actualStart: start,
    start,
    remainingDurationHours: 24,
  } as const;
  // The finish completes the activity, while 40 %, 5 days and 3 days merely repeat what was there
  // before. Applied one after another, they would reopen it.
  const header = ['code', 'Actual Finish', 'pct', 'od', 'rd'];
  const finished = imported(exampleProject({ A: half }), header, [['A', '10-Mar-26 A', 40, 5, 3]]);
  expect(finished.changes).toBe(1);
  expect(finished.first).toMatchObject({
    status: 'complete',
    percentComplete: 100,
    actualFinish: at('2026-03-10 17:00'),
  });
  // The empty start repeats the old empty start, so it does not take back the progress.
  const begun = imported(exampleProject({ A: {} }), ['code', 'pct', 'Actual Start'], [['A', 50, null]]);
  expect(begun.first).toMatchObject({ status: 'in-progress', percentComplete: 50 });
  // Five days is the old remaining duration, so it counts as not edited and follows the new 10
  // days to 80 hours.
  const longer = imported(exampleProject({ A: {} }), ['code', 'od', 'rd'], [['A', 10, 5]]);
  expect(longer.first.remainingDurationHours).toBe(80);
  // Sheets may hold 40 % as 0.4, so a value equal to the stored one has to be recognised before it
  // is taken for a fraction.
  const barely = exampleProject({ A: { ...half, percentComplete: 0.4 } });
  expect(imported(barely, ['code', 'pct'], [['A', 0.4]]).schedule).toBe(barely);
  // A sheet date at midnight usually means just the day and would become 08:00. Here it equals the
  // stored start, so nothing moves.
  const early = exampleProject({ A: { ...half, percentComplete: 7, start: at('2026-03-09 00:00') } });
  expect(imported(early, ['code', 'Start'], [['A', new Date('2026-03-09T00:00Z')]]).schedule).toBe(early);
  expect(imported(early, ['code', 'Actual Finish', 'pct'], [['A', '10-Mar-26', 0.07]]).first.status).toBe('complete');
  const pasted = pasteCellBlock(exampleProject({ A: {} }), ['id-A'], ['od', 'rd', 'critical'], [['10', '5', 'x']]);
  expect(pasted).toMatchObject({ changes: 2, readOnly: ['Critical'] });
  expect(pasted.schedule.activities[0].remainingDurationHours).toBe(80);
  // Progress of 100 % already brings the remaining duration to zero, so the 0 beside it must not
  // be reported as something the activity refuses.
  expect(pasteCellBlock(exampleProject({ A: half }), ['id-A'], ['pct', 'rd'], [['100', '0']]).unreadable).toEqual([]);
});

test('new activities are added once, in their WBS element', () => {
  const wbs = [
    { id: 'w1', parentId: null, code: 'T1', name: 'Tower', seq: 0 },
    { id: 'w2', parentId: 'w1', code: 'L2', name: 'Level', seq: 0 },
  ];
  const schedule = exampleProject({ A: {} }, [], { wbs });
  // Both rows name N: the first creates it and the second adds to it, which counts neither as
  // another addition nor as an update. The WBS cell is a path of codes from the top, in any case,
  // so "t1.l2" leads to the inner element. Day number 46091 is 10 March 2026, and the empty
  // duration leaves the default of 40 hours.
  const result = imported(
    schedule,
    ['Activity ID', 'WBS', 'Start', 'od'],
    [
      ['N', 't1.l2', null, null],
      ['N', 't1.l2', 46091, ''],
    ],
    true,
  );
  expect(result).toMatchObject({ updated: 0, added: 1 });
  expect(result.last).toMatchObject({
    code: 'N',
    wbsId: 'w2',
    start: at('2026-03-10 08:00'),
    originalDurationHours: 40,
  });
});

test('what cannot be read changes nothing and is reported', () => {
  const schedule = exampleProject({ A: {} });
  // In "7,5" the comma does not stand before three digits as in "1,200d", so the text is reported
  // instead of being guessed at.
  const result = imported(schedule, ['code', 'Start', 'od'], [['A', 'soon', '7,5']]);
  expect(result.schedule).toBe(schedule);
  expect(result.unreadable).toEqual(['A, Start: soon', 'A, Original Duration: 7,5']);
});

test('choices are read in any case, indicators also by their sign; any other text leaves them as they are', () => {
  const project = exampleProject({ A: { userFields: { Light: 'Red' } }, B: {} }, [], {
    udfDefs: [{ name: 'Light', type: 'indicator' }],
  });
  // "Tasks" is close to a choice but not equal to one, so B keeps its type. A refused cell does
  // not hold up the others in its row: A still becomes a level of effort.
  const { schedule, unreadable } = imported(
    project,
    ['code', 'Light', 'Activity Type'],
    [
      ['A', 'purple', 'level of effort'],
      ['B', '🟢', 'Tasks'],
    ],
  );
  expect(schedule.activities).toMatchObject([
    { type: 'loe', userFields: { Light: 'Red' } },
    { type: 'task', userFields: { Light: 'Green' } },
  ]);
  expect(unreadable).toEqual(['A, Light: purple', 'B, Activity Type: Tasks']);
});

test('user fields are written to a sheet and read again by their type', () => {
  const udfDefs = [
    { name: 'Quantity', type: 'number' },
    { name: 'Price', type: 'cost' },
    { name: 'Due', type: 'date' },
  ] as const;
  const kept = { Quantity: 'ten', Price: '1,200', Due: '2026-03-05' };
  const schedule = exampleProject({ A: { userFields: kept }, B: { userFields: kept } }, [], { udfDefs: [...udfDefs] });
  const [activity] = schedule.activities;
  // A text in a number field is exported as it stands, "1,200" becomes the number 1200, and a date
  // becomes a Date at midnight.
  const written = udfDefs.map(({ name }) =>
    exportCellValue(columnsById(schedule).get(`user:${name}`)!, activity, columnContext(schedule)),
  );
  expect(written).toEqual(['ten', 1200, new Date(at('2026-03-05'))]);
  const header = ['code', 'Quantity', 'Price', 'Due'];
  // Reading the exported cells back must change nothing and report nothing, not even "ten",
  // because it equals what the field already holds.
  const same = imported(schedule, header, [['A', ...written]]);
  expect([same.schedule, same.unreadable]).toEqual([schedule, []]);
  // Figures are stored without currency sign or grouping, and dates without their time. B's empty
  // price removes the field, whereas the unreadable "eleven" leaves "ten" in place.
  const edited = imported(schedule, header, [
    ['A', 12.5, '€ 1,300', new Date(at('2026-04-01 14:00'))],
    ['B', 'eleven', null, '1 April 2026'],
  ]);
  expect(edited.schedule.activities.map(({ userFields }) => userFields)).toEqual([
    { Quantity: '12.5', Price: '1300', Due: '2026-04-01' },
    { Quantity: 'ten', Due: '2026-04-01' },
  ]);
  expect(edited.unreadable).toEqual(['B, Quantity: eleven']);
});

test('a cell may depend on one behind it; what the activity cannot take is reported', () => {
  const header = ['code', 'Primary Constraint Date', 'Primary Constraint', 'Finish'];
  // The constraint date comes before the constraint that it belongs to, so it has to wait until
  // the type behind it is known. Only then can midnight become 08:00, the start of work that
  // "Start On" asks for.
  const row = ['A', new Date('2026-03-12T00:00Z'), 'Start On', new Date('2026-03-13T00:00Z')];
  const result = imported(exampleProject({ A: {} }), header, [row]);
  expect(result.first.constraint).toEqual({ type: 'start-on', date: at('2026-03-12 08:00') });
  expect(result.unreadable).toEqual(['A, Finish: 13-Mar-26']);
});

test('texts that cannot be edited are reported if they say neither what was so nor what the row has led to', () => {
  const wbs = [{ id: 'w1', parentId: null, code: 'T1', name: 'Tower', seq: 0 }];
  const project = exampleProject({ A: { wbsId: 'w1' }, B: { wbsId: 'w1' } }, ['A SS+20 B'], { wbs });
  const header = ['Activity ID', 'WBS', 'Activity Status', 'Actual Finish', 'Predecessors', 'Total Float', 'Calendar'];
  // A's status is accepted because its actual finish leads to it, and B's predecessor because "SS
  // +20h" is the same link in another spelling. "Completed" is not the wording of a status, and
  // the new activity C has no link to B. The figures for Total Float are never reported, whatever
  // the project has.
  const rows = [
    ['A', 't1', 'Complete', '10-Mar-26', '', 3, 'Project default'],
    ['B', 'T2', 'Completed', '', 'A: SS +20h', 3, 'Night'],
    ['C', 'T1', '', '', 'B', 3, 'Standard 5-day'],
    ['D', 'T2', 'Not Started', '', '', 3, ''],
  ];
  const { unreadable, changes, added } = imported(project, header, rows, true);
  expect(unreadable).toEqual([
    'B, WBS: T2',
    'B, Activity Status: Completed',
    'B, Calendar: Night',
    'C, Predecessors: B',
    'D, WBS: T2',
  ]);
  // The one change is A's actual finish; C and D are the two new activities.
  expect([changes, added]).toEqual([1, 2]);
});

/**
 * Monday to Friday, five working days, which matches the default duration of 40 hours.
 */
const planned = { start: at('2026-03-16 08:00'), finish: at('2026-03-20 17:00') };
const done = {
  ...planned,
  status: 'complete',
  percentComplete: 100,
  actualStart: planned.start,
  actualFinish: planned.finish,
} as const;
/**
 * The day goes into the date text without a leading zero, so use days from 10 on.
 */
const march = (from: number, to: number) => ({ start: at(`2026-03-${from} 08:00`), finish: at(`2026-03-${to} 17:00`) });

// Each case has cells that affect one another. With 10 days and 50 %, 40 of 80 hours remain; with
// 10 and 8 days told, the 64 hours stand although the longer duration alone would raise them to
// 80. In the cases of finished work, one new date lies beyond the old other one: a start on the
// 23rd is past the finish on the 20th. A planned start on the 23rd keeps the five days and ends on
// the 27th.
test.each<[before: Partial<Activity>, cells: Record<string, SheetValue>, outcome: object]>([
  [{}, { rd: 8, od: 10 }, { originalDurationHours: 80, remainingDurationHours: 64 }],
  [planned, { od: 10, pct: 50 }, { originalDurationHours: 80, remainingDurationHours: 40 }],
  [planned, { rd: 0, pct: 100, 'Actual Finish': '18-Mar-26' }, { status: 'complete', ...march(16, 18) }],
  [planned, { pct: 100, 'Actual Start': '10-Mar-26', 'Actual Finish': '12-Mar-26' }, march(10, 12)],
  [done, { 'Actual Start': '23-Mar-26', 'Actual Finish': '25-Mar-26' }, march(23, 25)],
  [done, { 'Actual Start': '10-Mar-26', 'Actual Finish': '12-Mar-26' }, march(10, 12)],
  [
    { ...planned, constraint: { type: 'finish-on-or-before', date: at('2026-03-20 17:00') } },
    { Start: '23-Mar-26', 'Primary Constraint Date': '2026-03-31 17:00' },
    { ...march(23, 27), constraint: { type: 'finish-on-or-before', date: at('2026-03-31 17:00') } },
  ],
  [
    planned,
    { Start: '23-Mar-26', 'Primary Constraint': 'Mandatory Start' },
    { ...march(23, 27), constraint: { type: 'mandatory-start', date: at('2026-03-23 08:00') } },
  ],
])('edited cells of %j come to the same in any order of columns: %j', (before, cells, outcome) => {
  const titles = Object.keys(cells);
  // Both directions are run because a cell that relies on another must find it in front or behind.
  for (const order of [titles, titles.toReversed()]) {
    const row = order.map((title) => cells[title]);
    const result = imported(exampleProject({ A: before }), ['code', ...order], [['A', ...row]]);
    // Each edited cell counts as one change, even where another cell has already led to its value.
    expect(result).toMatchObject({ changes: titles.length, unreadable: [], first: outcome });
    // A paste knows columns by id, so the titles are looked up first to send the same cells
    // through the second route.
    const columnIds = order.map((title) => columnsByTitles([title], activityColumnCatalogue)[0]!.column.id);
    const pasted = pasteCellBlock(exampleProject({ A: before }), ['id-A'], columnIds, [row]);
    expect(pasted).toMatchObject({ changes: titles.length, unreadable: [], schedule: { activities: [outcome] } });
  }
});

test('a changed start of the plan is held, also of a new activity, but not where the row says what has happened', () => {
  const header = ['code', 'Start', 'Finish', 'Actual Start', 'Actual Finish'];
  // A's finish is the old one and therefore no contradiction to the later start. B's actual dates
  // say what happened and need no constraint, and C repeats the plan. N has no old start, so its
  // start counts as changed and is held like A's.
  const rows = [
    ['A', '23-Mar-26', '20-Mar-26', '', ''],
    ['B', '17-Mar-26', '19-Mar-26', '17-Mar-26', '19-Mar-26'],
    ['C', '16-Mar-26', '20-Mar-26', '', ''],
    ['N', '23-Mar-26', '', '', ''],
  ];
  const result = imported(exampleProject({ A: planned, B: planned, C: planned }), header, rows, true);
  const held = { type: 'start-on-or-after', date: at('2026-03-23 08:00') };
  expect(result.unreadable).toEqual([]);
  expect(result.schedule.activities.map(({ status, constraint }) => [status, constraint])).toEqual([
    ['not-started', held],
    ['complete', null],
    ['not-started', null],
    ['not-started', held],
  ]);
});

test('where a row tells a start after its finish, neither is taken', () => {
  // The dates contradict each other and nothing tells which one is wrong, so both are reported in
  // the order of their columns. The name in the same row is still taken.
  const cells = { 'Actual Start': '2026-05-01', 'Actual Finish': '2026-01-14' };
  for (const order of [Object.entries(cells), Object.entries(cells).toReversed()]) {
    const header = ['code', 'name', ...order.map(([title]) => title)];
    const { first, unreadable } = imported(exampleProject({ A: planned }), header, [
      ['A', 'Walls', ...order.map(([, cell]) => cell)],
    ]);
    expect(first).toMatchObject({ ...planned, name: 'Walls', status: 'not-started' });
    expect(unreadable).toEqual(order.map((cell) => `A, ${cell.join(': ')}`));
  }
});

test('a percentage does not take back the actual finish beside it', () => {
  for (const header of [
    ['code', 'pct', 'Actual Finish'],
    ['code', 'Actual Finish', 'pct'],
  ]) {
    // The row is built from the header, so 95 stands once before and once behind the finish that
    // makes it 100.
    const row = header.map((title) => ({ code: 'A', pct: 95, 'Actual Finish': '18-Mar-26' })[title]);
    expect(imported(exampleProject({ A: planned }), header, [row]).first).toMatchObject({ percentComplete: 100 });
  }
});

test('of several columns with one title, each goes to its own field', () => {
  // The empty texts make Area known both as a code and as a user field. The titles differ only in
  // case, so they are given out in turn, the code first, and the third finds no field left.
  const project = exampleProject({ A: { codes: { Area: '', Type: '' }, userFields: { Area: '' } } });
  const header = ['code', 'Area', 'area', 'AREA', 'Type'];
  const result = imported(project, header, [['A', 'North', 'N1', 'x', 'Civil']]);
  expect(result.first).toMatchObject({ codes: { Area: 'North', Type: 'Civil' }, userFields: { Area: 'N1' } });
  expect(result.unknownColumns).toEqual(['AREA']);
});

// A week is 40 hours, so 1.5 weeks are 60. A unit in the cell beats the one in the title: "2d"
// below hours is 16 hours. A full title goes before one with brackets, so Price gets 4 rather than
// 3. In "Depth (h)" the brackets belong to the field's own name, and its 4 stays a plain 4. Below
// "(%)", 0.5 is half a percent and not 50.
test.each<[titles: string[], cells: SheetValue[], outcome: object]>([
  [
    ['Original Duration(d)', 'Remaining Duration(d)'],
    [10, '6'],
    { originalDurationHours: 80, remainingDurationHours: 48 },
  ],
  [['Original Duration(h)'], [12], { originalDurationHours: 12 }],
  [['original duration (Weeks)'], ['1.5'], { originalDurationHours: 60 }],
  [['Original Duration(h)'], ['2d'], { originalDurationHours: 16 }],
  [['Schedule % Complete(%)', 'Activity % Complete(%)'], [90, 50], { percentComplete: 50 }],
  [['SCHEDULE % COMPLETE (PROGRESS)'], [40], { percentComplete: 40 }],
  [['Activity % Complete'], ['0.5%'], { percentComplete: 0.5 }],
  [['Activity % Complete(%)'], [0.5], { percentComplete: 0.5 }],
  [['Price(€)', 'Price'], [3, 4], { userFields: { Price: '4', 'Depth (h)': '' } }],
  [['Price(€)', 'Depth (h)'], [3, 4], { userFields: { Price: '3', 'Depth (h)': '4' } }],
])('what %j have in brackets is the unit of %j, unless a field is named so', (titles, cells, outcome) => {
  const fields = { userFields: { Price: '', 'Depth (h)': '' } };
  const project = exampleProject({ A: fields }, [], { udfDefs: [{ name: 'Price', type: 'cost' }] });
  // The unit in the title or cell has to win over the preference, so the outcome must be the same
  // whether days or hours are shown.
  for (const durationUnit of ['d', 'h'] as const) {
    applyDisplayPrefs({ durationUnit });
    expect(imported(project, ['code', ...titles], [['A', ...cells]]).first).toMatchObject(outcome);
  }
});

test('brackets that hold no unit of a column make another title', () => {
  const header = [
    'code',
    'Original Duration(old)',
    'Activity Name(d)',
    'Start(h)',
    'Total Float(h)',
    'Actual Total Cost($)',
  ];
  // Total Float and Actual Total Cost are recognised with their units, so they are missing from
  // the unknown titles, but they cannot be edited and nothing is updated.
  const { unknownColumns, updated } = imported(exampleProject({ A: {} }), header, [['A', 1, 'x', 2, 3, 4]]);
  expect([unknownColumns, updated]).toEqual([header.slice(1, 4), 0]);
});

test('a sheet from before a code type was renamed still finds it', () => {
  const codeTypes = [{ name: 'Zone', formerNames: ['Area'], values: [] }];
  const project = exampleProject({ A: {} }, [], { codeTypes });
  // The value is stored under the present name, so no second code called Area comes into being.
  expect(imported(project, ['code', 'Area'], [['A', 'North']]).first.codes).toEqual({ Zone: 'North' });
});

// IDs are judged by who holds them after the whole paste, not cell by cell. "B C D" works because
// each holder moves on in the same paste. With "B C", C stays with the third activity, so the
// second keeps B, and that in turn blocks the first.
test.each([
  ['one that stays with another activity is left out', 'C X', 'A X C', 1],
  ['of two alike, the first is taken', 'X X', 'X B C', 1],
  ['they may be swapped', 'B A', 'B A C', 2],
  ['they may move up by one', 'B C D', 'B C D', 3],
  ['an activity that has to keep its own is in the way of the next', 'B C', 'A B C', 0],
])('pasted Activity IDs: %s', (_, pasted, expected, count) => {
  const block = pasted.split(' ').map((code) => [code]);
  const project = exampleProject({ A: {}, B: {}, C: {} });
  const { changes, schedule, unreadable } = pasteCellBlock(project, ['id-A', 'id-B', 'id-C'], ['code'], block);
  expect(schedule.activities.map(({ code }) => code).join(' ')).toBe(expected);
  // Every pasted ID is either taken or reported, so the two counts add up to the size of the
  // block.
  expect([changes, unreadable.length]).toEqual([count, block.length - count]);
});

test('where open projects share an Activity ID, the Project ID decides', () => {
  const projects = ['p1', 'p2'].map((key) => ({
    key,
    copies: [],
    code: key.toUpperCase(),
    name: '',
    rest: {},
  }));
  const schedule = exampleProject({ A: { projectId: 'p1' }, B: { projectId: 'p2' } }, [], { projects });
  // The fixture names activities by unique keys, so the shared ID has to be written in afterwards.
  schedule.activities[1].code = 'A';
  const rows = [['A', 'P2', 'Roof']];
  expect(imported(schedule, ['code', 'Project ID', 'name'], rows).last.name).toBe('Roof');
  // Without a Project ID column, "A" fits two activities, and the row is skipped rather than given
  // to the first.
  expect(imported(schedule, ['code', 'x', 'name'], rows).skipped).toEqual(['A']);
  schedule.activities[1].code = 'B';
  // Project P2 now has no A, and the one in P1 must not be taken instead. The copied list is a new
  // object, so that no lookup remembered for the old one can answer with the former ID.
  expect(
    imported({ ...schedule, activities: [...schedule.activities] }, ['code', 'Project ID', 'name'], rows).skipped,
  ).toEqual(['A']);
});

test('dates of one table are read in one order, and what cannot be read is reported as it is written', () => {
  // "2/3/26" could be read either way, but 13 can only be a day, so the whole column is month
  // first and the first date is 3 February. February has no 30th, and that cell is reported in its
  // original wording.
  const [schedule, rows] = [exampleProject({ A: {}, B: {}, C: {} }), [['2/3/26'], ['Tue 1/13/26'], ['2/30/26']]];
  const codes = ['A', 'B', 'C'];
  const table = imported(
    schedule,
    ['code', 'Actual Start'],
    rows.map((row, place) => [codes[place], ...row]),
  );
  const block = pasteCellBlock(
    schedule,
    codes.map((code) => `id-${code}`),
    ['actualStart'],
    rows,
  );
  for (const { schedule: read, unreadable } of [table, block]) {
    const starts = [at('2026-02-03 08:00'), at('2026-01-13 08:00'), null];
    expect(read.activities.map(({ actualStart }) => actualStart)).toEqual(starts);
    expect(unreadable).toEqual(['C, Actual Start: 2/30/26']);
  }
});

test('dates of sheets', () => {
  // A clock of null means that no time was given, which is different from midnight and lets
  // working hours be filled in later.
  const fifth = { day: at('2026-03-05'), clock: null };
  const texts = ['5-Mar-26', '05 March 2026', '5/mar/2026', '05/03/2026', '2026-03-05', '05-Mar-26 *A'];
  for (const value of [...texts, 46086, new Date('2026-03-05T00:00Z')]) expect(parseSheetDate(value)).toEqual(fifth);
  // Half of a day number is noon, the same as a written 12:00.
  for (const value of ['05-Mar-26 12:00', 46086.5]) {
    expect(parseSheetDate(value)).toEqual({ ...fifth, clock: 12 * hourMs });
  }
  // With the day first, "12/31/2026" would need a month 31. Nothing here falls back to the other
  // order.
  for (const value of ['12/31/2026', '2026-13-01', 'March', '', 12, null]) expect(parseSheetDate(value)).toBeNull();
  // The preference changes last, because the slashed date in the list above relies on the default
  // order.
  applyDisplayPrefs({ dateFormat: 'mm/dd/yyyy' });
  expect(parseSheetDate('03/05/2026')).toEqual(fifth);
});

test('cells with tabs, line breaks and quotes go through the clipboard unharmed', () => {
  // The rows differ in length on purpose: a row of one empty cell must come back as such and not
  // vanish.
  const rows = [['a', 'two\nlines', ''], [''], ['say "hi"', 'tab\there']];
  expect(parseTabText(toTabText(rows))).toEqual(rows);
  // A quote inside a cell is an ordinary character. The tab at the end of a row leaves an empty
  // cell behind it, while the final line break adds no row.
  expect(parseTabText('a\tb\r\nc "d"\t\n')).toEqual([
    ['a', 'b'],
    ['c "d"', ''],
  ]);
  expect(parseTabText('')).toEqual([]);
});
