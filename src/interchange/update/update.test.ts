/*
 * Takes newer issues of a project into the open one and checks what stays, what follows the file
 * and what goes. The first tests build small schedules by hand, with ids that differ between the
 * two sides, so that records have to be found again by other signs. Later ones read tables of an
 * XER file and compare what is written after the update with what the file would hold if the edits
 * had been made in it. The last ones deal with tasks that are numbered by row, with work that was
 * added here, and with baselines from a file.
 */
import { describe, expect, test } from 'vitest';
import { makeId } from '../../basics/ids';
import { resultOf } from '../../basics/steps';
import { standardCalendar } from '../../core/calendar/calendar';
import {
  changeCodeValue,
  deleteCodeType,
  renameCodeType,
  withCodeTypeEdit,
  withProjectCodeEdit,
  withResourceCodeEdit,
} from '../../core/edits/code-type-edits';
import { expensesOfAccount, recodeCostAccount } from '../../core/edits/cost-accounts';
import { withRegisterText } from '../../core/edits/registers';
import { withSettledProgress } from '../../core/edits/settled-progress';
import { stepsChange } from '../../core/edits/steps';
import type { Activity } from '../../core/schedule/activity';
import { agreedOn } from '../../core/schedule/baselines';
import { counterparts, isIssueOf, movedLinks } from '../../core/schedule/counterparts';
import {
  at,
  exampleAssignment,
  exampleBaseline,
  exampleProject,
  exampleResource,
} from '../../core/schedule/example-project.fixture';
import { userFieldsInUse } from '../../core/schedule/names-in-use';
import { rowsUnder } from '../../core/schedule/outline';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule, XerRow, XerTables } from '../../core/schedule/schedule';
import { applyEditedFields, editedFieldsOf } from '../../core/tasks/project/custom-fields';
import { readMspXml } from '../mspdi/read-schedule';
import { writeMspXml } from '../mspdi/write-schedule';
import { exampleTables } from '../xer/example-file.fixture';
import { openXerFile, readXerSchedule } from '../xer/read-schedule';
import { exportXer } from '../xer/write-schedule';
import { assignBaselineByCode } from './baseline-from-file';
import { withCarriedOver } from './carry-over';
import { compareSchedulesInSteps } from './compare-schedules';
import { summarizeScheduleUpdate } from './summary';

/**
 * Midnights in March 2026. Months count from zero in Date.UTC, so 2 is March, and march(2, 6)
 * starts on the 2nd and finishes at the beginning of the 6th.
 */
const march = (start: number, finish: number) => ({
  start: Date.UTC(2026, 2, start),
  finish: Date.UTC(2026, 2, finish),
});
/**
 * One root element whose code and name stay the same whatever its id, so that w1 here and w2 in a
 * file can be known as the same element.
 */
const wbs = (id: string) => [{ id, parentId: null, code: 'CIV', name: 'Civil', seq: 0 }];

/** A later issue from another database: its records have other ids. */
function reissued(activities: Record<string, Partial<Activity>>, rest: Partial<Schedule> = {}): Schedule {
  // The id comes before the special fields, so a test can still give an activity an id of its own.
  const entries = Object.entries(activities).map(([code, special]) => [code, { id: `new-${code}`, ...special }]);
  // The rest comes last and replaces the project id or the elements where a test needs others.
  return exampleProject(Object.fromEntries(entries), [], { projectId: '2', wbs: wbs('w2'), ...rest });
}

// Zone was called Area and then Region, and only Region stands in the newer issue. Its value S
// must therefore arrive under Zone in place of N. The list of types must have exactly one entry,
// so a second type named Region beside Zone would fail the test.
test('a code type that was renamed twice is known by the name that P6 has got in between', () => {
  const values = [{ value: 'N' }];
  const codeTypes = [{ name: 'Zone', formerNames: ['Area', 'Region'], nameInFile: 'Area', values }];
  const open = exampleProject({ A: { codes: { Zone: 'N' } } }, [], { codeTypes });
  const newer = reissued({ A: { codes: { Region: 'S' } } }, { codeTypes: [{ name: 'Region', values }] });
  const updated = withCarriedOver(open, newer);
  expect(updated.activities[0].codes).toEqual({ Zone: 'S' });
  expect(updated.codeTypes).toMatchObject([{ name: 'Zone', formerNames: ['Area', 'Region'] }]);
});

// The open project has the code EX and the activities A and B, named Activity A and Activity B. An
// equal project code suffices only with a common activity. Under another code, names must agree: A
// has kept its name in the second case, whereas equal IDs with other names, as in the third, could
// be those of any project that counts alike.
test.each([
  ['of the same code', { A: 'Dig', B: 'Pour' }, 'EX', true],
  ['with half of the names', { A: 'Activity A', B: 'Pour', C: 'Cure' }, 'OTHER', true],
  ['with the Activity IDs alone', { A: 'Dig', B: 'Pour' }, 'OTHER', false],
  ['of the same names', { C: 'Activity A' }, 'OTHER', true],
  ['without a common activity', { C: 'Cure' }, 'EX', false],
])('a file %s is or is not an issue of the project', (_, names, projectCode, isIssue) => {
  const tasks = Object.entries(names).map(([code, name]) => [code, { name }]);
  const file = exampleProject(Object.fromEntries(tasks), [], { projectCode });
  expect(isIssueOf(exampleProject({ A: {}, B: {} }), file)).toBe(isIssue);
});

// B finishes on the 15th instead of the 20th, which is -5 days, and as it was the last to finish,
// the project moves by -5 too. A finishes 3 days later and starts at noon of the 3rd instead of
// midnight of the 2nd, hence 1.5. C has only progressed and Off counts again. D has another name
// and no start, and neither is told as a change.
test('the summary lists what came, went, moved, progressed and counts again', () => {
  const off = { ...march(2, 3), inactive: true };
  const open = exampleProject({ A: march(2, 6), B: march(9, 20), C: march(2, 3), D: march(2, 3), Off: off, Gone: {} });
  const imported = reissued({
    A: { ...march(2, 9), start: at('2026-03-03 12:00') },
    B: march(9, 15),
    C: { ...march(2, 3), percentComplete: 10 },
    D: { ...march(2, 3), start: null, name: 'Renamed' },
    Off: march(2, 3),
    New: {},
  });
  // No counterparts are passed, so the summary finds them itself although the ids differ.
  const summary = summarizeScheduleUpdate(open, imported);
  expect(summary).toMatchObject({ added: [{ code: 'New' }], removed: [{ code: 'Gone' }], finishShiftDays: -5 });
  expect(
    summary.changed.map(({ code, startShiftDays, finishShiftDays }) => [code, startShiftDays, finishShiftDays]),
  ).toEqual([
    ['B', 0, -5],
    ['A', 1.5, 3],
    ['C', 0, 0],
    ['Off', 0, 0],
  ]);
  // Only Off has changed between inactive and active; where nothing turned, the field is absent.
  expect(summary.changed.map(({ becomes }) => becomes)).toEqual([undefined, undefined, undefined, 'active']);
});

// The project has two activities, and the file knows just one of them, under another id. So
// whatever refers to an activity, an element or a source of funding must either be pointed to the
// new id, lose the reference, or go along with what it belonged to.
test('an update keeps what the file cannot hold, on the same activities', () => {
  const actuals = { pct: 10, actualCost: 1, actualUnits: 1 };
  // Gone has the plain id 1, which also occurs in the closed month, a risk, a document and an
  // expense. This shows what becomes of references to a deleted activity in each of these places.
  const open = exampleProject({ A: { baselineStart: 1, baselineFinish: 2 }, Gone: { id: '1' } }, [], {
    wbs: wbs('w1'),
    eps: ['Energy'],
    baselines: [exampleBaseline({ A: [1, 2] })],
    baselineInfo: { name: 'Tender', dataDate: null, assignedAt: '', matched: 2, missing: 0 },
    periods: [{ id: 'p', date: 0, name: 'March', actuals: { 'id-A': actuals, 1: actuals } }],
    registers: {
      risks: [
        { id: 'r1', activityId: 'id-A', values: {} },
        { id: 'r2', activityId: '1', values: {} },
      ],
      documents: [{ id: 'd', activityId: null, values: {}, links: { activities: ['1', 'id-A'], wbs: ['w1'] } }],
      expenses: [
        { id: 'old', activityId: 'id-A', values: {} },
        { id: 'fee', activityId: null, values: {} },
        { id: 'gone', activityId: '1', values: {} },
      ],
    },
    fundingSources: [
      { id: 's', parentId: null, name: 'Bank' },
      { id: '7', parentId: 's', name: 'Loan' },
    ],
    udfDefs: [
      { name: 'Twice', type: 'number', formula: '2' },
      { name: 'Own', type: 'text' },
    ],
    funding: [
      { id: 'f1', wbsId: null, sourceId: 's', amount: 1 },
      { id: 'f2', wbsId: 'w1', sourceId: '7', amount: 2 },
    ],
    scheduleOptions: { autoSchedule: true, floatPaths: { endActivityId: 'id-A' } },
    sourceXer: {},
    p6Source: { connectionId: 'c', kind: 'eppm' },
  });
  // The file gives the id 7 to the source Bank, which is s in the open project, where 7 is the
  // Loan. Taking equal ids for equal records would book the money of the one to the other.
  const imported = reissued(
    { A: { baselineStart: 5, baselineFinish: 6 }, New: { baselineStart: 5 } },
    {
      registers: { expenses: [{ id: 'new', activityId: 'new-A', values: {} }] },
      udfDefs: [{ name: 'Twice', type: 'cost' }],
      fundingSources: [{ id: '7', parentId: null, name: 'Bank' }],
      funding: [{ id: 'f3', wbsId: null, sourceId: '7', amount: 3 }],
    },
  );
  // Bank is known by its name and takes the id 7. The Loan has to give that up, becomes 7-2 and
  // hangs below the new 7, and its funding f2 follows to 7-2 and w2. The risk of the deleted
  // activity stays without an activity and the document loses that link, but the expense goes. The
  // baseline matches A and misses New, so one of each is counted.
  const updated = withCarriedOver(open, imported);
  expect(updated).toMatchObject({
    projectId: '2',
    eps: ['Energy'],
    baselines: [{ name: 'Tender', ids: { 'new-A': 'A' } }],
    baselineInfo: { name: 'Tender', matched: 1, missing: 1 },
    activities: [{ baselineStart: 1, baselineFinish: 2 }, { baselineStart: null }],
    registers: {
      risks: [{ activityId: 'new-A' }, { activityId: null }],
      documents: [{ links: { activities: ['new-A'], wbs: ['w2'] } }],
      expenses: [{ id: 'new' }, { id: 'fee' }],
    },
    udfDefs: [{ type: 'cost', formula: '2' }, { name: 'Own' }],
    fundingSources: [
      { id: '7', name: 'Bank' },
      { id: '7-2', parentId: '7', name: 'Loan' },
    ],
    funding: [{ id: 'f3' }, { id: 'f2', wbsId: 'w2', sourceId: '7-2' }],
    scheduleOptions: { autoSchedule: true, floatPaths: { endActivityId: 'new-A' } },
  });
  // What a closed month says of a deleted activity stays under the old id, while that of A moves
  // to the new one.
  expect(updated.periods![0].actuals).toEqual({ 'new-A': actuals, 1: actuals });
  // Neither the tables of the earlier file nor the link to the P6 connection passes over to the
  // updated project.
  expect([updated.sourceXer, updated.p6Source]).toEqual([undefined, undefined]);
});

// Ids of assignments and expenses are keys inside the actuals of a period. When a file deals them
// out anew, the keys must follow the records, or the hours of one person would be read as those of
// another.
test('a closed month keeps what was done by whom, whatever ids another database gives', () => {
  const crews = [exampleResource('mason'), exampleResource('fitter')];
  const bill = (id: string, activityId: string, item: string) => ({ id, activityId, values: { 'Expense Item': item } });
  const done = { units: 8, cost: 80 };
  const asStored = { pct: 20, actualCost: 100, actualUnits: 8 };
  const sums = { pct: 10, actualCost: 100, actualUnits: 8, earned: { units: 4, cost: 40 }, asStored };
  // The mason works on A as 1, the fitter on B as 2 and on C as 6. Crane is expense 3 on A, and
  // Permit is 4 on C. The sums of an activity have no such keys and must come through untouched.
  const open = exampleProject({ A: {}, B: {}, C: {} }, [], {
    resources: crews,
    assignments: [
      { ...exampleAssignment('A', 'mason'), id: '1' },
      { ...exampleAssignment('B', 'fitter'), id: '2' },
      { ...exampleAssignment('C', 'fitter'), id: '6' },
    ],
    registers: { expenses: [bill('3', 'id-A', 'Crane'), bill('4', 'id-C', 'Permit')] },
    periods: [
      {
        id: 'p',
        date: 0,
        name: 'March',
        actuals: {
          'id-A': { ...sums, assignments: { 1: done }, expenses: { 3: 20 } },
          'id-B': { ...sums, assignments: { 2: done }, expenses: {} },
          'id-C': { ...sums, assignments: { 6: done }, expenses: { 4: 100 } },
        },
      },
    ],
  });
  // The same ids now mean other things: 2 is the mason on A, 1 is the mason on B, and 4 is Crane
  // instead of Permit. So the 8 units of the mason on A must move from 1 to 2, Crane from 3 to 4
  // and Permit from 4 to 5.
  const imported = reissued(
    { A: {}, B: {}, C: {} },
    {
      resources: crews,
      assignments: [
        { ...exampleAssignment('B', 'mason'), id: '1', activityId: 'new-B' },
        { ...exampleAssignment('A', 'mason'), id: '2', activityId: 'new-A' },
        { ...exampleAssignment('C', 'mason'), id: '6', activityId: 'new-C' },
      ],
      registers: {
        expenses: [bill('4', 'new-A', 'Crane'), bill('5', 'new-C', 'Permit')],
      },
    },
  );
  expect(withCarriedOver(open, imported).periods![0].actuals).toEqual({
    'new-A': { ...sums, assignments: { 2: done }, expenses: { 4: 20 } },
    // The fitter is gone from the file, where somebody else has his id.
    'new-B': { ...sums, assignments: { '2-2': done }, expenses: {} },
    'new-C': { ...sums, assignments: { 6: done }, expenses: { 5: 100 } },
  });
});

describe('an update keeps what was said here of an activity', () => {
  // These fields fall into two groups when a Microsoft Project file comes in: codes, user fields,
  // steps, notes and the timeline flag stay, but the last four follow the file even where it says
  // nothing. An XER file draws the line elsewhere, so both tests share this activity.
  const mine: Partial<Activity> = {
    codes: { Zone: 'North', Phase: '1' },
    userFields: { Crew: 'B' },
    steps: [{ id: 's', name: 'Pour', weight: 1, pct: 50 }],
    deadline: 9,
    notes: 'Ask first',
    onTimeline: true,
    seq: 4,
    resumeDate: 12,
    splits: [{ at: 8, gap: 8 }],
  };
  const named = (...names: string[]) => names.map((name) => ({ name, values: [] }));
  const resource = { id: 'r', code: 'R', name: 'Crane', type: 'labor', unit: 'h', pricePerUnit: 1 } as const;
  // What a resource has here and the Microsoft Project file leaves unsaid. The type is equipment
  // here and labor in the file, and it is the one of here that has to stay.
  const onlyInP6: Partial<Resource> = {
    type: 'equipment',
    shiftId: 'night',
    rates: [{ from: 5, pricePerUnit: 9 }],
    prices: [1, 2, 0, 0, 0],
    notLeveled: true,
  };
  const noCost = { budgetCost: 0, actualCost: 0, remainingCost: 0 };
  const lift = { activityId: 'id-A', budgetQty: 0, actualQty: 0, remainingQty: 0, ...noCost };
  // Two assignments on the same activity: one of the crane with a role and a curve, and one of a
  // role alone, without a resource. The second can never be matched by its resource.
  const open = exampleProject({ A: mine }, [], {
    codeTypes: named('Zone', 'Phase'),
    udfDefs: [{ name: 'Crew', type: 'text' }],
    resources: [{ ...resource, codes: { Depot: 'East' }, ...onlyInP6 }],
    shifts: [{ id: 'night', name: 'Night', periods: [] }],
    roles: [{ id: 'op', code: 'OP', name: 'Operator', pricePerUnit: 2 }],
    assignments: [
      { ...lift, id: '1', resourceId: 'r', roleId: 'op', curveId: 'early' },
      { ...lift, id: '2', resourceId: '', roleId: 'op' },
    ],
  });

  test('and what a file from Microsoft Project has no place for', () => {
    // The crane comes back under another id and with the price 3, and its work has the id 2, which
    // is that of the role's assignment in the open project.
    const imported = reissued(
      { A: { name: 'Activity A' } },
      {
        sourceFormat: 'mspdi',
        resources: [{ ...resource, id: 'new', pricePerUnit: 3 }],
        assignments: [{ ...lift, id: '2', activityId: 'new-A', resourceId: 'new', budgetQty: 5 }],
      },
    );
    const { activities, codeTypes, resources, assignments, shifts } = withCarriedOver(open, imported);
    const { deadline, seq, resumeDate, splits, ...kept } = mine;
    expect(activities[0]).toMatchObject(kept);
    // A Microsoft Project file can state these itself, so their absence means that they are gone,
    // and the values of here must not return.
    const told = ['deadline', 'seq', 'resumeDate', 'splits'] as const;
    expect(told.filter((field) => activities[0][field] !== undefined)).toEqual([]);
    expect([codeTypes, shifts]).toEqual([open.codeTypes, open.shifts]);
    // The price of the file replaces the first of the five, which was 1 like pricePerUnit before.
    // The second price, 2, has no place in the file and stays.
    const prices = [3, 2, 0, 0, 0];
    expect(resources[0]).toMatchObject({ codes: { Depot: 'East' }, ...onlyInP6, pricePerUnit: 3, prices });
    // The work of the crane takes the id 2 and the 5 units from the file, and keeps its role and
    // curve. The assignment of the role alone is missing from the file but is kept, and as its id
    // is taken now, it becomes 2-2.
    expect(assignments).toMatchObject([
      { id: '2', resourceId: 'new', roleId: 'op', curveId: 'early', budgetQty: 5 },
      { id: '2-2', activityId: 'new-A', resourceId: '', roleId: 'op' },
    ]);
  });

  test.each([
    ['by the hour', { costPerUse: 30 }, { pricePerUnit: 5, costPerUse: 30 }],
    ['for each use', { pricePerUnit: 7 }, { pricePerUnit: 7, costPerUse: 20 }],
  ])('and what people cost %s where Microsoft Project has no price for that', (_, inFile, expected) => {
    // The file has either an hourly price or a price for each use, and the other one is 0 or
    // absent. Such a gap must not wipe out what was entered: with 30 for each use in the file, the
    // 5 by the hour stays, and with 7 by the hour, the 20 for each use stays. Overtime and dated
    // rates are kept in both cases.
    const priced = { pricePerUnit: 5, overtimeRate: 8, costPerUse: 20, rates: [{ from: 5, pricePerUnit: 9 }] };
    const here = exampleProject({ A: {} }, [], { resources: [{ ...resource, ...priced }] });
    const resources = [{ ...resource, id: 'new', pricePerUnit: 0, ...inFile }];
    const updated = withCarriedOver(here, reissued({ A: {} }, { sourceFormat: 'mspdi', resources }));
    expect(updated.resources).toEqual([{ ...resource, ...priced, id: 'new', ...expected }]);
  });

  test('and what Microsoft Project knows only by its row or by the nearest that it has', () => {
    const task = { mspUid: 5, constraint: { type: 'start-on', date: 7 } } as const;
    // Microsoft Project has start-on for what is a mandatory start here. Both have the date 7, so
    // the file says nothing new and the stricter constraint of here must survive, as must the
    // type.
    const entered: Partial<Activity> = { ...task, type: 'loe', constraint: { type: 'mandatory-start', date: 7 } };
    const project = { sourceFormat: 'mspdi' } as const;
    // The row numbers 5 and 6 tie these to T4 and T5 of the file. T3 is a code made from the row,
    // so it gives way to T4, whereas A-1 was typed in and stays although the file says T5.
    const held = exampleProject({ T3: { ...entered, notes: 'Mine' }, 'A-1': { ...entered, mspUid: 6 } }, [], project);
    const inserted = exampleProject({ T4: { ...task, name: 'Renamed' }, T5: { ...task, mspUid: 6 } }, [], project);
    expect(withCarriedOver(held, inserted).activities).toMatchObject([
      { ...entered, code: 'T4', name: 'Renamed', notes: 'Mine' },
      { ...entered, code: 'A-1', mspUid: 6 },
    ]);
    // With the date 8 instead of 7 the constraint was really changed in the file, so it is taken
    // whole, with the type start-on.
    const moved = exampleProject({ T3: { mspUid: 5, constraint: { type: 'start-on', date: 8 } } }, [], project);
    expect(withCarriedOver(held, moved).activities[0].constraint).toEqual({ type: 'start-on', date: 8 });
  });

  // The duration goes out as the 56 hours that remain, so 56 coming back for A means that nobody
  // has changed it, and the planned 40 stay. B comes back with 64, which is a change. C has 56 but
  // has begun, so there too the hours of the file hold for both durations.
  test('and how long work was to take that goes out with what remains of it, until that changes or begins', () => {
    const lasting = (hours: number) => ({ originalDurationHours: hours, remainingDurationHours: hours });
    const held = { originalDurationHours: 40, remainingDurationHours: 56 };
    const inFile = { A: lasting(56), B: lasting(64), C: { ...lasting(56), status: 'in-progress' } } as const;
    const imported = exampleProject(inFile, [], { sourceFormat: 'mspdi' });
    const { activities } = withCarriedOver(exampleProject({ A: held, B: held, C: held }), imported);
    expect(activities).toMatchObject([held, lasting(64), lasting(56)]);
  });

  test('and the budget of work that goes out with what remains of it', () => {
    const crew = exampleResource('crew');
    // The work was planned with 40 hours for 400 and now has 80 left, over a duration that has
    // grown from 40 to 80 in the same way.
    const work = { ...exampleAssignment('A', 'crew', { budgetQty: 40, remainingQty: 80 }), budgetCost: 400 };
    const lasting = { originalDurationHours: 40, remainingDurationHours: 80 };
    const planned = exampleProject({ A: lasting }, [], { sourceFormat: 'xer', resources: [crew], assignments: [work] });
    const file = writeMspXml(planned);
    // The file carries the remaining 80 hours, at one unit over 80 hours of duration. The planned
    // 40 are lost in it, which is why the update has to bring them back. The s flag lets the dot
    // run across line breaks between the two elements.
    expect(file).toMatch(/<Units>1<.*?<Work>PT80H0M0S</s);
    const { activities, assignments } = withCarriedOver(planned, readMspXml(file));
    expect([activities, assignments]).toMatchObject([
      [lasting],
      [{ budgetQty: 40, remainingQty: 80, budgetCost: 400 }],
    ]);
  });

  test('and how far the steps have come that were entered here', () => {
    const steps = [{ id: 's', name: 'Pour', weight: 1, pct: 40 }];
    const begun = { status: 'in-progress', percentComplete: 50 } as const;
    // The progress of A is measured physically and comes from its steps, 40 percent. The file says
    // 50 while the work is still under way, so the 40 of the steps stays. B is complete in the
    // file, and that outweighs its steps at 40.
    const held = exampleProject({ A: { ...begun, percentComplete: 40, pctType: 'physical', steps }, B: { steps } });
    const imported = exampleProject({ A: begun, B: { status: 'complete', percentComplete: 100 } });
    const { activities } = withCarriedOver(held, { ...imported, sourceFormat: 'mspdi' });
    expect(activities.map(({ percentComplete }) => percentComplete)).toEqual([40, 100]);
  });

  test('and what an XER file has no place for, or no code type', () => {
    // This file has a code type Phase with the value 2 and none named Zone. Phase therefore
    // follows the file, and Zone stays as something of here.
    const fromP6 = { codes: { Phase: '2' }, notebook: { Notes: 'Ask first' } };
    const imported = reissued({ A: fromP6 }, { sourceFormat: 'xer', codeTypes: named('Phase') });
    const { activities, codeTypes } = withCarriedOver(open, imported);
    expect(activities[0]).toMatchObject({
      codes: { Zone: 'North', Phase: '2' },
      userFields: { Crew: 'B' },
      steps: mine.steps,
      deadline: 9,
      seq: 4,
      resumeDate: 12,
      splits: mine.splits,
    });
    // The same text comes back as a notebook topic, so the plain note is not kept beside it.
    expect(activities[0].notes).toBeUndefined();
    // Types of the file come first, and those that exist only here are put after them.
    expect(codeTypes).toEqual(named('Phase', 'Zone'));
  });
});

describe('an update of a project from P6', () => {
  // The destructuring serves to leave out five tables, so that the bare file has no budget
  // changes, funding, spending plan, project codes or expenses.
  const { BUDGCHNG, PROJFUND, WBSBUDG, PROJPCAT, PROJCOST, ...withoutLists } = exampleTables;
  // The date by which the project must finish is added for the full file only, so the bare one
  // also lacks that.
  const PROJECT = [{ ...exampleTables.PROJECT[0], plan_end_date: '2026-04-01 00:00' }];
  const full = readXerSchedule({ ...exampleTables, PROJECT });
  const bare = readXerSchedule(withoutLists);
  const lists = (s: Schedule) => [
    s.budgetChanges,
    s.funding,
    s.spendingPlan,
    s.projectCodes,
    s.registers?.expenses,
    s.mustFinishBy,
  ];

  // The lists stood in the file that the open project came from and are missing from the newer
  // one, so they were emptied in P6. Funding of a single element and the risks stay, because a
  // file would not have held them in the first place and its silence says nothing.
  test('empties what the newer file has emptied, but for what no file holds', () => {
    const ofNode = { id: 'f', wbsId: '101', sourceId: '1', amount: 2 };
    const risks = [{ id: 'r', activityId: null, values: {} }];
    const open = { ...full, funding: [...full.funding!, ofNode], registers: { ...full.registers, risks } };
    const updated = withCarriedOver(open, bare);
    expect(lists(updated)).toEqual([undefined, [ofNode], undefined, undefined, undefined, undefined]);
    expect(updated.registers).toEqual({ risks });
  });

  // An empty list in the newer file is a deletion only if the older file had that list and the
  // newer one could hold it. In the first case the tables of the older file lack the lists, so
  // they were entered here. In the second the import is no XER file and has no place for them.
  test.each<[string, Schedule, Schedule]>([
    ['what was entered here and stood in neither file', { ...full, sourceXer: withoutLists }, bare],
    ['what an XML file cannot hold', full, { ...bare, sourceXer: null, sourceFormat: 'mspdi' }],
  ])('keeps %s', (_, open, imported) => {
    expect(lists(withCarriedOver(open, imported))).toEqual(lists(full));
  });

  describe('follows P6 in steps and notebooks that P6 has changed, and keeps what was entered here', () => {
    /** Another issue of the file: the steps of its first activity by name and progress, and its notes on the scope. */
    const issue = (steps: Record<string, number>, scope: string, idsFrom = 80) => {
      // The numbers of the steps start from a given value, so a test can have the same steps under
      // ids of another database. The task 1000 is the first activity.
      const TASKPROC = Object.entries(steps).map(([proc_name, pct], place) => ({
        proc_id: String(idsFrom + place),
        task_id: '1000',
        proc_name,
        complete_pct: String(pct),
      }));
      const TASKMEMO = [{ memo_id: '90', task_id: '1000', memo_type_id: '70', task_memo: scope }];
      return readXerSchedule({ ...exampleTables, TASKPROC, TASKMEMO });
    };
    const before = issue({ Drive: 0, Cut: 0 }, 'Piles');
    // Both steps keep the ids of the file, as the edits below have to start from steps that the
    // older issue also knows. Inspect has an id of another form, like a step that was entered
    // here.
    const [{ steps: [drive, cut] = [] }] = before.activities;
    const inspect = { id: 'step-1', name: 'Inspect', weight: 1, pct: 0 };

    // Each case gives the edits of here, the newer issue, and the steps and notes expected. In the
    // first, Cut and the scope are gone in P6 and so vanish, while Inspect and Delay stay. In the
    // second, P6 has changed nothing but ids, so the 70 percent, the deletion of Cut and the new
    // scope hold. In the third, P6 wins with 90 over 70, and Inspect, which now comes from the
    // file, appears once with its 10 percent.
    test.each<[string, Partial<Activity>, Schedule, Record<string, number>, Activity['notebook']]>([
      [
        'added here',
        { steps: [drive, cut, inspect], notebook: { Scope: 'Piles', Delay: 'Rain' } },
        issue({ Drive: 50 }, ''),
        { Drive: 50, Inspect: 0 },
        { Delay: 'Rain' },
      ],
      [
        'changed here, in another database',
        { steps: [{ ...drive, pct: 70 }], notebook: { Scope: 'Caps' } },
        issue({ Drive: 0, Cut: 0 }, 'Piles', 500),
        { Drive: 70 },
        { Scope: 'Caps' },
      ],
      [
        'changed on both sides, and back from P6',
        { steps: [{ ...drive, pct: 70 }, cut, inspect], notebook: { Scope: 'Caps' } },
        issue({ Drive: 90, Inspect: 10 }, 'Walls'),
        { Drive: 90, Inspect: 10 },
        { Scope: 'Walls' },
      ],
      ['deleted in P6', {}, issue({}, ''), {}, undefined],
    ])('%s', (_, mine, imported, steps, notebook) => {
      const [first, ...others] = before.activities;
      const open = { ...before, activities: [{ ...first, ...mine }, ...others], notebookTopics: ['Scope', 'Delay'] };
      const { activities, notebookTopics } = withCarriedOver(open, imported);
      expect(Object.fromEntries((activities[0].steps ?? []).map(({ name, pct }) => [name, pct]))).toEqual(steps);
      expect(activities[0].notebook).toEqual(notebook);
      // Topics stay in the list even when the update has removed their last note.
      expect(notebookTopics).toEqual(['Scope', 'Delay']);
    });
  });

  // The source has the same id in both files but was called Subsidy in the older one. The result
  // must be the list of the newer file alone, without a second entry for the old name.
  test('knows a source of funding again that P6 has renamed', () => {
    const FUNDSRC = [{ ...exampleTables.FUNDSRC[0], fund_name: 'Subsidy' }];
    const open = readXerSchedule({ ...exampleTables, FUNDSRC });
    expect(withCarriedOver(open, full).fundingSources).toEqual(full.fundingSources);
  });

  test('keeps the money and the responsibilities that were entered here and that P6 has left as they were', () => {
    const [first, second] = full.assignments;
    const account = { id: 'plant', parentId: full.costAccounts![0].id, code: 'P', name: 'Plant' };
    const buckets = [{ start: 0, finish: 1, qty: first.remainingQty }];
    const change = { ...full.budgetChanges![0], id: 'vo', amount: 7 };
    // Everything here differs from the file that the project was read from. As that file is still
    // attached as the source, the update can tell these entries from values that P6 has delivered.
    const open: Schedule = {
      ...full,
      originalBudget: 5000,
      wbs: full.wbs.map((element) => ({ ...element, originalBudget: 30, obsId: 'site', evTechnique: '0-100' })),
      obs: [...full.obs!, { id: 'site', parentId: null, name: 'Site' }],
      costAccounts: [...full.costAccounts!, account],
      budgetChanges: [...full.budgetChanges!, change],
      assignments: [
        { ...first, costAccountId: 'plant', buckets },
        { ...second, buckets },
      ],
    };
    // Only the budget of element 102 changes in P6. Elements are settled field by field, so 102
    // gets 950 in place of the 30 of here and still keeps the responsibility that was entered
    // here. Element 101 keeps its 30.
    const PROJWBS = exampleTables.PROJWBS.map((row) => (row.wbs_id === '102' ? { ...row, orig_cost: '950' } : row));
    const updated = withCarriedOver(open, readXerSchedule({ ...exampleTables, PROJECT, PROJWBS }));
    expect(updated).toMatchObject({
      originalBudget: 5000,
      wbs: [
        { id: '101', originalBudget: 30, obsId: 'site', evTechnique: '0-100' },
        { id: '102', originalBudget: 950, obsId: 'site' },
      ],
      obs: open.obs,
      costAccounts: open.costAccounts,
      budgetChanges: open.budgetChanges,
      assignments: [{ costAccountId: 'plant', buckets }, second],
    });
  });

  // Done and remaining units are as before, but the remaining duration in the file is now 30
  // hours. What was done before therefore keeps its units and cost, and only its hours move on,
  // from 8 to 10.
  test('lets work that has kept its units with more left go on from what P6 says is done', () => {
    const [pile, ...others] = full.assignments;
    const doneBefore = { hours: 8, qty: pile.actualQty, cost: pile.actualCost };
    const open = { ...full, assignments: [{ ...pile, doneBefore }, ...others] };
    const TASK = exampleTables.TASK.map((row, place) => (place === 0 ? { ...row, remain_drtn_hr_cnt: '30' } : row));
    const [updated] = withCarriedOver(open, readXerSchedule({ ...exampleTables, TASK })).assignments;
    expect(updated).toMatchObject({ ...pile, doneBefore: { ...doneBefore, hours: 10 } });
  });

  test('keeps apart what a resource does twice on one activity, for two accounts', () => {
    // Without the account the two assignments differ in nothing but their id.
    const [{ costAccountId: _, ...work }] = full.assignments;
    const twice = [work, { ...work, id: 'again' }];
    const accounts = full.costAccounts!.slice(0, 2).map(({ id }) => id);
    const booked = twice.map((one, place) => ({ ...one, costAccountId: accounts[place] }));
    // With no assignments in the tables of the older file, the two accounts count as entered here.
    // Each assignment has to find its own partner in the import; if both went to the first, one
    // account would be lost or stand twice.
    const open = { ...full, sourceXer: { ...full.sourceXer, TASKRSRC: [] }, assignments: booked };
    expect(withCarriedOver(open, { ...full, assignments: twice }).assignments).toEqual(booked);
  });

  // The file states only how float is counted, FT_FF, which is read as finish. That replaces
  // start, and the automatic scheduling, of which it says nothing, stays on.
  test('takes the scheduling options that the file states and keeps the others', () => {
    const open: Schedule = { ...full, scheduleOptions: { autoSchedule: true, floatType: 'start' } };
    const imported = readXerSchedule({ ...exampleTables, SCHEDOPTIONS: [{ proj_id: '1', sched_float_type: 'FT_FF' }] });
    expect(withCarriedOver(open, imported).scheduleOptions).toEqual({ autoSchedule: true, floatType: 'finish' });
  });
});

describe('an update from the file of the next month, in which all records have other ids', () => {
  const [expense] = exampleTables.PROJCOST;
  const month: XerTables = {
    ...exampleTables,
    PROJCOST: [
      { ...expense, po_number: 'PO-1' },
      // Of one name, and two of them alike in all that is read.
      { ...expense, cost_item_id: '5', acct_id: '17', po_number: 'PO-2' },
      { ...expense, cost_item_id: '6', acct_id: '17', po_number: 'PO-3' },
    ],
    PROJFUND: [
      ...exampleTables.PROJFUND,
      { proj_fund_id: '3', proj_id: '1', fund_id: '1', fund_cost: '5', fund_wt: '2' },
    ],
  };
  /** Moved by one, each id is that of another record. */
  const reissue = (tables: XerTables): Schedule => {
    // Fields whose names end in _id are raised by one, and empty ones stay empty. References move
    // along with the records, so the file stays consistent in itself while the id 5 now belongs to
    // what was 4 before.
    const moved = (row: XerRow) =>
      Object.entries(row).map(([field, text]) => [field, /_id$/.test(field) && text ? String(Number(text) + 1) : text]);
    const lists = Object.entries(tables).map(([table, rows]) => [
      table,
      rows.map((row) => Object.fromEntries(moved(row)) as XerRow),
    ]);
    return readXerSchedule(Object.fromEntries(lists));
  };
  const open = readXerSchedule(month);
  // The next month also brings a new activity, A1030, with a code. It takes part in the
  // comparisons below, so an update must neither drop it nor mistake it for one that is known.
  const next = reissue({
    ...month,
    TASK: [...month.TASK, { ...month.TASK[0], task_id: '1003', task_code: 'A1030' }],
    TASKACTV: [...month.TASKACTV, { ...month.TASKACTV[0], task_id: '1003' }],
  });
  // Schedules are compared by the tables that they give when written, so a record that looks right
  // in memory but goes out wrongly is noticed.
  const written = (schedule: Schedule) => openXerFile(exportXer(schedule).bytes);
  // The edit works on a deep copy, because the open and the next schedule are shared by the tests
  // of this group. Progress is settled afterwards, so that an edit of steps or of the way progress
  // is measured has its consequences before the update.
  const edited = (schedule: Schedule, edit: (schedule: Schedule) => unknown): Schedule => {
    const copy = structuredClone(schedule);
    edit(copy);
    return withSettledProgress(schedule, copy);
  };

  // The base case for the edits below: if the update alone altered something, their comparisons
  // would mean little.
  test('leaves the file as it stands when nothing was edited', () => {
    expect(written(withCarriedOver(open, next))).toEqual(written(next));
  });

  test('is known as one also where the project and all activities have other names here', () => {
    const activities = open.activities.map((activity) => ({ ...activity, name: `Pier 1: ${activity.name}` }));
    // The spread keeps the tables of the source file, in which the project and its activities
    // still have the names that the contractor knows.
    const renamed = { ...open, projectCode: 'PIER', activities };
    expect(isIssueOf(renamed, next)).toBe(true);
    // The contractor may have renamed them too. His Project ID is that of the last issue.
    const others = next.activities.map((activity) => ({ ...activity, name: `Lot 2: ${activity.name}` }));
    // Now no name agrees on either side. The code BRIDGE of the last issue still identifies the
    // project, though it is called PIER here, and TUNNEL does not.
    for (const [projectCode, isIssue] of [
      ['BRIDGE', true],
      ['TUNNEL', false],
    ] as const)
      expect(isIssueOf(renamed, { ...next, projectCode, activities: others, sourceXer: null })).toBe(isIssue);
  });

  // In the first case A1010 here is the activity that the file calls A1000, and so on. Matching by
  // code would then give activities the dates of their neighbours. The second column holds the new
  // codes, the third those that must be reported as changed, which in the last case is CAPS alone.
  test.each([
    ['numbered anew', ['A1010', 'A1020', 'A1030'], ['A1010', 'A1020', 'A1030']],
    ['numbered in another manner', ['N10', 'N20', 'N30'], ['N10', 'N20', 'N30']],
    ['of which one was given an ID of its own', ['A1000', 'CAPS', 'A1020'], ['CAPS']],
  ])('activities %s here are held against what was agreed on them', (_, codes, changed) => {
    // The baseline is assigned while the codes still agree, which makes its finishes the measure
    // for the update after the renumbering.
    const agreed = assignBaselineByCode(open, next).schedule;
    const here = edited(agreed, ({ activities }) => {
      for (const [place, code] of codes.entries()) activities[place].code = code;
    });
    const finishes = ({ activities }: Schedule) => activities.map(({ name, baselineFinish }) => [name, baselineFinish]);
    expect(finishes(withCarriedOver(here, reissue(month)))).toEqual(finishes(agreed));
    // The comparison must see the same activities with other codes, not deleted and added ones, so
    // the new code is the first change it tells.
    const { changed: told } = resultOf(compareSchedulesInSteps(next, here));
    expect(told.map(({ changes }) => changes[0].after)).toEqual(changed);
  });

  // The element 101 is that of the unmoved file; the case that adds this change puts in the id of
  // the schedule at hand.
  const change = {
    id: 'new',
    wbsId: '101',
    date: 0,
    amount: 7,
    reason: 'Rain',
    responsible: '',
    status: 'pending',
  } as const;
  const crane = { id: 'crane', parentId: null, code: 'CR', name: 'Crane' };

  // biome-ignore format: a table
  test.each<[string, (s: Schedule) => unknown]>([
    ['the cost of an expense', (s) => Object.assign(s.registers!.expenses![1].values, { 'Actual Cost': '9' })],
    ['the account of an expense', (s) => Object.assign(s.registers!.expenses![2], withRegisterText(s.registers!.expenses![2], 'Cost Account', 'PILE'))],
    ['a new expense', (s) => s.registers!.expenses!.push({ ...s.registers!.expenses![0], id: 'new' })],
    ['an expense deleted', (s) => s.registers!.expenses!.splice(1, 1)],
    ['an account with another code', (s) => Object.assign(s, recodeCostAccount(s, s.costAccounts![5].id, 'X', expensesOfAccount(s, s.costAccounts![5].id)))],
    ['work booked to a new account', (s) => s.costAccounts!.push(crane) && Object.assign(s.assignments[0], { costAccountId: 'crane' })],
    ['the progress of steps', (s) => Object.assign(s.activities[0], stepsChange(s.activities[0], s.activities[0].steps!.map((step) => ({ ...step, pct: 60 }))))],
    ['how progress is measured', (s) => Object.assign(s.activities[0], { pctType: 'physical' })],
    ['a step deleted', (s) => s.activities[0].steps!.shift()],
    ['a note', (s) => Object.assign(s.activities[0].notebook!, { Scope: 'Caps', Delay: 'Rain' })],
    ['codes', (s) => Object.assign(s.activities[1].codes, { Phase: 'P2', Area: 'N' })],
    ['a code taken away', (s) => delete s.activities[0].codes.Area],
    ['codes of other names', (s) => Object.assign(s, withCodeTypeEdit(s, s.codeTypes!, renameCodeType(s.codeTypes![0], 'Zone')))],
    ['a resource code value of another name', (s) => Object.assign(s, withResourceCodeEdit(s, changeCodeValue(s.resourceCodeTypes![0], s.resourceCodeTypes![0].values[0], { value: 'SELF' })))],
    ['a resource code deleted', (s) => Object.assign(s, withResourceCodeEdit(s, deleteCodeType(s.resourceCodeTypes![0])))],
    ['a project code of another name', (s) => Object.assign(s, withProjectCodeEdit(s, renameCodeType(s.projectCodeTypes![0], 'Area')))],
    ['a project code value deleted', (s) => Object.assign(s, withProjectCodeEdit(s, changeCodeValue(s.projectCodeTypes![0], s.projectCodeTypes![0].values[0], null)))],
    ['a new code value', (s) => s.codeTypes![0].values.push({ value: 'W', description: 'West' })],
    ['a user field', (s) => Object.assign(s.activities[1].userFields!, { Order: '77', Pours: '' })],
    ['a budget change', (s) => s.budgetChanges!.push({ ...change, wbsId: s.wbs[0].id })],
    ['funding', (s) => s.funding!.shift() && Object.assign(s.funding![0], { amount: 6 })],
    ['the spending plan', (s) => Object.assign(s.spendingPlan![0], { spending: 1 })],
    ['budgets and responsibilities', (s) => Object.assign(s, { originalBudget: 3, obsId: s.obs![1].id }) && Object.assign(s.wbs[1], { originalBudget: 4, obsId: s.obs![1].id })],
    ['a holiday', (s) => s.calendars[0].holidays.push(Date.UTC(2026, 3, 6))],
    ['a shift deleted', (s) => s.shifts!.shift()],
    ['a price', (s) => Object.assign(s.resources[1], { pricePerUnit: 125 })],
    ['a new role', (s) => Object.assign(s, { roles: [...(s.roles ?? []), { id: 'new', code: 'SL', name: 'Slinger', pricePerUnit: 0 }] }) && Object.assign(s.resources[1], { roleIds: ['new'] })],
  ])('keeps %s', (_, edit) => {
    // The edit is made once on the newer file and once on the open project before the update, and
    // both must be written alike. That is why the edits above pick their records by position and
    // never by id: the same place holds the same record on both sides, while ids differ by one.
    const expected = written(edited(next, edit));
    // Without this an edit that never reaches the file would pass, as both sides would be equal
    // for the wrong reason.
    expect(expected).not.toEqual(written(next));
    expect(written(withCarriedOver(edited(open, edit), next))).toEqual(expected);
  });

  // P6 still says Order where the field is called Lot here. Its new value 78 must land in Lot, and
  // no activity may be left with a field Order beside it.
  test('gives a renamed user field what P6 says of it by its old name', () => {
    const fields = editedFieldsOf(open);
    const renamed = fields.map((one) =>
      one.now.name === 'Order' ? { ...one, now: { ...one.now, name: 'Lot' } } : one,
    );
    const newer = edited(next, (s) => Object.assign(s.activities[0].userFields!, { Order: '78' }));
    const { activities, udfDefs } = withCarriedOver(applyEditedFields(open, fields, renamed), newer);
    expect(activities[0].userFields).toMatchObject({ Lot: '78' });
    expect(udfDefs).toContainEqual({ name: 'Lot', formerNames: ['Order'], type: expect.any(String) });
    expect(userFieldsInUse(activities)).not.toContain('Order');
  });

  test('gives a renamed project code what P6 says of it by its old name', () => {
    // P6 gives the project the value W, which is new in its list as well. Both the assignment and
    // the list entry have to reach the code that is now called Area, and the earlier value E stays
    // in the list.
    const newer = edited(next, (s) => {
      s.projectCodes!.Region = 'W';
      s.projectCodeTypes![0].values.push({ value: 'W' });
    });
    const renamed = withProjectCodeEdit(open, renameCodeType(open.projectCodeTypes![0], 'Area'));
    const { projectCodes, projectCodeTypes } = withCarriedOver(renamed, newer);
    expect(projectCodes).toEqual({ Area: 'W' });
    expect(projectCodeTypes).toMatchObject([{ name: 'Area', values: [{ value: 'E' }, { value: 'W' }] }]);
  });

  test('leaves what work has cost, also where its progress is measured otherwise here', () => {
    // Progress is physical in the file and nothing is booked as done, neither units nor cost.
    // Measured by duration here, the activity gets another percentage.
    const TASK = month.TASK.map((row) => ({ ...row, complete_pct_type: 'CP_Phys' }));
    const TASKRSRC = month.TASKRSRC.map((row) => ({
      ...row,
      act_reg_qty: '0',
      act_ot_qty: '0',
      act_reg_cost: '0',
      act_ot_cost: '0',
    }));
    const issue = { ...month, TASK, TASKRSRC };
    const here = edited(readXerSchedule(issue), ({ activities }) =>
      Object.assign(activities[0], { pctType: 'duration' }),
    );
    const newer = reissue(issue);
    const { activities, assignments } = withCarriedOver(here, newer);
    // This proves that the percentage really differs from the file, so the equal assignments below
    // show that no units or costs were derived from it.
    expect(activities[0].percentComplete).not.toBe(newer.activities[0].percentComplete);
    expect(assignments).toEqual(newer.assignments);
  });

  // A code value is known by its name as long as that is unique. The later file adds a second 7
  // below another parent, and the one entered here is then called 2.7. The right one is written as
  // 45, which is the former 44 raised by one; the twin has become 46.
  test('finds a code that was entered here also when others in the file now share its name', () => {
    const value = { ...month.ACTVCODE.at(-1)!, short_name: '7' };
    const earlier = { ...month, ACTVCODE: [...month.ACTVCODE, { ...value, actv_code_id: '44' }] };
    const twin = { ...value, actv_code_id: '45', parent_actv_code_id: '40' };
    const here = edited(readXerSchedule(earlier), ({ activities }) =>
      Object.assign(activities[1].codes, { Trade: '7' }),
    );
    const updated = withCarriedOver(here, reissue({ ...earlier, ACTVCODE: [...earlier.ACTVCODE, twin] }));
    expect(updated.activities[1].codes.Trade).toBe('2.7');
    expect(written(updated).TASKACTV.at(-1)).toMatchObject({ actv_code_id: '45' });
  });

  test('leaves a name that code types share to the one that has it here, whichever is in use by now', () => {
    const type = { actv_code_type_id: '59', proj_id: '1' };
    // The project has a type Area of its own beside the one that is there already. Whether it is
    // in use decides which of the two is read under the plain name and which gets an addition.
    const unused = {
      ...month,
      ACTVTYPE: [...month.ACTVTYPE, { ...type, actv_code_type: 'Area', actv_code_type_scope: 'AS_Project' }],
      ACTVCODE: [...month.ACTVCODE, { ...type, actv_code_id: '90', short_name: 'W' }],
    };
    // The only difference is that the first activity now has the value W of this second type.
    const used = { ...unused, TASKACTV: [...month.TASKACTV, { ...type, actv_code_id: '90', task_id: '1000' }] };
    const namesOf = ({ codeTypes = [] }: Schedule) => codeTypes.map(({ name }) => name);
    // The file names the two types the other way round than the open project, in both directions.
    // The third entry is the name that the second type bears here, and under that its W has to be
    // found, or be gone if the newer file no longer uses it.
    for (const [older, newer, area] of [
      [unused, used, 'Area (project)'],
      [used, unused, 'Area'],
    ] as const) {
      const [here, file] = [readXerSchedule(older), reissue(newer)];
      // Makes sure that the names really are dealt out differently, as otherwise there would be
      // nothing to put right.
      expect(namesOf(file)).not.toEqual(namesOf(here));
      const updated = withCarriedOver(here, file);
      expect(namesOf(updated)).toEqual(namesOf(here));
      expect(updated.activities[0].codes[area]).toBe(newer === used ? 'W' : undefined);
      // The names of here must not leak into the file, so its tables have to be equal to those of
      // the import. Only the header is left out of the comparison.
      const [{ ERMHDR: _notes, ...tables }, { ERMHDR: _none, ...inFile }] = [updated, file].map(written);
      expect(tables).toEqual(inFile);
    }
  });

  // Here the name Area belongs to a type without values that no activity uses. In the file another
  // type Area is in use, and its codes must come through under the plain name instead of being
  // pushed aside by the unused one.
  test('gives such a name to the type in use where nobody goes by the one that had it', () => {
    const own = { actv_code_type_id: '59', actv_code_type: 'Area', proj_id: '1', actv_code_type_scope: 'AS_Project' };
    const here = readXerSchedule({ ...month, ACTVTYPE: [own], ACTVCODE: [], TASKACTV: [] });
    const file = reissue({ ...month, ACTVTYPE: [...month.ACTVTYPE, own] });
    expect(withCarriedOver(here, file).activities.map(({ codes }) => codes)).toEqual(
      file.activities.map(({ codes }) => codes),
    );
  });

  test('follows P6 where that has changed the very same, or deleted it', () => {
    const changed = month.PROJCOST.map((row) => ({ ...row, target_cost: '2000' }));
    // The first expense gets a budget and a vendor, the third is deleted, and a budget change is
    // altered.
    const here = edited(open, ({ registers, budgetChanges }) => {
      const [first, second] = registers!.expenses!;
      Object.assign(first.values, { 'Budgeted Cost': '1', Vendor: 'Ace' });
      registers!.expenses = [first, second];
      Object.assign(budgetChanges![0], { amount: 1 });
    });
    // P6 has set the budgeted cost of the three expenses to 2000. So the first takes 2000 but
    // keeps its vendor, as fields are settled one by one, and the third comes back, because P6 has
    // changed what was deleted here. The budget change is gone in P6, and the edit made to it here
    // does not keep it alive.
    const { registers, budgetChanges } = withCarriedOver(here, reissue({ ...month, PROJCOST: changed, BUDGCHNG: [] }));
    const texts = registers!.expenses!.map(({ values }) => [values['Budgeted Cost'], values.Vendor]);
    expect(texts).toEqual([
      ['2000', 'Ace'],
      ['2000', ''],
      ['2000', ''],
    ]);
    expect(budgetChanges).toBeUndefined();
  });

  test('lets accounts go that the file lists no more, unless something was booked to them here', () => {
    // Accounts 12 and 13 leave the file, and the work that was booked to 13 has no account there
    // any more, so that the file does not refer to what it lacks.
    const ACCOUNT = month.ACCOUNT.filter((row) => !['12', '13'].includes(row.acct_id));
    const TASKRSRC = month.TASKRSRC.map((row) => (row.acct_id === '13' ? { ...row, acct_id: '' } : row));
    const later = reissue({ ...month, ACCOUNT, TASKRSRC });
    const codesAfter = (schedule: Schedule) => withCarriedOver(schedule, later).costAccounts!.map(({ code }) => code);
    expect(codesAfter(open)).toEqual(['1', '2', '1', '1']);
    // One booking to 13 that was made here is enough to keep CIV and PILE, both of which go
    // otherwise. They are put after the accounts of the file.
    const booked = edited(open, ({ assignments }) => Object.assign(assignments[1], { costAccountId: '13' }));
    expect(codesAfter(booked)).toEqual(['1', '2', '1', '1', 'CIV', 'PILE']);
  });
});

describe('when a task is inserted in Microsoft Project, so that the others get new row numbers', () => {
  // The numbers in mspUid stay with a task when rows shift, while codes such as T1 are made from
  // the row and move on to the next task.
  const dig = { name: 'Dig', mspUid: 1, ...march(2, 3) };
  const pour = { name: 'Pour', mspUid: 2, ...march(4, 5) };
  const cure = { name: 'Cure', id: '3', mspUid: 3 };
  const open = exampleProject({ T1: dig, T2: pour, T3: cure, T4: { name: 'Walls' } }, [], {
    sourceFormat: 'mspdi',
    scheduleFrom: 'finish',
    baselines: [exampleBaseline({ T1: [1, 1], T2: [2, 2], T3: [3, 3] })],
  });
  // Survey is inserted in front, so Dig goes from T1 to T2 and Pour from T2 to T3. Cure is
  // deleted. Walls has no number in the open project and another place for it in the file, so it
  // has to be found without one.
  const newer = { T1: { name: 'Survey', mspUid: 9 }, T2: dig, T3: pour, T4: { name: 'Walls', mspUid: 8 } };
  const imported = reissued(newer, { sourceFormat: 'mspdi' });

  test('links follow their tasks', () => {
    // The link of Cure is dropped, although the file has a T3 again, which is Pour now. By their
    // codes, the links of Dig, Pour and Cure would all have gone to the wrong task.
    const links = open.activities.map(({ id }) => ({ activityId: id }));
    expect(movedLinks(counterparts(open, imported), links)).toEqual({
      links: [{ activityId: 'new-T2' }, { activityId: 'new-T3' }, { activityId: 'new-T4' }],
      dropped: [{ activityId: '3' }],
    });
    // A shifted row is no change: only Survey is told as new.
    expect(summarizeScheduleUpdate(open, imported)).toMatchObject({ added: [{ code: 'T1' }], changed: [] });
  });

  test('so do baselines', () => {
    const updated = withCarriedOver(open, imported);
    const agreed = updated.activities.map((task) => agreedOn(updated.baselines![0], task)?.start);
    // Dig takes its agreed start 1 along to the second place and Pour its 2 to the third. The 3 of
    // Cure must not go to Pour, though that has the code T3 now. The direction of scheduling
    // follows the file, which gives none.
    expect([agreed, updated.scheduleFrom]).toEqual([[undefined, 1, 2, undefined], undefined]);
    // The same must hold in the other direction, with the older schedule as the source of the
    // baseline.
    const { activities } = assignBaselineByCode(imported, open).schedule;
    expect(activities.map(({ baselineStart }) => baselineStart)).toEqual([null, dig.start, pour.start, null]);
  });

  test('and what was entered of them here', () => {
    const entered = {
      ...open,
      activities: open.activities.map((task, place) => ({ ...task, levelingPriority: place })),
    };
    const { activities } = withCarriedOver(entered, imported);
    // The priorities 0, 1 and 3 go along with Dig, Pour and Walls. The 2 of Cure disappears with
    // it, and Survey starts without one.
    expect(activities.map((task) => task.levelingPriority)).toEqual([undefined, 0, 1, 3]);
  });

  // After an update from P6 the project no longer has the source format mspdi. Its tasks must
  // still be told apart from their rows: Dig is found as T2 and not as T1.
  test('all the same when P6 has updated the project in between', () => {
    const updated = withCarriedOver(
      open,
      reissued({ T1: dig, T2: pour, T3: cure, T4: { name: 'Walls' } }, { sourceFormat: 'xer' }),
    );
    const found = [...counterparts(updated, imported).values()];
    expect(found.map(({ code }) => code)).toEqual(['T2', 'T3', 'T4']);
  });
});

describe('work that was added here', () => {
  // The id is made the way new work gets one here. Its number 3 is also that of Walls in the file,
  // and the place 1.5 puts it between the first and the second task.
  const own = { id: makeId('act'), name: 'Permit', mspUid: 3, seq: 1.5 };
  const tasks = ['Dig', 'Pour', 'Walls'].map((name, place) => ({ id: `${place + 1}`, name, mspUid: place + 1 }));
  const [dig, pour, walls] = tasks.map((task, place) => ({ ...task, seq: place + 1 }));

  test('stands below the same task, and gives up numbers that the file has given to other work', () => {
    // Permit shares both the code A2 and the number 3 with Walls, which is new in the file, and
    // must not be taken for it. Walls keeps both, as the file assigned them, so Permit gets the
    // free code A12 and no number. It still follows Dig, even though Dig has moved to the second
    // row.
    const open = exampleProject({ A1: dig, A2: own, A3: pour }, [], { sourceFormat: 'mspdi' });
    const newer = { A2: { ...walls, seq: 1 }, A1: { ...dig, seq: 2 }, A3: { ...pour, seq: 3 } };
    const updated = withCarriedOver(open, exampleProject(newer, [], { sourceFormat: 'mspdi' }));
    const rows = rowsUnder(updated, null) as Activity[];
    expect(rows.map(({ code, name, mspUid }) => [code, name, mspUid])).toEqual([
      ['A2', 'Walls', 3],
      ['A1', 'Dig', 1],
      ['A12', 'Permit', undefined],
      ['A3', 'Pour', 2],
    ]);
  });

  test('stands below the task that had become its summary task, and a summary task of tasks of the file is gone', () => {
    const node = (id: string, name: string, seq: number) => ({ id, parentId: null, code: 'T2', name, seq });
    // Pour became a summary task here when Permit was put below it, and Wrap was made here around
    // Walls, which is a task of the file.
    const summaries = [node('wbs-pour', 'Pour', 2), node('wbs-wrap', 'Wrap', 4)];
    const open = exampleProject(
      { T1: dig, T2: { ...own, wbsId: 'wbs-pour' }, T3: { ...walls, wbsId: 'wbs-wrap' } },
      [],
      { wbs: summaries, sourceFormat: 'mspdi' },
    );
    const updated = withCarriedOver(
      open,
      exampleProject({ T1: dig, T2: pour, T3: walls }, [], { sourceFormat: 'mspdi' }),
    );
    // In the file Pour is an ordinary task again, so Permit can no longer stand inside it and
    // comes right after it. Wrap has nothing left to hold, as Walls is placed by the file, and
    // disappears.
    expect(rowsUnder(updated, null).map(({ name }) => name)).toEqual(['Dig', 'Pour', 'Permit', 'Walls']);
  });

  test('keeps its calendar, and moves up where its element is gone', () => {
    const elements = [...wbs('1'), { id: '2', parentId: '1', code: 'P', name: 'Phase', seq: 0 }];
    const calendars = [standardCalendar('7'), { ...standardCalendar('8'), name: 'Nights' }];
    const permit = { ...own, wbsId: '2', calendarId: '8' };
    const open = exampleProject({ A1: { ...dig, wbsId: '1' }, A2: permit }, [], { wbs: elements, calendars });
    const file = exampleProject({ A1: { ...dig, wbsId: '1' } }, [], {
      wbs: wbs('1'),
      calendars: calendars.slice(0, 1),
    });
    // The older issue is passed explicitly and has the element 2 and the calendar 8, so their
    // absence from the file means that P6 has deleted them. Permit moves up to element 1, the
    // parent of 2. The calendar comes back because Permit still works by it.
    const updated = withCarriedOver(open, file, [exampleProject({ A1: dig }, [], { wbs: elements, calendars })]);
    expect(updated).toMatchObject({
      wbs: [{ id: '1' }],
      calendars: [{ id: '7' }, { name: 'Nights' }],
      activities: [{ name: 'Dig' }, { name: 'Permit', wbsId: '1', calendarId: '8' }],
    });
  });
});

test('a baseline from a file takes actual dates before planned ones', () => {
  const current = exampleProject({ A: {}, New: { baselineStart: 1 } });
  // Activity A was to start on the 2nd but began on the 1st, so the baseline starts on the 1st; it
  // has no actual finish, so the planned 6th is taken. Gone has no partner and counts as dropped,
  // which the summary activity does not. New is missing from the file and loses the baseline start
  // that it had.
  const other = reissued({
    A: { ...march(2, 6), actualStart: at('2026-03-01') },
    Gone: {},
    Sum: { type: 'wbs-summary' },
  });
  expect(assignBaselineByCode(current, other)).toMatchObject({
    dropped: 1,
    schedule: {
      activities: [{ baselineStart: at('2026-03-01'), baselineFinish: at('2026-03-06') }, { baselineStart: null }],
      baselineInfo: { name: 'EX – Example', matched: 1, missing: 1 },
    },
  });
});
