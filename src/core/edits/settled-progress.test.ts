/*
 * Feeds a project before and after an edit to withSettledProgress and compares the percentage, the
 * hours left, and the units and costs of the assignments that come out. The first table tries
 * single edits on one activity that is half done; later tests chain edits, each starting from the
 * settled result of the last, because whether work goes along with the duration depends on what
 * was booked before. Further groups cover prices that change by date, work planned by period, crew
 * that joined or left midway, and costs per use.
 */
import { describe, expect, test } from 'vitest';
import { recalculateAssignmentCosts } from '../cost/costs-by-date';
import type { Activity } from '../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { withWorkGoingOn } from './booked-work';
import { patchActivity } from './change-activities';
import { withSettledProgress } from './settled-progress';

const resources = [exampleResource('crew', { pricePerUnit: 10 }), exampleResource('sand', { type: 'material' })];
/**
 * The crew has booked 10 of 40 units although its activity is at 50 percent, so its units count as
 * entered and do not follow the duration. What is left costs 310 and not 30 times 10, so the whole
 * comes to 410, and a share of it can be told from units times price.
 */
const assignments = [
  exampleAssignment('A', 'crew', {
    budgetQty: 40,
    actualQty: 10,
    remainingQty: 30,
    actualCost: 100,
    remainingCost: 310,
  }),
  exampleAssignment('A', 'sand', { budgetQty: 9, remainingQty: 9 }),
];

/** What an edit of an activity that is half done, and of its crew, comes to. */
function edited(special: Partial<Activity>, edit: Partial<Activity>, ofCrew: Partial<Assignment> = {}) {
  const half = { status: 'in-progress', percentComplete: 50, remainingDurationHours: 20, ...special } as const;
  const before = exampleProject({ A: half, B: { percentComplete: 5 } }, [], { resources, assignments });
  const [activity, other] = before.activities;
  const [crew, sand] = assignments;
  // The second activity gets other hours in the same edit. Its percentage of 5 must survive, since
  // hours make a percentage only for work in progress.
  const after = withSettledProgress(before, {
    ...before,
    activities: [
      { ...activity, ...edit },
      { ...other, remainingDurationHours: 8 },
    ],
    assignments: [{ ...crew, ...ofCrew }, sand],
  });
  expect(after.activities[1]).toMatchObject({ percentComplete: 5, remainingDurationHours: 8 });
  const { percentComplete, remainingDurationHours, physicalPercent } = after.activities[0];
  const { actualQty, remainingQty, actualCost, remainingCost } = after.assignments[0];
  const work = { actualQty, remainingQty, actualCost, remainingCost, sandLeft: after.assignments[1].remainingQty };
  return { percentComplete, remainingDurationHours, physicalPercent, ...work };
}

/**
 * With this type the assignments decide: 30 units booked beside 30 left make 50 percent, and 90
 * beside 30 make 75. The hours left are not touched by a typed percentage.
 */
const units = { pctType: 'units' } as const;
/**
 * With this type the percentage is measured apart from hours and units, so typing one changes
 * neither. It is kept as physicalPercent when the activity changes to another type.
 */
const physical = { pctType: 'physical' } as const;

// biome-ignore format: a table
test.each<[string, Partial<Activity>, Partial<Activity>, Partial<Assignment>, object]>([
  ['a typed percentage leaves the rest of the duration', {}, { percentComplete: 75 }, {}, { remainingDurationHours: 10, actualQty: 10, sandLeft: 2.25 }],
  ['what remains makes the percentage', {}, { remainingDurationHours: 30 }, {}, { percentComplete: 25 }],
  ['so does the duration, and nothing is less than not begun', {}, { originalDurationHours: 10 }, {}, { percentComplete: 0, remainingDurationHours: 20 }],
  ['what remains counts more than a percentage beside it', {}, { percentComplete: 90, remainingDurationHours: 30 }, {}, { percentComplete: 25 }],
  ['a percentage that work begins with counts', { status: 'not-started' }, { status: 'in-progress', percentComplete: 75 }, {}, { remainingDurationHours: 10, sandLeft: 2.25 }],
  ['other edits leave what was stored', { percentComplete: 60 }, { name: 'New' }, {}, { percentComplete: 60, remainingDurationHours: 20 }],
  ['work that is done has used all that was planned for it', {}, { status: 'complete', percentComplete: 100 }, {}, { remainingDurationHours: 20, actualQty: 40, remainingQty: 0, actualCost: 410, remainingCost: 0, sandLeft: 0 }],
  ['which is taken back when it is not done after all', { status: 'complete', percentComplete: 100 }, { status: 'in-progress', percentComplete: 60 }, {}, { actualQty: 24, remainingQty: 16, actualCost: 246, remainingCost: 164, sandLeft: 3.6 }],
  ['a typed percentage of units books them', units, { percentComplete: 75 }, {}, { actualQty: 30, remainingQty: 10, actualCost: 307.5, remainingDurationHours: 20 }],
  ['work that is done has all of them booked', units, { status: 'complete', percentComplete: 100 }, {}, { actualQty: 40, remainingQty: 0, sandLeft: 0 }],
  ['work that has not begun has none', units, { status: 'not-started', percentComplete: 0 }, {}, { actualQty: 0, remainingQty: 40 }],
  ['those that were booked for work that is done stay', units, { status: 'complete', percentComplete: 100 }, { actualQty: 35, remainingQty: 0 }, { actualQty: 35, remainingQty: 0, sandLeft: 0 }],
  ['booked units make the percentage', units, {}, { actualQty: 30 }, { percentComplete: 50 }],
  ['booked units count more than a percentage beside them', units, { percentComplete: 90 }, { actualQty: 90 }, { percentComplete: 75, actualQty: 90 }],
  ['units are no concern of another type', {}, {}, { actualQty: 90 }, { percentComplete: 50 }],
  ['a physical percentage stands by itself', physical, { percentComplete: 75 }, {}, { remainingDurationHours: 20, actualQty: 10 }],
  ['another type works it out anew, and keeps the physical one', { ...physical, percentComplete: 33 }, units, {}, { percentComplete: 25, physicalPercent: 33 }],
  ['what steps had measured counts once work begins', { ...physical, status: 'not-started', percentComplete: 0, physicalPercent: 33 }, { status: 'in-progress' }, {}, { percentComplete: 33, remainingDurationHours: 20 }],
  ['which comes back with its type', { physicalPercent: 33 }, physical, {}, { percentComplete: 33, remainingDurationHours: 20 }],
])('%s', (_, special, edit, ofCrew, result) => {
  // A row that does not name sandLeft demands that all 9 of the sand are still to come. Otherwise
  // the sand follows the percentage: 75 percent leaves 9 × 0.25 = 2.25, and 60 percent leaves 3.6.
  // Hours work likewise, as 75 percent of 40 leaves 10. An original duration of 10 with 20 left
  // would give minus 100 percent, which is held at 0.
  expect(edited(special, edit, ofCrew)).toMatchObject({ sandLeft: 9, ...result });
});

describe('work that is done costs what its days cost', () => {
  // The price doubles on Thursday of the week below. Eight hours a day cost 24 × 10 up to
  // Wednesday and 16 × 20 after that, 560 in all. At 80 percent four days are done, so 240 + 160 =
  // 400 is spent and 160 is left.
  const dearer = exampleResource('crew', { pricePerUnit: 10, rates: [{ from: at('2026-03-12'), pricePerUnit: 20 }] });
  const week = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
  const days = ['2026-03-09', '2026-03-12', '2026-03-14'].map(at);
  // Periods put 8 units on Monday to Wednesday and 32 on Thursday and Friday. After four of the
  // five days, the first 8 and half of the 32 are done: 8 × 10 + 16 × 20 = 400 is spent, and the
  // other 16 units leave 320.
  const planned = [8, 32].map((qty, place) => ({ start: days[place], finish: days[place + 1], qty }));
  const costsAfter = (percentComplete: number, special: Partial<Assignment>) => {
    const crew = exampleAssignment('A', 'crew', { budgetQty: 40, remainingQty: 40, ...special });
    const project = exampleProject({ A: week }, [], { resources: [dearer], assignments: [crew] });
    // Planned costs are worked out from the prices by date unless the row brings a remaining cost
    // of its own, which has to reach the edit as it was entered. With 1000 entered, 80 percent
    // simply spends 800 of it.
    const before = special.remainingCost === undefined ? recalculateAssignmentCosts(project).schedule : project;
    const begun = { status: 'in-progress', actualStart: week.start, percentComplete } as const;
    const after = { ...before, activities: [{ ...before.activities[0], ...begun }] };
    const { actualCost, remainingCost } = withSettledProgress(before, after).assignments[0];
    return [actualCost, remainingCost];
  };

  test.each<[string, number, Partial<Assignment>, number[]]>([
    ['as planned', 80, {}, [400, 160]],
    // Of its units, most were planned for the days after the price rises.
    ['with a curve', 60, { curveId: 'std-back' }, [240, 320]],
    ['as planned by period', 80, { buckets: planned }, [400, 320]],
    ['at a price for the whole', 80, { remainingCost: 500 }, [400, 100]],
    ['but not at a cost that somebody has entered', 80, { remainingCost: 1000 }, [800, 200]],
  ])('%s', (_, percent, special, costs) => {
    expect(costsAfter(percent, special)).toEqual(costs);
  });

  test.each<[string, Partial<Assignment>, number]>([
    // Of the four days, one was dear.
    ['are priced with the others of these days', {}, 500],
    ['leave alone what was paid otherwise', { actualCost: 3000 }, 3100],
    [
      'leave alone what was paid until something changed',
      { workMarks: [{ date: at('2026-03-11'), qty: 24, cost: 300 }] },
      540,
    ],
  ])('hours that are corrected %s', (_, special, cost) => {
    // The work ran from Monday to Thursday, so 32 hours cost 24 × 10 + 8 × 20 = 400, which is just
    // what the crew has booked. That agreement is what lets corrected hours be priced by day
    // again.
    const done = { status: 'complete', actualStart: week.start, actualFinish: at('2026-03-12 17:00') } as const;
    const crew = exampleAssignment('A', 'crew', { actualQty: 32, actualCost: 400, ...special });
    const before = exampleProject({ A: done }, [], { resources: [dearer], assignments: [crew] });
    // The edit adds 8 hours at the average price so far, 12.5, hence 100. Spread over four days,
    // 40 hours cost 30 × 10 + 10 × 20 = 500. With the work mark, 24 units for 300 stay fixed, and
    // the other 16 fall on 11 and 12 March: 300 + 80 + 160 = 540.
    const typed = { ...crew, ...{ actualQty: 40, actualCost: crew.actualCost + 100 } };
    expect(withSettledProgress(before, { ...before, assignments: [typed] }).assignments[0].actualCost).toBe(cost);
  });
});

test('units and costs go along with the duration, until somebody gives other units', () => {
  const whole = exampleAssignment('A', 'crew', {
    budgetQty: 40,
    remainingQty: 40,
    budgetCost: 400,
    remainingCost: 400,
  });
  let project = exampleProject({ A: {} }, [], { resources, assignments: [whole] });
  const edit = (ofActivity: Partial<Activity>, ofCrew: Partial<Assignment> = {}) => {
    const activities = [{ ...project.activities[0], ...ofActivity }];
    const [crew] = project.assignments;
    // Each edit replaces the project that the next one starts from, so the order of the calls
    // below matters.
    project = withSettledProgress(project, { ...project, activities, assignments: [{ ...crew, ...ofCrew }] });
    const { actualQty, actualCost, remainingCost } = project.assignments[0];
    return [actualQty, actualCost, remainingCost];
  };
  expect(edit({ status: 'in-progress', percentComplete: 25 })).toEqual([10, 100, 300]);
  expect(edit({ remainingDurationHours: 20 })).toEqual([20, 200, 200]);
  expect(edit({ status: 'not-started', percentComplete: 0 })).toEqual([0, 0, 400]);
  edit({ status: 'in-progress', percentComplete: 50 });
  expect(edit({}, { actualCost: 260 })).toEqual([20, 260, 200]);
  // A cost typed by itself does not stop the units from going along. The next quarter adds 10
  // units and 100 to the 260 that was entered, which makes 360.
  expect(edit({ percentComplete: 75 })).toEqual([30, 360, 100]);
  // These 35 units no longer agree with 75 percent of 40, so the step to 80 percent books nothing
  // more.
  edit({}, { actualQty: 35 });
  expect(edit({ percentComplete: 80 })).toEqual([35, 360, 100]);
});

const amounts = (actualQty: number, remainingQty: number, actualCost: number, remainingCost: number) => {
  return { actualQty, remainingQty, actualCost, remainingCost };
};
/**
 * At 50 percent of 40 hours this is exactly the share that is due, so it counts as work that goes
 * along. The rows that use other amounts test where that stops.
 */
const half = amounts(20, 20, 200, 200);
const left = (remainingDurationHours: number) => ({ remainingDurationHours });
/**
 * This member joined when 20 hours were done and has 20 units for the 20 hours that remained. With
 * 10 hours left, half of that stretch is over, so 10 units are booked and not 75 percent of 20.
 */
const joined = { ...amounts(0, 20, 0, 200), doneBefore: { hours: 20, qty: 0, cost: 0 } };
const done = { status: 'complete', percentComplete: 100, remainingDurationHours: 0 } as const;
/**
 * The hours and the percentage agree, as 10 of 40 hours left is 75 percent. For work measured in
 * units such a percentage counts as a repetition of the hours, not as typed; 60 percent beside the
 * same hours would count as typed.
 */
const reopened = { status: 'in-progress', percentComplete: 75, remainingDurationHours: 10 } as const;

/** Of 40 hours, 20 are left before the edits. */
// biome-ignore format: a table
test.each<[string, Partial<Activity>, Partial<Assignment>, Partial<Activity>[], percentUnitsAndCost: number[]]>([
  ['entered units stay, though an estimate brings a percentage', units, amounts(4, 36, 40, 360), [{ percentComplete: 75, ...left(10) }], [10, 4, 40]],
  ['units that went along go on, and make the percentage', units, half, [left(10)], [75, 30, 300]],
  ['a percentage beside other hours is typed where these say another', units, half, [{ percentComplete: 60, ...left(10) }], [60, 24, 240]],
  ['another type books nothing', { ...units, ...left(40) }, half, [{ pctType: 'duration' }], [0, 20, 200]],
  ['work goes along that is measured physically', { ...physical, percentComplete: 10 }, half, [left(10)], [10, 30, 300]],
  ['what is still to be paid may have another price', {}, amounts(20, 20, 200, 240), [left(10)], [75, 30, 320]],
  ['so does a sum without units', {}, amounts(0, 0, 50, 50), [left(10)], [75, 0, 75]],
  ['so do credits', {}, amounts(0, -40, 0, -400), [left(10)], [75, -30, -300]],
  ['but not if it was entered', {}, amounts(0, 0, 60, 40), [left(10)], [75, 0, 60]],
  ['whoever joined midway goes along from there', {}, joined, [left(10)], [75, 10, 100]],
  ['also after a completion that is taken back', {}, joined, [done, reopened], [75, 10, 100]],
  ['but not after a new start', {}, joined, [{ status: 'not-started', percentComplete: 0, ...left(40) }, { ...reopened, percentComplete: 50, ...left(20) }], [50, 10, 100]],
  ['more to do leaves what is done, and that goes on', {}, half, [{ originalDurationHours: 60, ...left(40) }, left(20)], [66.67, 30, 300]],
  ['so does a duration that was corrected', {}, half, [{ originalDurationHours: 80 }, left(10)], [87.5, 30, 300]],
  ['so does more left than before', {}, half, [left(30), left(15)], [62.5, 30, 300]],
  ['also more than it was to take', {}, half, [left(60), left(30)], [25, 30, 300]],
  ['a percentage of units follows these', units, half, [left(30)], [50, 20, 200]],
  ['money without units stays as well', {}, amounts(0, 0, 50, 50), [left(30)], [25, 0, 50]],
  ['a lower percentage takes back its part', {}, half, [{ percentComplete: 25, ...left(30) }], [25, 10, 100]],
  ['also of what more left has kept', {}, half, [left(30), { percentComplete: 10, ...left(36) }], [10, 8, 80]],
  ['but gives nothing to whoever had left by then', {}, { ...amounts(20, 0, 200, 0), doneBefore: { hours: 20, qty: 20, cost: 200 } }, [{ percentComplete: 25, ...left(30) }], [25, 20, 200]],
])('%s', (_, special, ofCrew, edits, result) => {
  const activity = { status: 'in-progress', percentComplete: 50, remainingDurationHours: 20, ...special } as const;
  const assignments = [exampleAssignment('A', 'crew', { budgetQty: 40, ...ofCrew })];
  let project = exampleProject({ A: activity }, [], { resources, assignments });
  for (const edit of edits) {
    // Later edits must build on the settled project, since an edit that leaves more to do also
    // sets a new point to go on from. With 30 hours left the 20 units stay; at 15 left half of
    // that rest is done, so half of the remaining 20 units follow and make 30. Going back from 10
    // done hours to 4 instead keeps 20 × 4 / 10 = 8 units.
    project = withSettledProgress(project, { ...project, activities: [{ ...project.activities[0], ...edit }] });
  }
  const [{ percentComplete }, { actualQty, actualCost }] = [project.activities[0], project.assignments[0]];
  expect([percentComplete, actualQty, actualCost]).toEqual(result);
});

test('a typed percentage of units gives nothing back to whoever has left the crew', () => {
  // The leaver has 60 units done and none left. Together with the 20 still to come from the one
  // who joined, that makes 80 units, of which 60 are the 75 percent that the activity starts with.
  const leaver = { ...amounts(60, 0, 600, 0), doneBefore: { hours: 20, qty: 60, cost: 600 } };
  const assignments = [exampleAssignment('A', 'crew', leaver), exampleAssignment('A', 'crew', joined)];
  // Bookings are found by the ID of an assignment, so the two need different ones.
  assignments[1].id = 'joined';
  const activity = { ...units, status: 'in-progress', percentComplete: 75, ...left(20) } as const;
  const project = exampleProject({ A: activity }, [], { resources, assignments });
  const typed = (percentComplete: number) => {
    const activities = [{ ...project.activities[0], percentComplete }];
    return withSettledProgress(project, { ...project, activities }).assignments.map((one) => one.remainingQty);
  };
  // 90 percent of 80 units is 72, so the leaver keeps 60 and the other books 12, which leaves 8.
  // 50 percent is 40, less than the leaver alone has done, so both are put at half: 30 of 60 and
  // 10 of 20 are left.
  expect([typed(90), typed(50)]).toEqual([
    [0, 8],
    [30, 10],
  ]);
});

test('a level of effort still goes along after a run has stretched it, but not what was entered for it', () => {
  const assignments = [exampleAssignment('A', 'crew', half), exampleAssignment('A', 'sand', half)];
  const loe = { type: 'loe', status: 'in-progress', percentComplete: 50, ...left(20) } as const;
  const project = exampleProject({ A: loe }, [], { resources, assignments });
  const recorded = (before: Schedule, hours: number) =>
    withSettledProgress(before, { ...before, activities: [{ ...before.activities[0], ...left(hours) }] });
  const { activities, assignments: booked, ...rest } = recorded(project, 10);
  // After the first recording both assignments stand at 30 units for 30 hours. Giving the second
  // one 33 breaks that agreement on purpose, so that the run and the next recording have to pass
  // it over.
  const entered = { ...rest, activities, assignments: booked.with(1, { ...booked[1], actualQty: 33 }) };
  const stretched = [{ ...activities[0], originalDurationHours: 70, ...left(40) }];
  // The run lengthens the duration to 70 hours with 40 left, and withWorkGoingOn has to carry the
  // link between crew and hours across that change. With 20 hours left, 50 are done at one unit an
  // hour, so the crew has 50 while the entered 33 stays.
  const after = recorded(withWorkGoingOn(entered, { ...entered, activities: stretched }), 20);
  expect(after.assignments.map(({ actualQty }) => actualQty)).toEqual([50, 33]);
});

/**
 * 13 of 39 hours are done, which is 33.33 percent but stored as 33. The 13 units must still count
 * as going along, so that 75 percent books 39 × 0.75 = 29.25.
 */
const thirdLeftToRound = { percentComplete: 33, originalDurationHours: 39, remainingDurationHours: 26 };

// biome-ignore format: a table
test.each<[string, Partial<Activity>, Partial<Assignment>, number]>([
  ['actuals stay, also those of a percentage that is passed while another is typed', {}, { actualQty: 2.8, remainingQty: 37.2 }, 2.8],
  ['work goes along whose percentage a file has rounded', thirdLeftToRound, { actualQty: 13, remainingQty: 26 }, 29.25],
  ['so does work whose rest has another price', {}, { actualQty: 20, remainingQty: 20, actualCost: 200, remainingCost: 240 }, 30],
])('%s', (_, special, amounts, actualQty) => {
  const half = { status: 'in-progress', percentComplete: 50, remainingDurationHours: 20, ...special } as const;
  const assignments = [exampleAssignment('A', 'crew', { budgetQty: 40, remainingQty: 40, ...amounts })];
  const begun = exampleProject({ A: half }, [], { resources, assignments });
  let typed = begun;
  // Typing passes through 7 on its way to 75. Seven percent of 40 units is 2.8, just what the
  // first row has booked, so for a moment entered units look as if they went along.
  for (const percentComplete of [7, 75]) {
    const activities = [{ ...typed.activities[0], percentComplete }];
    // The project from before the first key is passed each time, so agreement is judged against
    // its 50 percent and not against the percentage of the last key. Without it, the 2.8 units
    // would be taken along to 30.
    typed = withSettledProgress(typed, { ...typed, activities }, begun);
  }
  expect(typed.assignments[0].actualQty).toBe(actualQty);
});

describe('work that is planned by period', () => {
  const month = (start: string, finish: string, qty: number) => ({ start: at(start), finish: at(finish), qty });
  const buckets = [month('2026-03-01', '2026-04-01', 200), month('2026-04-01', '2026-05-01', 100)];
  const amounts = { budgetQty: 300, remainingQty: 300, budgetCost: 3000, remainingCost: 3000 };
  const assignments = [exampleAssignment('A', 'crew', { ...amounts, buckets, bucketsFrom: at('2026-03-09 08:00') })];
  // 17 days in March, then 13 in April.
  const begun = exampleProject({ A: { hours: 240 } }, [], { resources, assignments });
  const recorded = (project: Schedule, remainingDurationHours: number) => {
    const progress = { status: 'in-progress', actualStart: at('2026-03-09 08:00'), remainingDurationHours } as const;
    return withSettledProgress(project, { ...project, activities: [{ ...project.activities[0], ...progress }] });
  };

  test('is done as far as its activity has come, and the rest stays where it was planned', () => {
    // The 17 days in March take 136 of the 240 hours, so 104 left means that March is over. All
    // its 200 units are done, although 136 hours are less than 57 percent of the duration.
    const afterMarch = recorded(begun, 104);
    expect(afterMarch.assignments[0]).toMatchObject({
      ...{ actualQty: 200, actualCost: 2000, remainingQty: 100, remainingCost: 1000 },
      buckets: [buckets[1]],
      bucketsFrom: at('2026-04-01 08:00'),
    });
    // Half of the 104 hours in April brings half of its 100 units.
    expect(recorded(afterMarch, 52).assignments[0]).toMatchObject({ actualQty: 250, remainingQty: 50 });
    const [longer] = recorded(afterMarch, 240).assignments;
    expect(longer, 'more is left').toMatchObject({ actualQty: 200, remainingQty: 100, buckets: [buckets[1]] });
    // A percentage of 0 has to restore the periods and their starting day as well as the amounts,
    // since those of March were dropped when it was done.
    const undone = { ...afterMarch.activities[0], percentComplete: 0 };
    const { assignments } = withSettledProgress(afterMarch, { ...afterMarch, activities: [undone] });
    expect(assignments[0], 'taken back').toMatchObject({ ...begun.assignments[0] });
  });

  test('is done where its plan has moved to', () => {
    const moved = { ...begun, dataDate: at('2026-05-04 08:00') };
    // The work starts eight weeks later than planned, on 4 May. By 1 June 20 days of 8 hours are
    // done, and the whole first period of 200 units counts as done with them, although it had 17
    // days in its old place.
    const progress = { status: 'in-progress', actualStart: moved.dataDate, remainingDurationHours: 240 - 160 } as const;
    const after = { ...moved, dataDate: at('2026-06-01 08:00'), activities: [{ ...begun.activities[0], ...progress }] };
    expect(withSettledProgress(moved, after).assignments[0]).toMatchObject({ actualQty: 200, remainingQty: 100 });
  });

  test('is done too where more is left than its activity was to take', () => {
    // With 280 hours left of 240, the hours done are minus 40. The 60 units booked at that point
    // are a base to which the plan is added.
    const amounts = { actualQty: 60, doneBefore: { hours: -40, qty: 60, cost: 600 } };
    // The assignments are left out here so that this step books nothing; the next line puts them
    // back with their base.
    const longer = recorded({ ...begun, assignments: [] }, 280);
    const planned = { ...longer, assignments: [{ ...begun.assignments[0], ...amounts }] };
    const afterMarch = recorded(planned, 280 - 136);
    // March takes 136 hours here too, and its 200 units come on top of the 60.
    expect(afterMarch.assignments[0]).toMatchObject({ actualQty: 260, remainingQty: 100 });
    const undone = { ...begun.activities[0], percentComplete: 0 };
    const { assignments } = withSettledProgress(planned, { ...planned, activities: [undone] });
    // Taking all of it back returns the base as well, so 300 planned and 60 booked units make 360
    // to do.
    expect(assignments[0], 'taken back').toMatchObject({ actualQty: 0, remainingQty: 360 });
  });

  test('stays as it is once somebody has entered other units', () => {
    const entered = { ...begun, assignments: [{ ...begun.assignments[0], actualQty: 30 }] };
    // The 30 units were entered before the work began, so nothing goes along. The very same array
    // must come back, which shows that no assignment was rebuilt.
    expect(recorded(entered, 104).assignments).toBe(entered.assignments);
  });
});

test('what the use of a resource costs is spent once its work begins, and comes back when that is undone', () => {
  const resources = [exampleResource('mason', { pricePerUnit: 50, costPerUse: 500 })];
  // The cost is 80 units at 50 plus 500 for the use, 4500 in all. The 500 does not grow with the
  // units and has to be told apart from them.
  const work = { budgetQty: 80, remainingQty: 80, budgetCost: 4500, remainingCost: 4500 };
  const planned = exampleProject({ A: { hours: 80 } }, [], {
    resources,
    assignments: [exampleAssignment('A', 'mason', work)],
  });
  const costs: number[][] = [];
  let project = planned;
  for (const patch of [
    { status: 'in-progress', actualStart: at('2026-03-02 08:00') },
    { remainingDurationHours: 40 },
    { remainingDurationHours: 60 },
    { status: 'complete', remainingDurationHours: 0 },
    { status: 'not-started', actualStart: null, remainingDurationHours: 80, percentComplete: 0 },
  ] as const) {
    // Each patch acts on the settled result of the one before, so taking back the start at the end
    // must undo all the earlier bookings.
    project = withSettledProgress(project, patchActivity(project, 'id-A', patch));
    costs.push(project.assignments.flatMap(({ actualCost, remainingCost }) => [actualCost, remainingCost]));
  }
  // Beginning spends the 500 alone. Half of the hours adds 40 × 50 = 2000, and more hours left
  // than before changes no cost. Completion spends the rest, and work that has not begun after all
  // gets the use back too.
  expect(costs).toEqual([
    [500, 4000],
    [2500, 2000],
    [2500, 2000],
    [4500, 0],
    [0, 4500],
  ]);
});
