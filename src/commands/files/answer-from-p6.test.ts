/*
 * Sends a project out as an XER file, goes on editing it, and reads the file back as the answer
 * from P6, sometimes changed on the way as P6 might do. What was entered here since the export has
 * to survive, while what was changed or deleted in P6 has to arrive. As there may have been
 * several exports, the import must also find out which of them a file answers, and the tests mark
 * exports by a vendor or an added record to tell them apart. All of them share one store and the
 * mocked saveBlob, from which the exported bytes are taken.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { mapRegister } from '../../core/edits/registers';
import { makeActivity } from '../../core/schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { openXerFile, readXerSchedule } from '../../interchange/xer/read-schedule';
import { exportXer as exportXerFile } from '../../interchange/xer/write-schedule';
import { saveBlob } from '../../platform/files';
import { projectStore } from '../../state/project-store';
import { askBeforeLoss, askToConfirm } from '../../ui/dialogs/questions';
import { exportXer } from './export-schedule';
import { importScheduleBytes } from './import-schedule';
import { lossByLeaving, replaceProject } from './replace-project';

vi.mock('../../platform/files', async (original) => ({ ...(await original()), saveBlob: vi.fn() }));
vi.mock('../../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

const project = () => projectStore.getState().schedule!;
/**
 * One 0 and twenty times 5 add up to 100. The edited curve keeps the sum and the 21 values: 90 in
 * the first nineteen, then 0 and 10.
 */
const even = Array.from({ length: 21 }, (_, step) => (step === 0 ? 0 : 5));
const day = [
  { start: 7, maxUnits: 1 },
  { start: 19, maxUnits: 0 },
];

/** Of each register, one record is edited, one renamed, one deleted, and one stays. */
const four = <Item>(make: (name: string, id: string) => Item) =>
  ['Edited', 'Renamed', 'Deleted', 'Kept'].map((name) => make(name, `new-${name}`));

/**
 * Records of the same name share one id across the registers, so each reference leads to its
 * namesake: the resource Edited has the role Edited and the shift Edited. The project itself
 * points to the Kept node of the OBS, which no edit takes away.
 */
const begunHere = exampleProject({}, [], {
  projectId: 'new-project',
  obsId: 'new-Kept',
  activities: four((name, id) =>
    makeActivity({
      id,
      code: name,
      name,
      codes: { Zone: name },
      userFields: { Crew: name },
      notebook: { Access: name },
      steps: [{ id, name, weight: 1, pct: 0 }],
    }),
  ),
  resources: four((name, id) =>
    exampleResource(id, { code: name, name, pricePerUnit: 10, codes: { Depot: name }, roleIds: [id], shiftId: id }),
  ),
  // The role that is deleted still waits for a resource.
  assignments: four((name, id) => ({
    ...exampleAssignment('', name === 'Deleted' ? '' : id),
    id,
    activityId: id,
    roleId: id,
    curveId: id,
    costAccountId: id,
  })),
  roles: four((name, id) => ({ id, code: name, name, pricePerUnit: 20 })),
  shifts: four((name, id) => ({ id, name, periods: day })),
  curves: four((name, id) => ({ id, name, values: even })),
  costAccounts: four((name, id) => ({ id, parentId: null, code: name, name })),
  obs: four((name, id) => ({ id, parentId: null, name })),
  expenseCategories: four((name) => name),
  registers: {
    expenses: four((name, id) => ({
      id,
      activityId: id,
      values: { 'Expense Item': name, Vendor: 'ACME', 'Budgeted Cost': '1000' },
    })),
  },
  budgetChanges: four((reason, id) => ({
    id,
    wbsId: null,
    date: at('2026-03-02'),
    amount: 5,
    reason,
    responsible: 'Ann',
    status: 'pending' as const,
  })),
  fundingSources: four((name, id) => ({ id, parentId: null, name })),
  funding: four((_, id) => ({ id, wbsId: null, sourceId: id, amount: 5 })),
});

/** A project in which something has been done to each register. */
function edited(schedule: Schedule): Schedule {
  // Treats each record by its name: Deleted yields an empty list, which flatMap drops, Edited
  // takes the new values, and Renamed gets another name but keeps its id. Registers that have no
  // name pass the field that serves as one, such as the reason of a budget change.
  const change = <Item extends object>(list: readonly Item[] = [], edit: Partial<Item>, nameField = 'name') =>
    list.flatMap((record) => {
      const name = (record as Record<string, unknown>)[nameField];
      if (name === 'Deleted') return [];
      if (name === 'Edited') return [{ ...record, ...edit }];
      return [name === 'Renamed' ? { ...record, [nameField]: 'Renamed here' } : record];
    });
  // Looks in the lists as they were before the edit, so a record that is about to go has to be
  // told by its name.
  const isLeft = (list: readonly { id: string; name: string }[], id?: string | null) =>
    list.some((record) => record.id === id && record.name !== 'Deleted');
  const { roles = [], shifts = [], curves = [], costAccounts = [], fundingSources = [] } = schedule;
  const { registers, resources, activities } = schedule;
  const edit = { Vendor: 'Better Ltd', 'Budgeted Cost': '9999' };
  // No reference may be left to a deleted record, or the comparison by names would show a gap. So
  // the funding of a deleted source goes, role ids are filtered, and assignments and resources
  // move to the last role, curve and shift, which must not be the deleted one.
  return {
    ...schedule,
    registers: {
      expenses: registers!.expenses!.flatMap((row) =>
        change([row.values], edit, 'Expense Item').map((values) => ({ ...row, values })),
      ),
    },
    roles: change(roles, { pricePerUnit: 25 }),
    shifts: change(shifts, { periods: [{ start: 6, maxUnits: 2 }] }),
    curves: change(curves, { values: [...even.slice(0, 19), 0, 10] }),
    costAccounts: change(costAccounts, { code: 'E1' }),
    obs: change(schedule.obs, { description: 'Site' }),
    budgetChanges: change(schedule.budgetChanges, { amount: 7 }, 'reason'),
    fundingSources: change(fundingSources, { description: 'Bank' }),
    funding: schedule.funding!.filter(({ sourceId }) => isLeft(fundingSources, sourceId)),
    assignments: schedule.assignments
      .filter(({ resourceId }) => resourceId !== '')
      .map(({ costAccountId, ...one }) => ({
        ...one,
        roleId: roles.at(-1)!.id,
        curveId: curves.at(-1)!.id,
        ...(isLeft(costAccounts, costAccountId) && { costAccountId: costAccountId! }),
      })),
    resources: resources.map((one) => ({
      ...one,
      shiftId: shifts.at(-1)!.id,
      roleIds: one.roleIds!.filter((id) => isLeft(roles, id)),
      ...(one.name === 'Edited' && { pricePerUnit: 12, codes: {} }),
    })),
    activities: activities.map((one) =>
      one.name === 'Edited'
        ? { ...one, codes: {}, notebook: { Access: 'By the east gate' }, userFields: { Crew: 'B' }, steps: [] }
        : one,
    ),
  };
}

/** All that a project says in its registers, with names in place of ids. */
function told(schedule: Schedule) {
  // The fields that hold ids of other records, each with the list in which the id is looked up.
  const lists: Record<string, readonly { id: string; name: string }[] | undefined> = {
    activityId: schedule.activities,
    resourceId: schedule.resources,
    roleId: schedule.roles,
    roleIds: schedule.roles,
    shiftId: schedule.shifts,
    curveId: schedule.curves,
    costAccountId: schedule.costAccounts,
    sourceId: schedule.fundingSources,
  };
  const nameIn = (field: string, id: string) => lists[field]!.find((record) => record.id === id)?.name;
  const { roles, shifts, curves, costAccounts, obs, registers, budgetChanges, fundingSources, funding } = schedule;
  const { resources, assignments, expenseCategories } = schedule;
  const parts = { roles, shifts, curves, costAccounts, obs, registers, budgetChanges, fundingSources, funding };
  const ofActivities = schedule.activities.map(({ code, codes, userFields, notebook, steps }) => ({
    code,
    codes,
    userFields,
    notebook,
    steps,
  }));
  // A record's own id is dropped, as the same record may have another one after an import.
  // References become names, so a role id that leads nowhere shows as null in its list and fails
  // the comparison.
  const text = JSON.stringify({ ...parts, resources, assignments, expenseCategories, ofActivities }, (field, value) => {
    if (field === 'id') return undefined;
    if (!Object.hasOwn(lists, field)) return value;
    return Array.isArray(value) ? value.map((id) => nameIn(field, id)) : nameIn(field, value);
  });
  // Fields that are undefined vanish in the text, so a missing field and an undefined one count as
  // the same.
  return JSON.parse(text);
}

/**
 * The command returns no bytes, so they are taken from the last call to the mocked saveBlob. It
 * has to be the last, since a test may export several times.
 */
async function exported(): Promise<Uint8Array> {
  await exportXer.run();
  const [, blob] = vi.mocked(saveBlob).mock.lastCall!;
  return new Uint8Array(await (blob as Blob).arrayBuffer());
}

/**
 * Gives every expense the same vendor, which also serves as the mark by which one export differs
 * from another.
 */
const withVendor = (schedule: Schedule, Vendor: string) =>
  mapRegister(schedule, 'expenses', (row) => ({ ...row, values: { ...row.values, Vendor } }));

/** Opens a file of P6, and enters other vendors than it has. */
function openFromP6() {
  // Writing and reading the file gives the project an origin in P6. The file says Somebody, and
  // the commit then enters ACME, so there is already an edit that P6 has not seen.
  replaceProject(readXerSchedule(openXerFile(exportXerFile(withVendor(begunHere, 'Somebody')).bytes)));
  projectStore.getState().commit(withVendor(project(), 'ACME'), 'Edit');
}

beforeEach(() => {
  vi.mocked(askToConfirm).mockResolvedValue(true);
  vi.mocked(askBeforeLoss).mockResolvedValue(true);
});

test.each([
  ['begun here', () => replaceProject(begunHere)],
  ['from P6', openFromP6],
])('what has been entered since the export of a project %s outlasts the answer from P6', async (_, open) => {
  open();
  const sent = await exported();
  projectStore.getState().commit(edited(project()), 'Edit');
  const entered = told(project());
  await importScheduleBytes('answer.xer', sent);
  expect(projectStore.getState().status).toMatch(/^Updated/);
  expect(told(project())).toEqual(entered);
  // P6 goes on knowing each record by the number that it has there.
  const [first, next] = [sent, await exported()].map((file) => openXerFile(file));
  const numbers = {
    PROJCOST: 'cost_item_id',
    BUDGCHNG: 'budg_chng_id',
    ACCOUNT: 'acct_id',
    ROLES: 'role_id',
    SHIFT: 'shift_id',
  };
  // The second export may lack numbers, as records were deleted, but it may have none that the
  // first did not have. A known record that got a new number would fail here.
  for (const [table, id] of Object.entries(numbers))
    expect(first[table].map((row) => row[id])).toEqual(expect.arrayContaining(next[table].map((row) => row[id])));
});

/** Enters an expense, and a step of each activity. */
function enter(name: string) {
  // Adds one expense to the second activity and one step to each activity, in a single commit, so
  // that one undo takes back all of it.
  const { activities, registers, ...others } = project();
  const expense = { id: name, activityId: activities[1].id, values: { 'Expense Item': name } };
  const step = { id: name, name, weight: 1, pct: 0 };
  const more: Schedule = {
    ...others,
    activities: activities.map((one) => ({ ...one, steps: [...(one.steps ?? []), step] })),
    registers: { expenses: [...registers!.expenses!, expense] },
  };
  projectStore.getState().commit(more, 'Edit');
}

test.each([
  ['begun here', () => replaceProject(begunHere)],
  ['from P6', openFromP6],
])('the answer to any export of a project %s keeps what was entered since, exported or not', async (_, open) => {
  // The exports are: 0 before any edit, 1 with the edits and Crane hire, 2 with Permit too, 3 the
  // same as 2, and 4 with Scaffold. Number 3 is not tried, having the same content as 2. Insurance
  // is in none of them.
  for (const answered of [0, 1, 2, 4]) {
    open();
    const sent = [await exported()];
    projectStore.getState().commit(edited(project()), 'Edit');
    enter('Crane hire');
    sent.push(await exported());
    enter('Permit');
    // Nothing has changed before the last one.
    sent.push(await exported(), await exported());
    enter('Scaffold');
    sent.push(await exported());
    enter('Insurance');
    const { sentBefore } = project();
    // This takes back Insurance, which was never sent, and Scaffold, which was. The answer to
    // export 4 still has Scaffold, and must not bring it back.
    for (const _ of ['Insurance', 'Scaffold']) projectStore.getState().undo();
    // Undo changes the schedule but not the memory of what was sent, for a file that has left
    // cannot be taken back.
    expect(project().sentBefore).toBe(sentBefore);
    const entered = told(project());
    await importScheduleBytes('answer.xer', sent[answered]);
    expect([answered, told(project())]).toEqual([answered, entered]);
  }
});

test('what P6 has recorded on the same record does not hide which export it answers', async () => {
  openFromP6();
  const sent = readXerSchedule(openXerFile(await exported()));
  // This is the answer to the first export, with a cost that no export had. The vendor in it is
  // still ACME, although two later exports have sent others.
  const paid = mapRegister(sent, 'expenses', (row) => ({ ...row, values: { ...row.values, 'Actual Cost': '40' } }));
  for (const vendor of ['Better Ltd', 'Best Ltd']) {
    projectStore.getState().commit(withVendor(project(), vendor), 'Edit');
    await exported();
  }
  await importScheduleBytes('answer.xer', exportXerFile(paid).bytes);
  // Both sides count: the vendor entered here last stays, and the cost recorded in P6 arrives.
  for (const { values } of project().registers!.expenses!)
    expect(values).toMatchObject({ Vendor: 'Best Ltd', 'Actual Cost': expect.stringContaining('40') });
});

test('what P6 deletes of the last of several exports is gone', async () => {
  openFromP6();
  await exported();
  enter('Crane hire');
  enter('Fence');
  const sent = readXerSchedule(openXerFile(await exported()));
  // Fence is only in the second export. An answer that has Fence but lacks Crane hire therefore
  // differs from an answer to the first, which would lack both.
  const withoutCrane = sent.registers!.expenses!.filter(({ values }) => values['Expense Item'] !== 'Crane hire');
  const { bytes } = exportXerFile({ ...sent, registers: { expenses: withoutCrane } });
  await importScheduleBytes('answer.xer', bytes);
  const expenses = project().registers!.expenses!.map(({ values }) => values['Expense Item']);
  expect(expenses).toEqual(['Edited', 'Renamed', 'Deleted', 'Kept', 'Fence']);
});

test.each([
  ['was deleted there if the answer has what else was exported', 'Best Ltd', 4],
  ['stays if nothing tells that the file answers the export', 'ACME', 5],
])('an activity that was added here and that P6 lacks %s', async (_, vendor, count) => {
  // The first export says ACME. With Best Ltd the second one differs from it in more than the new
  // activity, so the answer shows which export it belongs to. With ACME again, an answer without
  // the activity looks just like an answer to the first, which never had it, so it is kept: 4
  // activities and 1.
  openFromP6();
  await exported();
  const approval = makeActivity({ id: 'own', code: 'OWN', name: 'Approval' });
  const { activities, ...others } = withVendor(project(), vendor);
  projectStore.getState().commit({ ...others, activities: [...activities, approval] }, 'Edit');
  const sent = readXerSchedule(openXerFile(await exported()));
  const left = sent.activities.filter(({ name }) => name !== 'Approval');
  await importScheduleBytes('answer.xer', exportXerFile({ ...sent, activities: left }).bytes);
  expect(project().activities).toHaveLength(count);
});

test.each(['here', 'in P6'])('an activity that was added here is known after it got another name %s', async (where) => {
  openFromP6();
  const approval = makeActivity({ id: 'own', code: 'OWN', name: 'Approval' });
  const { activities, ...others } = withVendor(project(), 'Best Ltd');
  projectStore.getState().commit({ ...others, activities: [...activities, approval] }, 'Edit');
  const renamed = (schedule: Schedule): Schedule => ({
    ...schedule,
    activities: schedule.activities.map((one) => (one.code === 'OWN' ? { ...one, name: 'Permit' } : one)),
  });
  const sent = readXerSchedule(openXerFile(await exported()));
  // The link refers to the activity by its id, so it shows afterwards whether the activity was
  // recognised or replaced by another.
  projectStore.setState({ links: [{ elementId: 'gate', activityId: 'own', profileId: 'install' }] });
  if (where === 'here') projectStore.getState().commit(renamed(project()), 'Edit');
  // Only one side renames: either the project after the export, with the file coming back as sent,
  // or the file alone.
  await importScheduleBytes('answer.xer', exportXerFile(where === 'here' ? sent : renamed(sent)).bytes);
  const [{ activityId }] = projectStore.getState().links;
  // The activity with this code must be the one that the link leads to, and the count of 5 below
  // rules out a second copy.
  expect(project().activities.filter(({ code }) => code === 'OWN')).toMatchObject([{ id: activityId }]);
  expect(project().activities).toHaveLength(5);
});

// The vendor was Somebody in the file from P6, ACME in the export and Better Ltd after it. An
// answer with either of the first two brings nothing new, so the later entry stays; only a value
// that was never here counts as a change made in P6.
test.each([
  ['as it was before the export', 'Somebody', 'Better Ltd'],
  ['as it was sent', 'ACME', 'Better Ltd'],
  ['changed in P6', 'Chosen in P6', 'Chosen in P6'],
])('a value that comes back %s', async (_, inAnswer, expected) => {
  openFromP6();
  const sent = readXerSchedule(openXerFile(await exported()));
  projectStore.getState().commit(withVendor(project(), 'Better Ltd'), 'Edit');
  await importScheduleBytes('answer.xer', exportXerFile(withVendor(sent, inAnswer)).bytes);
  const vendors = project().registers!.expenses!.map(({ values }) => values.Vendor);
  // The set has one member only if all the expenses ended with the same vendor.
  expect(new Set(vendors)).toEqual(new Set([expected]));
});

test('an export is still to be saved, except for its answer', async () => {
  replaceProject(begunHere);
  const sent = await exported();
  expect(lossByLeaving()).toContain('exported');
  // Forgets the calls made so far but keeps the answer, so that only the import below is counted.
  vi.mocked(askBeforeLoss).mockClear();
  await importScheduleBytes('answer.xer', sent);
  expect(askBeforeLoss).not.toHaveBeenCalled();

  await exported();
  // Now the planner refuses. The other project must then be asked about and leave the open one as
  // it is.
  vi.mocked(askBeforeLoss).mockResolvedValue(false);
  await importScheduleBytes('stranger.xer', exportXerFile(exampleProject({ Z: {} }, [], { projectCode: 'Z' })).bytes);
  expect(project().activities).toHaveLength(begunHere.activities.length);
});

test('names keep the letters that a file of P6 cannot hold', async () => {
  replaceProject(exampleProject({ A: { name: 'Σκάψιμο' } }, [], { projectName: 'Γέφυρα' }));
  // The Greek letters do not survive in the file, so both names come back different from what they
  // are here. That must neither hide that the file is an answer nor count as a renaming in P6.
  await importScheduleBytes('answer.xer', await exported());
  expect(projectStore.getState().status).toMatch(/^Updated/);
  expect(project()).toMatchObject({ projectName: 'Γέφυρα', activities: [{ name: 'Σκάψιμο' }] });
});
