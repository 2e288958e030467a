/*
 * Checks that whatever people attach to activities stays with the right ones when newer issues of
 * the same plan are imported, rows are pasted from spreadsheets and a copy is merged back. Each
 * test starts with `begin`, which stores a source project and a copy of it in a memory place.
 * Later steps open one of the two by its id, change it and save it, so control passes between the
 * global `projectStore` and the stored projects. Most assertions compare by activity name, because
 * the names hold while numbers shift from issue to issue. A merge acts on the open project, so the
 * copy has to be the one opened last before it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { pasteCells } from '../commands/activities/paste-cells';
import { runCommand } from '../commands/command';
import { enterMemoryPlace } from '../commands/database/memory-place.fixture';
import { createReflection, mergeOpenReflection } from '../commands/database/reflections';
import { exportMspdi, exportXer } from '../commands/files/export-schedule';
import { importScheduleBytes } from '../commands/files/import-schedule';
import { openProjectFromBackend } from '../commands/files/open-from-backend';
import { saveProjectToBackend } from '../commands/files/save-to-backend';
import { runSchedule } from '../commands/run-schedule';
import { recalculateAssignmentCosts } from '../core/cost/costs-by-date';
import { assignBaseline, createBaseline } from '../core/edits/baselines';
import { storePeriodPerformance } from '../core/edits/periods';
import { makeActivity } from '../core/schedule/activity';
import { exampleAssignment, exampleProject, exampleResource } from '../core/schedule/example-project.fixture';
import type { Schedule } from '../core/schedule/schedule';
import { writeMspXml } from '../interchange/mspdi/write-schedule';
import type { ProjectFile } from '../interchange/project-file';
import { exportXer as writeXer } from '../interchange/xer/write-schedule';
import { pasteIntoSheet } from '../msp/sheet/paste-rows';
import { saveBlob } from '../platform/files';
import { projectStore } from '../state/project-store';
import { askBeforeLoss, askToConfirm } from '../ui/dialogs/questions';

// The rest of the module stays real. Only `saveBlob` is replaced, so that `exported` can pick the
// written file out of the recorded call.
vi.mock('../platform/files', async (original) => ({ ...(await original()), saveBlob: vi.fn() }));
vi.mock('../ui/dialogs/questions');
vi.stubGlobal('document', { hidden: true });

/**
 * This is the getter, not a state. Calling it anew each time matters, because a state held across
 * an import or a `setSchedule` would show the older schedule.
 */
const project = projectStore.getState;
const open = () => project().schedule!;
const named = (name: string, { activities } = open()) => activities.find((activity) => activity.name === name)!;

/** A file of a chain of work, in which all is numbered by its place: whatever is inserted takes the numbers of the next. */
function issue(format: string, tasks: string): [string, Uint8Array] {
  // 'Dig 40, Slab 40' becomes { Dig: '40', Slab: '40' }, and the order of the keys is the order of
  // the chain. A name may occur only once in a list, as a second one would overwrite the first.
  const hours = Object.fromEntries(tasks.split(', ').map((task) => task.split(' ')));
  const names = Object.keys(hours);
  const codeOf = (place: number) => `A${place + 1}`;
  // Codes follow the place alone: Dig is A1 in 'Dig 40, Slab 40' but A2 once 'Survey 8' stands
  // before it. With the first name cut off, index 0 belongs to the second task, so the first link
  // reads 'A1 FS A2'.
  const schedule = exampleProject(
    Object.fromEntries(names.map((name, place) => [codeOf(place), { name, hours: Number(hours[name]), wbsId: 'w' }])),
    names.slice(1).map((_, place) => `${codeOf(place)} FS ${codeOf(place + 1)}`),
    {
      wbs: [{ id: 'w', parentId: null, code: 'CIV', name: 'Civil', seq: 0 }],
      resources: [exampleResource('crew', { name: 'Crew' })],
      assignments: names.map((_, place) => exampleAssignment(codeOf(place), 'crew', { budgetQty: 8, remainingQty: 8 })),
    },
  );
  if (format === 'xml') return ['plan.xml', new TextEncoder().encode(writeMspXml(schedule))];
  return ['plan.xer', writeXer(schedule).bytes];
}

/** The open project as it goes out to another program. */
async function exported(format: 'xer' | 'xml'): Promise<[string, Uint8Array]> {
  await runCommand(format === 'xer' ? exportXer : exportMspdi);
  // `update` opens the stored project again, so what the export has left in the open one must be
  // stored first, or the later import would not find it.
  await saveProjectToBackend();
  const [name, content] = vi.mocked(saveBlob).mock.lastCall!;
  return [name, new Uint8Array(await (content as Blob).arrayBuffer())];
}

/** Each has other work before that of the last one, so all ids and Activity IDs pass on. */
const issues = [
  'Dig 40, Slab 40, Walls 40, Roof 40',
  'Survey 8, Dig 40, Slab 40, Drain 16, Walls 48, Roof 40',
  'Fence 8, Survey 8, Dig 40, Slab 40, Drain 16, Walls 56, Roof 40',
  'Permit 8, Fence 8, Survey 8, Dig 40, Slab 40, Drain 16, Walls 64, Roof 40',
];

/**
 * Both are set by `begin`: it enters a new memory place for each test and fills in the id of the
 * copy. Nothing that reads them may run before it.
 */
let place: ReturnType<typeof enterMemoryPlace>;
const idOf = { source: 'a', copy: '' };
type Side = keyof typeof idOf;

beforeEach(() => {
  // The reset also takes away the answers given to mocks and the recorded `saveBlob` calls, so the
  // two answers below have to be set after it.
  vi.resetAllMocks();
  vi.mocked(askBeforeLoss).mockResolvedValue(true);
  vi.mocked(askToConfirm).mockResolvedValue(true);
  // Sessions are counted on, as no two have one number.
  projectStore.setState({ ...projectStore.getInitialState(), session: project().session });
});

/** The first issue with what people enter beside it, linked to a model, and a copy of that. */
async function begin(format: string): Promise<void> {
  // The activities get their ids in this import. All that is entered below refers to those ids, so
  // it has to be read from the open schedule and not from the fixture.
  await importScheduleBytes(...issue(format, issues[0]));
  runSchedule();
  const { activities } = open();
  const steps = [{ id: 's', name: 'Formwork', weight: 1, pct: 0 }];
  const { schedule: planned, baseline } = createBaseline(open(), 'Tender');
  const agreed = assignBaseline(planned, baseline.id);
  // Notes and register rows carry the name of their activity as it is now. `namesInSource` later
  // sets that recorded name beside the name found through the id.
  const entered: Schedule = {
    ...agreed,
    activities: agreed.activities.map((one) => ({ ...one, notes: `On ${one.name}`, steps })),
    registers: { issues: activities.map(({ id, name }) => ({ id, activityId: id, values: { 'Issue Name': name } })) },
  };
  const priced = [...open().resources, exampleResource('own', { name: 'Site crew' })];
  // The helper is given an empty activity, which the spread then replaces with the imported id of
  // the first one, Dig. Dig thus has two assignments of different quantity, 8 units from the file
  // and 4 entered here, which tells their costs apart.
  const ofCrew = { ...exampleAssignment('', 'own', { budgetQty: 4, remainingQty: 4 }), activityId: activities[0].id };
  const { schedule: withCosts } = recalculateAssignmentCosts({
    ...entered,
    resources: priced.map((one) => ({ ...one, pricePerUnit: 50 })),
    assignments: [...entered.assignments, ofCrew],
  });
  const { schedule } = storePeriodPerformance(withCosts, entered.dataDate!);
  place = enterMemoryPlace();
  // The element id is simply the activity's name, so a link that has moved to other work shows up
  // as a pair of unequal names.
  const links = activities.map(({ id, name }) => ({ elementId: name, activityId: id, profileId: 'install' }));
  const paths = activities.map(({ id, name }) => ({
    id,
    name,
    activityId: id,
    elementIds: [],
    points: [],
    orient: true,
  }));
  // The source must be stored before the reflection is made, since that is asked for by the stored
  // id.
  place.save(idOf.source, schedule, { links, paths });
  await createReflection(idOf.source);
  // The place holds two projects by now, the source first and its reflection second.
  idOf.copy = place.ids()[1];
}

async function update(side: Side, file: [string, Uint8Array]): Promise<void> {
  await openProjectFromBackend(idOf[side]);
  await importScheduleBytes(...file);
  // The import has to be taken as an update of the open project. Without this check, a file that
  // was imported in some other way could fail much later and less clearly.
  expect(project().status).toMatch(/^Updated /);
  await saveProjectToBackend();
  // Which one was last is told in milliseconds.
  await new Promise((resolve) => setTimeout(resolve, 2));
}

/** All activities as rows for a spreadsheet, the last first, with other days for one of them. */
function rowsFor(titles: string, idOfRow: (place: number) => string, changed: string, days: number): string {
  // Durations are written in days of 8 hours: 40 hours become 5. The row's id is taken from the
  // place in the plan, before the rows are turned round.
  const rows = open().activities.map(({ name, originalDurationHours }, place) =>
    [idOfRow(place), name, name === changed ? days : originalDurationHours! / 8].join('\t'),
  );
  // With the last activity first, rows can't be matched by their order, only by what they contain.
  return [titles, ...rows.reverse()].join('\r\n');
}

/**
 * In the copy, work takes longer, and something new comes between it and the next. In the source, other work gets shorter. Both
 * are told by rows from a spreadsheet.
 */
async function edit(): Promise<void> {
  await openProjectFromBackend(idOf.source);
  const titles = 'Activity ID\tActivity Name\tOriginal Duration';
  // Roof goes from 5 days to 3, that is 24 hours, which `editedPlan` expects. The Activity IDs are
  // read from the open plan, as they differ after each update.
  await pasteCells(rowsFor(titles, (place) => open().activities[place].code, 'Roof', 3));
  await saveProjectToBackend();
  await openProjectFromBackend(idOf.copy);
  // The summary task has the first row.
  pasteIntoSheet(rowsFor('ID\tTask Name\tDuration', (place) => String(place + 2), 'Slab', 10));
  const [{ id: slab, wbsId }, { id: walls }] = [named('Slab'), named('Walls')];
  const last = (hours: number) => ({ originalDurationHours: hours, remainingDurationHours: hours });
  // The event shares the WBS element of Slab. The link from Slab to whatever followed it stays, so
  // the two new links come on top of the chain.
  const event = makeActivity({ id: 'event', code: 'EV', name: 'Delay', wbsId, ...last(8) });
  project().setSchedule({ ...open(), activities: [...open().activities, event] });
  const link = { type: 'FS', lagHours: 0 } as const;
  project().addRelationship({ ...link, id: 'one', predecessorId: slab, successorId: event.id });
  project().addRelationship({ ...link, id: 'two', predecessorId: event.id, successorId: walls });
  await saveProjectToBackend();
}

/** All that names activities in the source, by their names. */
function namesInSource() {
  const { schedule, links, paths } = place.project(idOf.source);
  const { activities, registers, periods, baselines, assignments, resources } = schedule!;
  // Gives undefined for an id that has no activity any more, so lost work differs from moved work
  // in a failed comparison.
  const nameOf = (id: string | null) => activities.find((activity) => activity.id === id)?.name;
  // Pairs hold the recorded name and the present one. If ids went by number, the link of Dig would
  // read ['Dig', 'Survey'] after the second issue, instead of ['Dig', 'Dig']. Lists with single
  // names show which activities still have steps, a baseline start and so on; newly inserted work
  // must not turn up in them.
  return {
    links: links.map(({ elementId, activityId }) => [elementId, nameOf(activityId)]),
    paths: paths.map(({ name, activityId }) => [name, nameOf(activityId)]),
    notes: activities.flatMap(({ name, notes }) => (notes ? [[notes.slice(3), name]] : [])),
    issues: registers!.issues!.map(({ activityId, values }) => [values['Issue Name'], nameOf(activityId)]),
    steps: activities.flatMap(({ name, steps }) => (steps ? [name] : [])),
    agreed: activities.flatMap(({ name, baselineStart }) => (baselineStart === null ? [] : [name])),
    stored: Object.keys(baselines![0].ids).map(nameOf),
    closed: Object.keys(periods![0].actuals).map(nameOf),
    costs: assignments.flatMap(({ activityId, resourceId, budgetCost }) =>
      nameOf(activityId) === 'Dig' ? [[resources.find(({ id }) => id === resourceId)?.name, budgetCost]] : [],
    ),
  };
}

/** The work of the source with its hours, and what follows on what. */
function planOfSource() {
  const { activities, relationships } = place.schedule(idOf.source);
  const nameOf = (id: string) => activities.find((activity) => activity.id === id)!.name;
  return {
    work: activities.map(({ name, originalDurationHours }) => `${name} ${originalDurationHours}`).sort(),
    links: relationships.map((link) => `${nameOf(link.predecessorId)}, ${nameOf(link.successorId)}`).sort(),
  };
}

/** An issue with all that `edit` does. */
function editedPlan(tasks: string) {
  // The edits of both sides are laid over the issue: Slab 80 from the copy's 10 days, Roof 24 from
  // the source's 3. Both texts must occur in the issue as they are, so each issue keeps Slab and
  // Roof at 40.
  const work = tasks.replace('Slab 40', 'Slab 80').replace('Roof 40', 'Roof 24').split(', ');
  const names = work.map((task) => task.split(' ')[0]);
  const links = names.slice(1).map((name, place) => `${names[place]}, ${name}`);
  return { work: [...work, 'Delay 8'].sort(), links: [...links, 'Slab, Delay', 'Delay, Walls'].sort() };
}

/**
 * Each number is an index into `issues`. The updates run in the order given, which decides which
 * side has the newer import when both took the same issue.
 */
const cases: [string, [Side, number][]][] = [
  ['the source', [['source', 1]]],
  ['the copy', [['copy', 1]]],
  [
    'both, the copy last,',
    [
      ['source', 1],
      ['copy', 1],
    ],
  ],
  [
    'both, the source last,',
    [
      ['copy', 1],
      ['source', 1],
    ],
  ],
  [
    'the source, and then the copy with a later issue,',
    [
      ['source', 1],
      ['copy', 2],
    ],
  ],
  [
    'the copy, and then the source with a later issue,',
    [
      ['copy', 1],
      ['source', 2],
    ],
  ],
];

/** The file that a project has come with, and those that follow: a plan of P6 may go to somebody with Microsoft Project. */
const formats = [
  ['xer', 'xer'],
  ['xml', 'xml'],
  ['xer', 'xml'],
] as const;

// Three pairs of formats by six cases make 18 runs. The title takes its words from the tuple in
// order, so the first three items must stay as they are.
test.each(formats.flatMap(([first, format]) => cases.map(([who, updates]) => [first, who, format, updates] as const)))(
  'all in a plan from an %s file keeps its activity: the same again, an update of %s from an %s file, rows from spreadsheets, a merge',
  async (first, _, format, updates) => {
    await begin(first);
    const names = namesInSource();
    // Importing the first issue a second time must change nothing, before any newer one is tried.
    await update('source', issue(format, issues[0]));
    expect(namesInSource()).toEqual(names);
    for (const [side, number] of updates) await update(side, issue(format, issues[number]));
    await edit();
    await mergeOpenReflection();
    // `edit` leaves the copy open for the merge. The outcome has to follow the highest issue that
    // either side took: with the source at 1 and the copy at 2, that is `issues[2]`.
    expect(planOfSource()).toEqual(editedPlan(issues[Math.max(...updates.map(([, number]) => number))]));
    expect(namesInSource()).toEqual(names);
    // The last issue is newer than any in the cases, so this also tests that the source can still
    // be updated after a merge.
    await update('source', issue(format, issues[3]));
    expect(namesInSource()).toEqual(names);
  },
);

/** What somebody adds to the contractor's plan, between Slab and Walls and under an element of its own. */
function addPermit(): void {
  const wbs = { id: 'wbs-own', parentId: named('Slab').wbsId, code: 'OWN', name: 'Authorities', seq: 9 };
  const hours = { originalDurationHours: 16, remainingDurationHours: 16 };
  // A5 is free beside the four tasks of the first issue, but in the second issue Walls has that
  // number. The clash is what `isAlone` looks for.
  const permit = makeActivity({ id: 'act-own', code: 'A5', name: 'Permit', wbsId: wbs.id, notes: 'By post', ...hours });
  const link = { type: 'FS', lagHours: 0 } as const;
  const fee = { id: 'expenses-own', activityId: permit.id, values: { 'Expense Item': 'Fee', 'Budgeted Cost': '500' } };
  const { activities, relationships, registers } = open();
  project().setSchedule({
    ...open(),
    wbs: [...open().wbs, wbs],
    activities: [...activities, permit],
    relationships: [
      ...relationships,
      { ...link, id: 'rel-before', predecessorId: named('Slab').id, successorId: permit.id },
      { ...link, id: 'rel-after', predecessorId: permit.id, successorId: named('Walls').id },
    ],
    registers: { ...registers, expenses: [...(registers?.expenses ?? []), fee] },
  });
  projectStore.setState({
    links: [...project().links, { elementId: 'Gate', activityId: permit.id, profileId: 'new' }],
  });
}

/** All that belongs to it by now. */
function permitIn({ schedule, links }: Pick<ProjectFile, 'schedule' | 'links'>) {
  const { activities, relationships, wbs, registers } = schedule!;
  const permits = activities.filter(({ name }) => name === 'Permit');
  const nameOf = (id: string) => activities.find((activity) => activity.id === id)!.name;
  // All matches are returned, not just the first, so a Permit that was doubled by an import or a
  // merge fails the comparison with a list of one.
  return permits.map(({ id, code, notes, wbsId }) => ({
    notes,
    element: wbs.find((element) => element.id === wbsId)?.name,
    isAlone: activities.filter((one) => one.code === code).length === 1,
    before: relationships.flatMap((link) => (link.successorId === id ? nameOf(link.predecessorId) : [])),
    after: relationships.flatMap((link) => (link.predecessorId === id ? nameOf(link.successorId) : [])),
    expenses: registers!.expenses!.flatMap(({ activityId, values }) =>
      activityId === id ? values['Expense Item'] : [],
    ),
    model: links.flatMap(({ activityId, elementId }) => (activityId === id ? elementId : [])),
  }));
}

const wholePermit = {
  notes: 'By post',
  element: 'Authorities',
  isAlone: true,
  before: ['Slab'],
  after: ['Walls'],
  expenses: ['Fee'],
  model: ['Gate'],
};

test.each(['xer', 'xml'])(
  'what was added here to the plan of an %s file outlasts all that comes back',
  async (format) => {
    await begin(format);
    await openProjectFromBackend(idOf.source);
    addPermit();
    await saveProjectToBackend();
    for (const number of [0, 1]) {
      await update('source', issue(format, issues[number]));
      expect(permitIn(project())).toEqual([wholePermit]);
      // The dates of the file know nothing of its links.
      expect(project().scheduleDirty).toBe(true);
    }
    // This issue lacks Drain and Walls, which the one before had. Permit must stay with its link
    // from Slab, while its link to Walls goes with Walls.
    await update('source', issue(format, 'Survey 8, Dig 40, Slab 40, Roof 40'));
    // The first round, with null, looks at the result of that update. The next two send the
    // project out and take it back in each format, which must neither double Permit nor bring back
    // what was dropped.
    for (const program of [null, 'xer', 'xml'] as const) {
      if (program) await update('source', await exported(program));
      expect(permitIn(project())).toEqual([{ ...wholePermit, after: [] }]);
      const names = open().activities.map(({ name }) => name);
      expect(names.sort()).toEqual(['Dig', 'Permit', 'Roof', 'Slab', 'Survey']);
    }
  },
);

const additions = (['source', 'copy'] as const).flatMap((side) =>
  (['xer', 'xml'] as const).map((format) => ({ side, format })),
);

test.each(additions.flatMap((added) => cases.map(([updated, updates]) => ({ ...added, updated, updates }))))(
  'what was added in the $side is in the source after an update of $updated from an $format file, and a merge',
  async ({ side, format, updates }) => {
    await begin(format);
    await openProjectFromBackend(idOf[side]);
    addPermit();
    await saveProjectToBackend();
    for (const [updated, number] of updates) await update(updated, issue(format, issues[number]));
    await openProjectFromBackend(idOf.copy);
    await mergeOpenReflection();
    // What the model shows is the source's own.
    const model = side === 'source' ? ['Gate'] : [];
    expect(permitIn(place.project(idOf.source))).toEqual([{ ...wholePermit, model }]);
    const codes = place.schedule(idOf.source).activities.flatMap(({ name, code }) => (name === 'Permit' ? [] : code));
    // Without Permit, the codes must still run A1, A2, A3 and on in the order of the plan, so the
    // added work has taken no number from the contractor's.
    if (format === 'xer') expect(codes).toEqual(codes.map((_, row) => `A${row + 1}`));
  },
);

test.each(['xer', 'xml'] as const)(
  'what a copy has got from an %s export of its source is there once after a merge',
  async (format) => {
    await begin('xer');
    await openProjectFromBackend(idOf.source);
    addPermit();
    const file = await exported(format);
    await update('copy', file);
    await mergeOpenReflection();
    expect(permitIn(place.project(idOf.source))).toEqual([wholePermit]);
  },
);

test.each(['source', 'copy'] as const)(
  'work that was added in the %s is one, once both have taken an export of it',
  async (side) => {
    await begin('xer');
    await openProjectFromBackend(idOf[side]);
    addPermit();
    const file = await exported('xml');
    // The side that added the work takes its own export first, and then the other side meets it
    // for the first time.
    for (const one of [side, side === 'copy' ? 'source' : 'copy'] as const) await update(one, file);
    await openProjectFromBackend(idOf.source);
    // Only the source gets the new note. If its Permit came by the XML file, the note shows that
    // the merge kept the source's edit.
    project().updateActivity(named('Permit').id, { notes: 'By hand' });
    await saveProjectToBackend();
    await openProjectFromBackend(idOf.copy);
    await mergeOpenReflection();
    const permits = place.schedule(idOf.source).activities.filter(({ name }) => name === 'Permit');
    // An XML file has no Activity IDs.
    expect(permits).toMatchObject([side === 'copy' ? { notes: 'By hand' } : { code: 'A5' }]);
  },
);

test('a merge that would take links from the model says so', async () => {
  await begin('xer');
  // Roof is left out, and with it one of the four links and one of the four paths lose their
  // activity, which gives the counts in the message.
  await update('copy', issue('xer', 'Dig 40, Slab 40, Walls 40'));
  // The answer changes only after the update, so that the refusal meets the question of the merge.
  // The merge then gives an empty text and leaves the stored source as it was.
  vi.mocked(askBeforeLoss).mockResolvedValue(false);
  const before = place.project(idOf.source);
  expect(await mergeOpenReflection()).toBe('');
  expect(vi.mocked(askBeforeLoss).mock.lastCall?.[0]).toContain(
    '\n\nThe merged plan lacks the tasks of 1 of 4 links and 1 of 4 equipment paths. This work would be lost,',
  );
  expect(place.project(idOf.source)).toEqual(before);
});
