/*
 * Checks what happens to activities that are copied, cut, pasted and renumbered, and how new
 * Activity IDs are found. A paste has to fit a set into a schedule that may have changed or be
 * another project: IDs may be taken, and calendars, resources or accounts may be there under
 * another id or not at all. The tests therefore take the set from one schedule with
 * copyActivitySet, hand it to pasteActivitySet with the same or another one, and look at the
 * schedule that comes back. Pasting twice shows that records brought along the first time are
 * found again the second time.
 */
import { describe, expect, test } from 'vitest';
import { standardCalendar, standardWeek, type WorkCalendar } from '../calendar/calendar';
import { mergeProjects } from '../merged-projects/merge';
import { nextFreeId } from '../schedule/activity-ids';
import { exampleAssignment, exampleProject, exampleResource, linkTexts } from '../schedule/example-project.fixture';
import { byId, defaultCalendar } from '../schedule/lookups';
import type { Assignment, Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import {
  copyActivitySet,
  cutActivitySet,
  deleteActivities,
  numberingFrom,
  pasteActivitySet,
  renumberActivities,
  withNumbering,
} from './activity-sets';
import { renameCodeType, withCodeTypeEdit } from './code-type-edits';
import { newActivityDefaults } from './new-activity';

const codes = ({ activities }: Schedule) => activities.map(({ code }) => code);

test('new Activity IDs go on from the ones there are', () => {
  const { activities } = exampleProject({ A1010: {}, A1020: {}, A01030: {}, 'A1040 ': {}, 'X-100': {} });
  const next = (seed: string, step = 10) => nextFreeId(activities, seed, step);
  // From A1010 the next step, A1020, is taken, so A1030 follows. A01030 does not block it, as IDs
  // are compared as texts and not by their numbers.
  expect([next('A1010'), next('A1020'), next('Pour'), next('')]).toEqual(['A1030', 'A1030', 'Pour-0010', 'A0010']);
  // X-099 goes on to X-100, which is taken, and so to X-101. The ID of twenty digits has more of
  // them than a number holds exactly, yet its last ones must come out right.
  expect([next('X-099', 1), next('20261231000000000001')]).toEqual(['X-101', '20261231000000000011']);
  const code = (schedule: Schedule, selected = schedule.activities[0]) => newActivityDefaults(schedule, selected).code;
  expect([code(exampleProject({})), code(exampleProject({ A1000: {} }))]).toEqual(['A1000', 'A1010']);
  const numbered = exampleProject({ B7: {}, A1200: {}, A900: {} }, [], {
    projectDefaults: { incrementFromSelected: false },
  });
  // With incrementFromSelected off, the selected B7 has no say. The ID goes on from A1200, the
  // highest of its kind, and not from A900, though that comes last.
  expect(code(numbered)).toBe('A1210');
});

test('copies come without progress, with new IDs and the links among them', () => {
  const steps = [{ id: 's', name: '', weight: 1, pct: 50 }];
  const done = {
    status: 'complete',
    percentComplete: 100,
    physicalPercent: 50,
    steps,
    suspendDate: 5,
    mspUid: 7,
  } as const;
  const schedule = exampleProject({ A10: { ...done, steps: [...steps] }, A20: {}, A30: {} }, [
    'A10 FS A20',
    'A20 FS A30',
  ]);
  // A30 is not copied, so the link from A20 to it must not turn up among the pasted ones; only A10
  // FS A20 lies wholly within the set.
  const clipboard = copyActivitySet(schedule, ['id-A10', 'id-A20']);
  const once = pasteActivitySet(schedule, clipboard).schedule;
  const twice = pasteActivitySet(once, clipboard, null).schedule;
  // The first paste takes A40 and A50, the first free IDs after A10 to A30. The second finds these
  // taken as well and goes on with A60 and A70, so one clipboard can be pasted again and again.
  expect(codes(twice)).toEqual(['A10', 'A20', 'A30', 'A40', 'A50', 'A60', 'A70']);
  expect(linkTexts(twice).slice(2)).toEqual(['A40 FS A50', 'A60 FS A70']);
  const copy = once.activities[3];
  expect(copy).toMatchObject({ status: 'not-started', percentComplete: 0, physicalPercent: 0, steps: [{ pct: 0 }] });
  // A step with the id of its original would make two records of one id in the schedule.
  expect(copy.steps![0].id).not.toBe('s');
  expect(copy).not.toHaveProperty('suspendDate');
  expect(copy).not.toHaveProperty('mspUid');
});

test('what was cut keeps its Activity ID, unless another activity in its project has it by now', () => {
  const schedule = exampleProject({ A10: {}, A20: {}, A30: {} });
  // Cutting takes three calls in this order: the set is copied while the activities are still
  // there, and cutActivitySet then gets the schedules before and after the deletion.
  const cut = (from: Schedule, ids: string[]) => {
    const left = deleteActivities(from, ids);
    return { left, clipboard: cutActivitySet(copyActivitySet(from, ids), from, left) };
  };
  const { left, clipboard } = cut(schedule, ['id-A10', 'id-A20']);
  const pastedInto = (into: Schedule) => pasteActivitySet(into, clipboard).schedule;
  expect(codes(pastedInto(left))).toEqual(['A30', 'A10', 'A20']);
  // The first paste uses up A10 and A20. For the second they are taken like any others, so it gets
  // new IDs behind A30.
  expect(codes(pastedInto(pastedInto(left)))).toEqual(['A30', 'A10', 'A20', 'A40', 'A50']);
  const [other] = exampleProject({ other: { code: 'A10' } }).activities;
  // Here A10 belongs to a stranger. Its copy cannot take A20 either, which the other pasted
  // activity is about to keep, and so gets A30, which is free in this schedule.
  expect(codes(pastedInto({ ...left, activities: [other] }))).toEqual(['A10', 'A30', 'A20']);
  // After undo, one of them is deleted again: its copied neighbour does not take its ID.
  expect(codes(pastedInto(deleteActivities(schedule, ['id-A20'])))).toEqual(['A10', 'A30', 'A40', 'A20']);

  // Both members have the same Activity IDs, and only the prefix of their record ids tells them
  // apart. What p1 lost is free again in p1, but p2 still has its own A10 to A30, so the same cut
  // activity becomes A40 there.
  const both = cut(mergeProjects([{ schedule }, { schedule }]), ['p1~id-A10']);
  const codeUnder = (root: string) => codes(pasteActivitySet(both.left, both.clipboard, root).schedule).at(-1);
  expect([codeUnder('p1~__root'), codeUnder('p2~__root')]).toEqual(['A10', 'A40']);
});

test('copies bring along what their user fields hold, unless the project has fields of that name', () => {
  const udfDefs = (['date', 'number', 'cost'] as const).map((type) => ({ name: `a ${type}`, type }));
  const userFields = { 'a date': '2026-03-05', 'a number': '7' };
  const clipboard = copyActivitySet(exampleProject({ A: { userFields } }, [], { udfDefs }), ['id-A']);
  const definedIn = (into: Schedule) => pasteActivitySet(into, clipboard).schedule.udfDefs;
  // The activity holds a date and a number but no cost, so only the first two definitions come
  // along.
  expect(definedIn(exampleProject({}))).toEqual(udfDefs.slice(0, 2));
  // This project has no definition for the field, but an activity that already uses its name. That
  // is enough to keep the definition out, since the text seven would otherwise come under a number
  // field.
  const own = exampleProject({ B: { userFields: { 'a number': 'seven' } } }, [], { udfDefs: [] });
  expect(definedIn(own)).toEqual(udfDefs.slice(0, 1));
});

test('a copy has nothing to do for whoever was taken off its original', () => {
  const left = exampleAssignment('A', 'roofer', { budgetQty: 20, actualQty: 20, takenOff: true });
  const assignments = [left, exampleAssignment('A', 'painter', { budgetQty: 20, remainingQty: 20 })];
  const resources = [exampleResource('roofer'), exampleResource('painter')];
  const schedule = exampleProject({ A: {} }, [], { resources, assignments });
  const { schedule: pasted } = pasteActivitySet(schedule, copyActivitySet(schedule, ['id-A']));
  // The first two assignments are the originals. Exactly one may follow, as toMatchObject also
  // compares the length of an array.
  expect(pasted.assignments.slice(2)).toMatchObject([{ resourceId: 'painter', remainingQty: 20 }]);
});

test('what was copied before a code type was renamed has it under its new name', () => {
  const schedule = exampleProject({ A: { codes: { Area: 'North' } } });
  const type = { name: 'Area', values: [] };
  const renamed = withCodeTypeEdit(schedule, [type], renameCodeType(type, 'Zone'));
  // The clipboard is filled from the schedule before the renaming and still says Area. The paste
  // has to translate it by what the target schedule knows of the renaming.
  const { schedule: pasted } = pasteActivitySet(renamed, copyActivitySet(schedule, ['id-A']));
  expect(pasted.activities.map((activity) => activity.codes)).toEqual([{ Zone: 'North' }, { Zone: 'North' }]);
});

test('a copy belongs to the project in whose band it is pasted', () => {
  const projects = ['p1', 'p2'].map((key) => ({ key, copies: [], code: key, name: '', rest: {} }));
  const wbs = projects.map(({ key }) => ({ id: `${key}~__root`, parentId: null, code: key, name: '', seq: 0 }));
  const schedule = exampleProject({ A: { projectId: 'p1', wbsId: 'p1~__root' } }, [], { projects, wbs });
  // The original is in p1; the band given as the third argument wins over the project that the
  // copy comes from.
  const { schedule: pasted } = pasteActivitySet(schedule, copyActivitySet(schedule, ['id-A']), 'p2~__root');
  expect(pasted.activities[1].projectId).toBe('p2');
});

describe('what a copy refers to', () => {
  const resource = (id: string, code: string, name: string): Resource => ({
    id,
    code,
    name,
    type: 'labor',
    unit: 'h',
    pricePerUnit: 1,
  });
  /** One record of each kind, all with the same id and called alike. */
  const records = (id: string, name: string) => ({
    wbs: [{ id, parentId: null, code: name, name, seq: 0 }],
    calendars: [standardCalendar(id, name)],
    resources: [resource(id, name, name)],
    roles: [{ id, code: name, name, pricePerUnit: 1 }],
    curves: [{ id, name, values: [] }],
    costAccounts: [{ id, parentId: null, code: name, name }],
  });
  const amounts = { budgetQty: 8, actualQty: 0, remainingQty: 8, budgetCost: 8, actualCost: 0, remainingCost: 8 };
  const named = (id: string | null) => ({ roleId: id, curveId: id, costAccountId: id });

  /** Pasted twice. Both projects have the same `projectId`, as those of two files often do. */
  function pasted(from: Partial<Schedule>, into: Partial<Schedule>, work: Partial<Assignment> = named('1')) {
    // The assignment refers to everything by the id 1 unless a test says otherwise, so a reference
    // that is kept unchanged by mistake shows up wherever the target has another record with that
    // id.
    const assignments = [{ id: 'w', activityId: 'id-A', resourceId: '1', ...amounts, ...work }];
    const source = exampleProject({ A: { wbsId: '1', calendarId: '1' } }, [], { ...from, assignments });
    const copied = copyActivitySet(source, ['id-A']);
    const { schedule: once } = pasteActivitySet(exampleProject({}, [], into), copied);
    const { schedule } = pasteActivitySet(once, copied);
    const { id: _, activityId: _activity, ...first } = schedule.assignments[0];
    // The second paste may add one activity and one assignment, and nothing else: all other lists
    // must equal those after the first. Its assignment must also point to the same records as the
    // first, which is why only the ids of its own and of its activity are taken out before
    // comparing.
    expect(schedule).toMatchObject({ ...once, activities: {}, assignments: [{}, first] });
    return { schedule, ...schedule.activities[0], work: schedule.assignments[0] };
  }

  test('is found under another id, and comes along rather than be a stranger with the same one', () => {
    const civil = records('1', 'Civil');
    const found = { wbsId: '7', calendarId: '7', work: { resourceId: '7', ...named('7') } };
    // The target has the same records under the id 7, so each reference is turned from 1 to 7.
    expect(pasted(civil, records('7', 'Civil'))).toMatchObject(found);
    const { schedule, wbsId, work } = pasted(civil, records('1', 'Piping'));
    // A WBS node is not brought along, unlike the other records: without a match, the copy stands
    // in none.
    expect(wbsId).toBeNull();
    const { resources, roles, curves, costAccounts } = schedule;
    for (const [list, id] of [
      [resources, work.resourceId],
      [roles!, work.roleId],
      [curves!, work.curveId],
      [costAccounts!, work.costAccountId],
    ] as const)
      expect(list).toMatchObject([
        { id: '1', name: 'Piping' },
        { id, name: 'Civil' },
      ]);
    // A standard curve is known by its id alone. It stays as it is, and the target gets no list of
    // curves for it.
    const standard = pasted(civil, {}, { resourceId: '', roleId: '1', curveId: 'std-bell' });
    expect(standard).toMatchObject({ schedule: { resources: [] }, work: { resourceId: '', curveId: 'std-bell' } });
    expect(standard.schedule.curves).toBeUndefined();
  });

  // Each row gives the resources of the target and the id that the copied Crane, with code C and
  // id 1, should end up with; new means that none of them fits and it is added. An equal id
  // decides only between resources that fit equally well, as the second row shows, where id 1 is a
  // Pump. In the last two rows the source is of the format mspdi, whose codes are mere initials
  // and prove nothing.
  test.each<[string, Resource[], string, Schedule['sourceFormat']?]>([
    ['its code before its name', [resource('2', 'X', 'Crane'), resource('3', 'C', 'Tower crane')], '3'],
    ['its name', [resource('1', 'P', 'Pump'), resource('2', 'X', 'Crane')], '2'],
    ['its id among twins', [resource('2', 'C', 'Crane'), resource('1', 'C', 'Crane')], '1'],
    ['no name that several have', [resource('2', 'X', 'Crane'), resource('3', 'Y', 'Crane')], 'new'],
    ['no initials', [resource('1', 'C', 'Carpenter')], 'new', 'mspdi'],
    ['no initials, also among twins', [resource('2', 'X', 'Crane'), resource('3', 'Y', 'Crane')], 'new', 'mspdi'],
  ])('goes by %s', (_, resources, id, sourceFormat = 'xer') => {
    const { schedule, work } = pasted({ resources: [resource('1', 'C', 'Crane')], sourceFormat }, { resources }, {});
    // Whatever was added stands behind the resources that were there. If nothing was, this is
    // undefined, and the assignment must then point to the expected one.
    const [added] = schedule.resources.slice(resources.length);
    expect(added).toEqual(id === 'new' ? resource(work.resourceId, 'C', 'Crane') : undefined);
    if (!added) expect(work.resourceId).toBe(id);
  });

  test('is nobody else under the code that new ones are given, nor an account of another branch', () => {
    const accounts = (branch: string) => [
      { id: branch, parentId: null, code: branch, name: branch },
      { id: '1', parentId: branch, code: 'L', name: 'Labour' },
    ];
    const manager = { resources: [resource('1', 'R1', 'Manager')], costAccounts: accounts('North') };
    const others = { resources: [resource('1', 'R1', 'Painter')], costAccounts: accounts('South') };
    const [one, ...twins] = ['1', '2', '3'].map((id) => resource(id, `R${id}`, 'New Resource'));
    // All three are called New Resource, so the name cannot tell which is meant, and the copied
    // one is added as a third.
    expect(pasted({ resources: [one] }, { resources: twins }, {}).schedule.resources).toHaveLength(3);
    const { resources, costAccounts } = pasted(manager, others, { costAccountId: '1' }).schedule;
    // Manager and Painter share only the code R1. They stay two people, and the one that comes in
    // gets the next free code, R2.
    expect(resources.map(({ code, name }) => `${code} ${name}`)).toEqual(['R1 Painter', 'R2 Manager']);
    // Both Labour accounts have the code L, but one is below North and the other below South. The
    // copied one therefore brings its parent along too.
    expect(costAccounts?.map(({ name }) => name)).toEqual(['South', 'Labour', 'North', 'Labour']);
  });

  test('brings along what it names in turn, and nothing else', () => {
    const rates = [{ from: 0, pricePerUnit: 9, maxUnitsPerHour: 2 }];
    // The activity leads to this resource by its assignment, and the resource in turn to a
    // calendar, a shift and a role of its own. Each record with the id x is named by nothing that
    // is copied and has to stay behind.
    const crew = { ...resource('1', 'C', 'Crew'), rates, calendarId: 'n', shiftId: 's', roleIds: ['1'] };
    const account = (id: string, parentId: string | null) => ({ id, parentId, code: id, name: `Account ${id}` });
    const source = {
      calendars: [standardCalendar('1', 'Site'), standardCalendar('n', 'Night'), standardCalendar('x', 'Unused')],
      resources: [crew, resource('x', 'X', 'Unused')],
      roles: [{ id: '1', code: 'R', name: 'Fixer', pricePerUnit: 1, rates }],
      shifts: [{ id: 's', name: 'Late', periods: [{ start: 12, maxUnits: 1 }] }],
      // Two that lie below each other by mistake come as they are.
      costAccounts: [account('1', '2'), account('2', '3'), account('3', '2'), account('x', '2')],
    };
    const { schedule, work } = pasted(source, { calendars: [standardCalendar()] }, { costAccountId: '1' });
    const { calendars, resources, roles, shifts, costAccounts } = schedule;
    // Site comes for the activity itself and Night for the crew; Unused does not come.
    expect(calendars.map(({ name }) => name)).toEqual(['Standard 5-day', 'Site', 'Night']);
    const [{ id: calendarId }, [{ id: shiftId }], [{ id: roleId }]] = [calendars[2], shifts!, roles!];
    // The crew is the same but for its references, which have to point to the ids that the
    // calendar, shift and role got in the target.
    expect(resources).toEqual([{ ...crew, id: work.resourceId, calendarId, shiftId, roleIds: [roleId] }]);
    expect(costAccounts?.map(({ code }) => code).sort()).toEqual(['1', '2', '3']);
    // Accounts 2 and 3 are each other's parent, so following parents upwards has to stop at one
    // already seen. The parent of account 1 must be the new id of account 2, not the old text.
    expect(byId(costAccounts!).get(work.costAccountId!)).toMatchObject({
      code: '1',
      parentId: costAccounts!.find(({ code }) => code === '2')!.id,
    });
  });
});

test('expenses come along as planned, under what their account is called there', () => {
  const account = (id: string, code: string) => ({ id, parentId: null, code, name: 'Fees' });
  const bill = { 'Expense Item': 'Permit', 'Budgeted Cost': '500', 'Actual Cost': '200', 'Remaining Cost': '350' };
  const expenses = [
    { id: 'e', activityId: 'id-A', values: { ...bill, 'Cost Account': '10' } },
    { id: 'f', activityId: 'id-B', values: bill },
  ];
  const source = exampleProject({ A: {}, B: {} }, [], { registers: { expenses }, costAccounts: [account('1', '10')] });
  const copied = copyActivitySet(source, ['id-A']);
  // A copy starts afresh: nothing is spent yet, and the remaining cost is the budget of 500, not
  // the 350 left of the original.
  const planned = { ...bill, 'Actual Cost': '0', 'Remaining Cost': '500' };
  // The account is found by its name Fees where its code differs. In the last target it is called
  // F, and the text in the expense has to follow.
  for (const [into, name] of [
    [source, '10'],
    [exampleProject({}), '10'],
    [exampleProject({}, [], { costAccounts: [account('7', 'F')] }), 'F'],
  ] as const) {
    const { schedule, ids } = pasteActivitySet(into, copied);
    const { expenses: before = [] } = into.registers ?? {};
    // What the target had stays untouched in front, and just one expense is added: that of B was
    // not copied.
    expect(schedule.registers?.expenses?.slice(0, -1)).toEqual(before);
    const [{ id: costAccountId }] = schedule.costAccounts!;
    const values = { ...planned, 'Cost Account': name };
    expect(schedule.registers?.expenses?.at(-1)).toMatchObject({ activityId: ids[0], costAccountId, values });
  }
});

describe('the calendar of a copy', () => {
  // Calendars made here differ in when day 1 ends and in their holidays, so that a test can vary
  // one without the other.
  const calendar = (id: string, name: string, to: number, holidays: number[] = []): WorkCalendar => ({
    ...standardCalendar(id, name),
    week: standardWeek().with(1, [[6, to]]),
    holidays,
  });
  const activities = { A: { calendarId: 'n' }, B: { calendarId: 'n' }, C: {} };
  // Night has a holiday here that the calendars in the targets lack. The one with the same week is
  // still taken for the same, so holidays do not count in the comparison.
  const source = exampleProject(activities, [], { calendars: [standardCalendar(), calendar('n', 'Night', 10, [1])] });
  const clipboard = copyActivitySet(source, ['id-A', 'id-B', 'id-C']);
  const paste = (schedule: Schedule) => pasteActivitySet(schedule, clipboard).schedule;
  /** The calendar that each activity names, as "Night until 10". */
  const calendarsOf = (schedule: Schedule) =>
    schedule.activities.map(({ calendarId }) => {
      const own = calendarId && byId(schedule.calendars).get(calendarId);
      return own ? `${own.name} until ${own.week[1][0][1]}` : calendarId;
    });

  test.each([
    ['comes along', [standardCalendar()], 'Night until 10', 2],
    ['is the one of the project with the same week', [calendar('7', 'Night', 10)], 'Night until 10', 1],
    ['gets a free name beside another week', [calendar('n', 'Night', 9)], 'Night (2) until 10', 2],
    ['leaves the standard one the default of a project without any', [], 'Night until 10', 2],
  ])('%s, and comes only once', (_, calendars, expected, count) => {
    const into = exampleProject({}, [], { calendars, defaultCalendarId: null });
    const once = paste(into);
    const twice = paste(once);
    // C names no calendar, and its copies must not be given one. The other two share one calendar,
    // also after the second paste.
    expect(calendarsOf(twice)).toEqual([expected, expected, null, expected, expected, null]);
    expect([twice.calendars, twice.calendars.length]).toEqual([once.calendars, count]);
    // In a project without calendars, Night would be the only one and could become the default for
    // activities like C. That is why two calendars are expected there, and the default has to be
    // what it was.
    expect(defaultCalendar(twice)).toEqual(defaultCalendar(into));
  });

  test('stays the very one in its project, among twins too', () => {
    // The twin with the same name and week stands first in the list, so a mere search by likeness
    // would find m. Within its own project the id n has to win.
    const twins = { ...source, calendars: [calendar('m', 'Night', 10), ...source.calendars] };
    const pasted = paste(twins);
    expect([pasted.calendars, pasted.activities[3].calendarId]).toEqual([twins.calendars, 'n']);
  });
});

// Leading zeros count towards the width, so B-010 goes on with three digits. Without any number,
// the numbering falls back to A and 1000. Of twenty digits only the last 15 are counted up; the
// first five, 20261, become part of the prefix.
test.each([
  ['B-010', { prefix: 'B-', start: 10, width: 3 }],
  ['Pour', { prefix: 'A', start: 1000, width: 0 }],
  ['T20261231000000000001', { prefix: 'T20261', start: 231000000000001, width: 15 }],
])('the numbering proposed for %s', (code, expected) => {
  expect(numberingFrom(code)).toEqual({ ...expected, increment: 10 });
});

test('a numbering takes whole numbers only, none too long for an Activity ID', () => {
  const typed = { start: -3, increment: 0, width: 1_000_000_000 };
  // Each value is brought to the nearest allowed one: -3 to 0, an increment of 0 to 1, which would
  // otherwise never move on, and the width to 15 digits.
  expect(withNumbering(numberingFrom('A7'), typed)).toEqual({ prefix: 'A', start: 0, increment: 1, width: 15 });
  expect(withNumbering(numberingFrom('A7'), { start: 1e21, increment: 2.5 })).toMatchObject({
    start: 999_999_999_999_999,
    increment: 2,
  });
});

test('renumbering leaves out what other activities have', () => {
  const schedule = exampleProject({ X: {}, Y: {}, Z: {}, A1010: {} });
  const options = { prefix: 'A', start: 1000, increment: 10, width: 0 };
  const renumbered = renumberActivities(schedule, ['id-X', 'id-Y', 'id-Z'], options);
  // A1010 is not among those renumbered, so Y skips it and gets A1020.
  expect([renumbered.changed, codes(renumbered.schedule)]).toEqual([3, ['A1000', 'A1020', 'A1030', 'A1010']]);
  const again = renumberActivities(renumbered.schedule, ['id-X', 'id-Y', 'id-Z'], options);
  // The IDs of those being renumbered do not count as taken. Otherwise X would have to give up
  // A1000 to itself, and a second run would change the schedule again.
  expect(again).toEqual({ schedule: renumbered.schedule, changed: 0 });
});
