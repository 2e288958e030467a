/*
 * Checks what becomes of a task under way when its crew, their units or its duration change: work
 * done and its cost stay with whoever did it, and the edit acts on the rest. A sample task is
 * built with some days done, changed by way of the cell, the dialog, the form or a dragged bar,
 * and then summed up as one line of text. Further tests follow the same changes into the finish
 * date, the bars of the team plan and the daily loading.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { applyTaskCellEdit } from '../cells/cell-edits';
import { applyTaskForm } from '../information/apply-task-form';
import { taskFormOf } from '../information/task-form';
import { buildSheetContext } from '../sheet/sheet-context';
import { assignToTask, removeFromTask } from './assign-resource';
import { dailyLoadingOf } from './daily-loading';
import { handWorkTo } from './handed-work';
import { barsOfWorker, unassignedBars } from './team-plan';

const resources = [
  exampleResource('Roofer', { pricePerUnit: 60 }),
  exampleResource('Painter', { pricePerUnit: 40 }),
  exampleResource('Ben', { pricePerUnit: 50 }),
  exampleResource('Tile', { type: 'material', unit: 'm2', pricePerUnit: 3 }),
];

/** Tiles, 20 days from 2 March, of which the roofer has done some. */
function tiles(daysDone: number, task: Partial<Activity> = {}): Schedule {
  // All amounts follow from the days done, at 8 hours a day and 60 an hour. For 15 days, 120 hours
  // (7200) are done, 40 (2400) are left, and the task is 75% complete.
  const hours = daysDone * 8;
  const start = at('2026-03-02 08:00');
  // From Monday 2 March to Friday 27 March there are 20 working days, which match the 160 hours.
  const underWay = { status: 'in-progress', actualStart: start, start, finish: at('2026-03-27 17:00') } as const;
  const progress = { hours: 160, remainingDurationHours: 160 - hours, percentComplete: daysDone * 5 };
  const roofer = exampleAssignment('T', 'Roofer', {
    units: 1,
    budgetQty: 160,
    budgetCost: 9600,
    actualQty: hours,
    actualCost: hours * 60,
    remainingQty: 160 - hours,
    remainingCost: (160 - hours) * 60,
  });
  // The given task fields are spread last, so they win over the progress worked out above.
  return exampleProject({ T: { ...underWay, ...progress, ...task } }, [], {
    resources,
    assignments: [roofer],
    noStatusDate: true,
  });
}

/** The same with tiles alone, of which some are laid. */
function withTiles(laid: number, left: number): Schedule {
  // The task itself stands at 12 of 20 days whatever is passed here, which fits 120 tiles laid and
  // 80 left: both are 60%.
  const quantities = { budgetQty: laid + left, actualQty: laid, remainingQty: left };
  const costs = { budgetCost: (laid + left) * 3, actualCost: laid * 3, remainingCost: left * 3 };
  return { ...tiles(12), assignments: [exampleAssignment('T', 'Tile', { ...quantities, ...costs })] };
}

/** The days of the task, then who has done what for how much, and has what left: "20: Roofer 120 (7200) + 40 (2400)". */
function told({ activities, assignments }: Schedule): string {
  // The assignments are told in their stored order, so the expected texts also pin down where a
  // newcomer is placed.
  const each = assignments.map(
    (one) => `${one.resourceId} ${one.actualQty} (${one.actualCost}) + ${one.remainingQty} (${one.remainingCost})`,
  );
  return `${activities[0].originalDurationHours! / 8}: ${each.join(', ')}`;
}

const shown = (project: Schedule) => buildSheetContext(project).resNames('id-T');
const typed = (names: string) => (project: Schedule) => applyTaskCellEdit(project, 'id-T', 'res', names);
const rooferRow = { taskId: 'id-T', assignmentId: 'T Roofer' };
/**
 * Null drops every row. Any other value replaces the resource in the existing row and keeps the
 * rest of that row, as when another name is picked there.
 */
const inForm = (resourceId: string | null) => (project: Schedule) => {
  const form = taskFormOf(project, project.activities[0]);
  const rows = form.resources.flatMap((row) => (resourceId === null ? [] : { ...row, resourceId }));
  return applyTaskForm(project, 'id-T', form, { ...form, resources: rows });
};
/**
 * The work that is left is shared out here instead of growing with each newcomer: 80 hours become
 * 40 for each of two, and the 10 days that were left become 5.
 */
const effortDriven: Partial<Activity> = { effortDriven: true };
/**
 * The days stay and the work gives way: half his time over the 80 open hours leaves 40 hours.
 * Without this, the 80 hours would stay and take 160, which makes 10 + 20 = 30 days.
 */
const fixedDuration: Partial<Activity> = { durationType: 'fixed-duration-units' };
const complete: Partial<Activity> = { status: 'complete', actualFinish: at('2026-03-27 17:00') };

const rooferStays = 'Roofer 120 (7200) + 40 (2400)';
/**
 * Whoever leaves keeps an assignment with nothing left as long as he has done something. Before
 * any work is done, it disappears altogether, and the outcome is a bare "20: ".
 */
const rooferGone = 'Roofer 120 (7200) + 0 (0)';

// Each case gives the project before, the change, the line expected from told, and the names the
// cell shows afterwards. The same change is made by several routes, which must agree, although a
// newcomer is placed first when typed over the old name and last when picked in the row or given
// the bar.
test.each<[string, Schedule, (project: Schedule) => Schedule, outcome: string, names: string]>([
  [
    'a painter joins',
    tiles(15),
    typed('Roofer,Painter'),
    `20: ${rooferStays}, Painter 0 (0) + 40 (1600)`,
    'Roofer,Painter',
  ],
  [
    'a painter joins for half his time',
    tiles(15),
    (project) => assignToTask(project, 'id-T', 'Painter', 0.5),
    `20: ${rooferStays}, Painter 0 (0) + 20 (800)`,
    'Roofer,Painter[50%]',
  ],
  ['the roofer goes', tiles(15), typed(''), `20: ${rooferGone}`, ''],
  [
    'he is removed in the dialog',
    tiles(15),
    (project) => removeFromTask(project, 'id-T', 'Roofer'),
    `20: ${rooferGone}`,
    '',
  ],
  ['his row is removed', tiles(15), inForm(null), `20: ${rooferGone}`, ''],
  ['he goes before he has done anything', tiles(0), typed(''), '20: ', ''],
  [
    'another name is typed over his',
    tiles(15),
    typed('Painter'),
    `20: Painter 0 (0) + 40 (1600), ${rooferGone}`,
    'Painter',
  ],
  ['another one is picked in his row', tiles(15), inForm('Ben'), `20: ${rooferGone}, Ben 0 (0) + 40 (2000)`, 'Ben'],
  [
    'his bar is dragged to Ben',
    tiles(15),
    (project) => handWorkTo(project, rooferRow, 'Ben'),
    `20: ${rooferGone}, Ben 0 (0) + 40 (2000)`,
    'Ben',
  ],
  ['two of him do the rest', tiles(10), typed('Roofer[200%]'), '15: Roofer 80 (4800) + 80 (4800)', 'Roofer[200%]'],
  [
    'he does the rest in half his time',
    tiles(10),
    typed('Roofer[50%]'),
    '30: Roofer 80 (4800) + 80 (4800)',
    'Roofer[50%]',
  ],
  [
    'he has half his time for a fixed rest',
    tiles(10, fixedDuration),
    typed('Roofer[50%]'),
    '20: Roofer 80 (4800) + 40 (2400)',
    'Roofer[50%]',
  ],
  [
    'a painter takes half of what is left',
    tiles(10, effortDriven),
    typed('Roofer,Painter'),
    '15: Roofer 80 (4800) + 40 (2400), Painter 0 (0) + 40 (1600)',
    'Roofer,Painter',
  ],
  [
    'a painter is added to complete work',
    tiles(20, complete),
    typed('Roofer,Painter'),
    '20: Roofer 160 (9600) + 0 (0), Painter 0 (0) + 0 (0)',
    'Roofer,Painter',
  ],
  [
    'the roofer is taken off complete work',
    tiles(20, complete),
    typed('Painter'),
    '20: Painter 0 (0) + 0 (0), Roofer 160 (9600) + 0 (0)',
    'Painter',
  ],
  [
    'tiles are needed',
    tiles(15),
    typed('Roofer,Tile[200]'),
    `20: ${rooferStays}, Tile 0 (0) + 200 (600)`,
    'Roofer,Tile[200 m2]',
  ],
  [
    'more of them are needed than was thought',
    withTiles(120, 80),
    typed('Tile[220]'),
    '20: Tile 120 (360) + 100 (300)',
    'Tile[220 m2]',
  ],
  [
    'fewer of them are needed than were booked',
    withTiles(120, 80),
    typed('Tile[90]'),
    '20: Tile 90 (270) + 0 (0)',
    'Tile[90 m2]',
  ],
  [
    'the tiles of complete work are told',
    tiles(20, complete),
    typed('Roofer,Tile[200]'),
    '20: Roofer 160 (9600) + 0 (0), Tile 200 (600) + 0 (0)',
    'Roofer,Tile[200 m2]',
  ],
])('when %s, only what is left changes', (_, before, change, outcome, names) => {
  const after = change(before);
  // A material is typed as its total. Of 220 tiles with 120 laid, 100 are left; a total of 90
  // lowers the laid ones to 90 as well, since no more can be used than there is. On complete work,
  // all 200 count as used.
  expect(told(after)).toBe(outcome);
  // Having nothing left is not enough to tell who is gone: a roofer with 160 hours done and 0 left
  // is still named when a painter is added to complete work, but not once he is taken off it.
  expect(shown(after)).toBe(names);
  // Typing the shown names again must return the same object, so those who left and are no longer
  // named have to go unnoticed.
  expect(typed(names)(after)).toBe(after);
});

test.each([
  ['Anna[200%]', '2026-03-11 12:00'],
  ['Anna[50%]', '2026-03-20 17:00'],
])('%s on a task of which half is done ends it on %s', (names, finish) => {
  // Overrides the 20 days of the sample task: ten days from 2 March, with the first week done and
  // 40 hours left from Monday 9 March.
  const tenDays = { originalDurationHours: 80, remainingDurationHours: 40, finish: at('2026-03-13 17:00') };
  const before = tiles(5, tenDays);
  const amounts = { units: 1, budgetQty: 80, actualQty: 40, remainingQty: 40 };
  const anna = {
    ...before,
    resources: [exampleResource('Anna')],
    assignments: [exampleAssignment('T', 'Anna', amounts)],
  };
  // At 200%, the 40 hours take 20, or two and a half days, up to Wednesday noon. At 50%, they take
  // 80, which are the two weeks up to Friday 20 March.
  expect(typed(names)(anna).activities[0].finish).toBe(at(finish));
});

test('whoever has left a task has no bar there, and goes on in his old assignment when he is named again', () => {
  const before = tiles(15);
  const without = typed('')(before);
  expect(barsOfWorker(without, 'Roofer')).toEqual([]);
  // His finished part gives him no bar, yet the rest of the task still has to turn up as work that
  // nobody has.
  expect(unassignedBars(without)).toHaveLength(1);
  expect(told(typed('Roofer')(without))).toBe(told(before));
  // The match covers the length of the list too, so a second assignment for the same roofer would
  // fail here.
  expect(typed('Roofer')(without).assignments).toMatchObject([{ id: 'T Roofer' }]);
  // The roofer's closed assignment stays first and Ben's new one follows, hence the index 1 below.
  // Handing the work back must also remove Ben's assignment, as he has done nothing.
  const toBen = handWorkTo(before, rooferRow, 'Ben');
  expect(told(handWorkTo(toBen, { taskId: 'id-T', assignmentId: toBen.assignments[1].id }, 'Roofer'))).toBe(
    told(before),
  );
});

test('the days of whoever left are those before, and the days of whoever joined those after', () => {
  const after = typed('Painter')(tiles(15));
  const [painter, roofer] = after.assignments.map((one) => dailyLoadingOf(after, [one]));
  // Hides the outer function of the same name. Shares are rounded because spreading hours over
  // days can leave tiny fractions.
  const told = ({ days, shares }: typeof painter) => [days[0], ...shares.map(Math.round)];
  // His 120 hours fill 15 days of 8, up to Friday 20 March; the painter's 40 begin on the Monday
  // after.
  expect(told(roofer)).toEqual([at('2026-03-02'), ...Array(15).fill(8)]);
  expect(told(painter)).toEqual([at('2026-03-23'), ...Array(5).fill(8)]);
});

test('another duration changes the work of those who joined only from then on, and none of those who left', () => {
  const joined = typed('Painter')(tiles(15));
  // With 15 days done, 25 days leave 10, so the painter has 80 hours at 40 each, 3200 in all. The
  // roofer must not get any of the added days.
  const longer = applyTaskCellEdit(joined, 'id-T', 'duration', '25d');
  expect(told(longer)).toBe(`25: Painter 0 (0) + 80 (3200), ${rooferGone}`);
  expect(shown(longer)).toBe('Painter');
});
