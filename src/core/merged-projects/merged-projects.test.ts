/*
 * Follows projects through mergeProjects, an edit and splitProjects, and compares what comes out
 * with what went in. The helpers build small projects, put them together and take them apart; in
 * between, a test changes the whole by the planner's edits or by hand. Position decides the
 * expected ids: the first schedule gets the key p1 and the stored copy db0, the second p2 and db1.
 * As the helper gives all projects the same ids and Activity IDs, they clash by default, and it is
 * the keys and copies that must hold them apart.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../calendar/calendar';
import { wbsBudgetSummary } from '../cost/budget';
import { standardCurves } from '../cost/curves';
import { deleteActivities } from '../edits/activity-sets';
import { assignActivityCode } from '../edits/assigning';
import { assignBaseline, clearBaseline, createBaseline, projectBaselineName, setBaseline } from '../edits/baselines';
import { addCalendar } from '../edits/calendars';
import { addRecord } from '../edits/change-records';
import { type CodeTypeEdit, changeCodeValue, renameCodeType, withCodeTypeEdit } from '../edits/code-type-edits';
import { copyOfCurve } from '../edits/curves';
import { withDataDate } from '../edits/data-date';
import { addRate } from '../edits/dated-rates';
import { asOneProject } from '../edits/one-project';
import { withPriority, withProjectCode, withProjectDefaults } from '../edits/project-details';
import { deleteResource, newResource } from '../edits/resources';
import { newRole } from '../edits/roles';
import { newShift } from '../edits/shifts';
import { addUserField } from '../edits/user-fields';
import { addWbsElement, changeWbsElement } from '../edits/wbs';
import { scheduleProject } from '../engine/schedule-project';
import type { Relationship } from '../schedule/activity';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
  linkTexts,
  nightShifts,
} from '../schedule/example-project.fixture';
import { activityCalendar, followsMsProject } from '../schedule/lookups';
import { defaultLevelingOptions } from '../schedule/options';
import type { Resource } from '../schedule/resources';
import type { Schedule, WbsNode } from '../schedule/schedule';
import { isPlanSaved } from '../tasks/project/baseline-plans';
import { withTablesOf } from './member-sources';
import { activityProjectCode, isMultiProject } from './members';
import { mergeProjects } from './merge';
import { refusalWhileMerged } from './merged-edits';
import { splitProjects } from './split';

const node = (id: string, parentId: string | null = null): WbsNode => ({ id, parentId, code: id, name: id, seq: 0 });

function project(code: string, rest: Partial<Schedule> = {}): Schedule {
  // A1000 stands under the node w and A1010 under none, so a merge meets both cases: the first
  // goes to p1~w, the second to the band p1~__root. The fixture derives the ids from the names, as
  // in id-A1000.
  const activities = { A1000: { wbsId: 'w' }, A1010: {} };
  const own = exampleProject(activities, ['A1000 FS A1010'], {
    projectCode: code,
    projectName: `Project ${code}`,
    wbs: [node('w')],
  });
  // What a test passes replaces a field as a whole. A list given here is thus the complete list of
  // the project, not an addition to the one above.
  return { ...own, ...rest };
}

/**
 * A stored link knows its predecessor's project by the id of such a copy, so a test that writes
 * projectId db1 means the second project that is merged.
 */
const copiesOf = (index: number) => [{ place: 'office', id: `db${index}`, version: index }];
/**
 * Keys and copies both follow from the order of the arguments: the key counts from 1 and the copy
 * from 0, so p1 goes with db0. Swapping two projects changes every id that is expected of them.
 */
const merge = (...schedules: Schedule[]) =>
  mergeProjects(schedules.map((schedule, index) => ({ copies: copiesOf(index), schedule })));
/**
 * Leaves out the stored copies, which only matter to tests that open the result again; merge
 * numbers them afresh there by position.
 */
const split = (schedule: Schedule) => splitProjects(schedule).map((member) => member.schedule);

test('projects that were only opened together come apart as they were', () => {
  // The copy db1 is that of the second project below, so projectsOfLink knows the project by what
  // is stored of it and does not have to go by the Project ID.
  const predecessor = { projectId: 'db1', activityId: 'id-A1010' };
  const fromB = { predecessorProject: 'B', predecessorCode: 'A1010', predecessor };
  // The first two links differ in type and lag alone, and the third comes from a project that is
  // not open. Both kinds must return to this list in their old order, though the first two are
  // relationships of the whole in the meantime and the third waits in the member's rest.
  const a = project('A', {
    riskMatrix: { probability: [], impact: [], scores: [], high: 1, medium: 1 },
    sourceXer: { PROJECT: [{ proj_id: '1' }] },
    sentXer: { PROJECT: [{ proj_id: '1' }], TASK: [] },
    externalRelationships: [
      { ...fromB, successorId: 'id-A1000', type: 'SS', lagHours: 8 },
      { ...fromB, successorId: 'id-A1000', type: 'FF', lagHours: 0 },
      { predecessorProject: 'gone', predecessorCode: 'X', successorId: 'id-A1000', type: 'FS', lagHours: 0 },
    ],
  });
  const b = project('B', {
    obsId: 'boss',
    originalBudget: 500,
    registers: {
      documents: [
        { id: 'd', activityId: 'id-A1000', values: { Title: 'Plan' }, links: { activities: ['id-A1010'], wbs: ['w'] } },
      ],
    },
  });
  const merged = merge(a, b);
  expect([isMultiProject(merged), merged.projectCode, merged.projectName]).toEqual([true, 'A + B', '2 projects']);
  expect(merged.activities.map(({ id, wbsId }) => [id, wbsId])).toEqual([
    ['p1~id-A1000', 'p1~w'],
    ['p1~id-A1010', 'p1~__root'],
    ['p2~id-A1000', 'p2~w'],
    ['p2~id-A1010', 'p2~__root'],
  ]);
  // Without an id of its own, a joined link is named after its two ends. Both links run from
  // B.A1010 to p1~id-A1000, so the second would take the id of the first, and freeId appends -2.
  // The link from the project that is gone gets no entry here.
  const joining = merged.relationships.filter(({ id }) => id.startsWith('x~'));
  expect(joining.map(({ id }) => id)).toEqual(['x~B.A1010>p1~id-A1000', 'x~B.A1010>p1~id-A1000-2']);
  expect(merged.registers?.documents?.[0].links).toEqual({ activities: ['p2~id-A1010'], wbs: ['p2~w'] });
  // The whole of each input is compared, file tables included. These are not part of the merged
  // state: makeMember puts them in memberTables under the member's rest object, and splitting has
  // to find them by that same object.
  expect(splitProjects(merged)).toEqual([
    { copies: copiesOf(0), schedule: a },
    { copies: copiesOf(1), schedule: b },
  ]);
  // A schedule without members is split into itself, so callers need not ask first whether several
  // projects are open.
  expect(split(a)).toEqual([a]);
  // Other windows know nothing of the tables.
  expect(split(withTablesOf(merged, structuredClone(merged)))).toEqual([a, b]);
  expect(() => merge()).toThrow('No projects to open.');
});

// Three links into B meet three ends: the one from C is kept aside as C is not open, the one to a
// deleted activity is dropped, and the one from A to A1010 is joined.
test('links from projects that are not open wait with whatever their project becomes, as long as they lead somewhere', () => {
  const from = (predecessorProject: string, successorId: string) =>
    ({ predecessorProject, predecessorCode: 'A1000', successorId, type: 'FS', lagHours: 0 }) as const;
  const b = project('B', {
    externalRelationships: [from('C', 'id-A1000'), from('A', 'deleted'), from('A', 'id-A1010')],
  });
  const merged = merge(project('A'), b);
  expect(merged.relationships.filter(({ id }) => id.startsWith('x~'))).toHaveLength(1);
  // The one project keeps the ids it had in the whole, so B's A1000 is p2~id-A1000 in it and
  // becomes p1~p2~id-A1000 as it is opened first here. C now has the key p2, hence the
  // like-looking predecessor. The link that was joined before is an inner one by now, and its id
  // starts with p1~ instead of x~.
  const together = merge(asOneProject(merged), project('C'));
  expect(together.relationships.filter(({ id }) => id.startsWith('x~'))).toMatchObject([
    { predecessorId: 'p2~id-A1000', successorId: 'p1~p2~id-A1000' },
  ]);
});

/** The activities of a project as the next issue of its file has them: under other ids, and called as P6 calls them. */
const nextIssue = (schedule: Schedule): Schedule => {
  // The apostrophe makes each id a new one, so a link can no longer find its activity by the
  // stored id. The characters 3 to 7 of the id give back the first Activity ID, as id-A1000 gives
  // A1000, whatever a planner has called the activity since.
  const activities = schedule.activities.map((one) => ({ ...one, id: `${one.id}'`, code: one.id.slice(3, 8) }));
  const TASK = activities.map(({ id, code }) => ({ task_id: id, task_code: code }));
  // With these tables byCodeInFiles can look an activity up by what the file calls it, even after
  // its Activity ID in the schedule has changed.
  const sourceXer = { PROJECT: [{ proj_id: schedule.projectCode }], TASK };
  return { ...schedule, projectId: schedule.projectCode, sourceXer, activities };
};
/** Each activity gets the Activity ID of the next one. */
const renumbered = ({ activities, ...others }: Schedule): Schedule => ({
  ...others,
  activities: activities.map((one, place) => ({ ...one, code: `A${1010 + place * 10}` })),
});
/**
 * Takes away the Project ID as a clue: a link that still says A must then find its project by the
 * stored copy.
 */
const renamed = (schedule: Schedule): Schedule => ({ ...schedule, projectCode: 'A-DEC' });
const savedTogether = 'saved together';
/** From the first activity of one project to the second of another. */
const link: Relationship = {
  id: 'new',
  predecessorId: 'p1~id-A1000',
  successorId: 'p2~id-A1010',
  type: 'FS',
  lagHours: 0,
};

// Each row takes away some of the clues that lead to the predecessor: the Project ID, the
// activity's id or its Activity ID. In the last row the first activity is called A1010 when the
// link is saved, and the next issue calls it A1000 under another id. Going by A1010 would lead to
// the second activity, which is why predecessorOf prefers codeInFile to the code in the link.
test.each<[what: string, changes: (((schedule: Schedule) => Schedule) | typeof savedTogether)[]]>([
  ['another Project ID', [renamed]],
  ['the next issue', [nextIssue, renamed]],
  ['new Activity IDs', [renumbered]],
  ['the next issue, then new Activity IDs', [nextIssue, renamed, renumbered]],
  ['new Activity IDs, then the next issue', [nextIssue, savedTogether, renumbered, savedTogether, nextIssue, renamed]],
])('a link from another project outlasts %s', (_, changes) => {
  const opened = merge(project('A'), project('B'));
  // Splitting turns the added relationship into an external one of B, which stores the copy and
  // the activity that it comes from. The changes below are then made to A while it is alone.
  let [a, b] = split({ ...opened, relationships: [...opened.relationships, link] });
  // Another project that is called as the first was has nothing to do with it.
  const namesake = () => ({ copies: copiesOf(7), schedule: project('A') });
  // The namesake stands last on purpose. predecessorOf takes the last activity it finds, so if
  // projects were matched by their Project ID, the link would start from p3 instead of p1.
  const together = () =>
    mergeProjects([...[a, b].map((schedule, m) => ({ copies: copiesOf(m), schedule })), namesake()]);
  for (const change of changes) {
    // Saving together writes the link anew with what A is called by then, so that the next change
    // starts from the refreshed link. The namesake comes out as the third project and is dropped.
    if (change === savedTogether) [a, b] = split(together());
    else a = change(a);
  }
  // B has a link of its own from A1000 to A1010, so two relationships lead to this successor. The
  // joined ones are added after those of all members, and the last one is therefore the one from
  // A.
  const linked = together().relationships.findLast(({ successorId }) => successorId === link.successorId);
  expect(linked?.predecessorId).toBe(`p1~${a.activities[0].id}`);
});

test('a link leads to where its predecessor has moved', () => {
  const merged = merge(project('A'), project('B'), project('C'));
  // Only the node changes, while the id still starts with p1~. Splitting has to go by where the
  // activity stands and hand it to C.
  const activities = merged.activities.with(0, { ...merged.activities[0], wbsId: 'p3~w' });
  const [a, b, c] = split({ ...merged, activities, relationships: [...merged.relationships, link] });
  // C has an A1000 already, so the activity that moved in cannot keep that Activity ID. It is
  // recognised as the one that bears neither of the two usual IDs.
  const moved = c.activities.find(({ code }) => !['A1000', 'A1010'].includes(code))!;
  // New Activity IDs throughout C leave the id of the activity as the way to find it. The move has
  // also made the link from A1000 to A1010 within A one between projects; it starts from the same
  // activity, so it does not matter which of the two comes first.
  const [joining] = merge(a, b, renumbered(c)).relationships.filter(({ id }) => id.startsWith('x~'));
  expect(joining.predecessorId).toBe(`p3~${moved.id}`);
});

test('a link from another project keeps its elapsed lag through saving, opening and scheduling', () => {
  const merged = merge(project('A'), project('B'));
  // The 48 hours are elapsed time. From the end of work on Friday they run out on Sunday, and
  // A1000 starts on Monday at 8:00. Counted as working time of eight hours a day they would take
  // six working days, so the date shows at once when the flag is lost.
  const curing = { id: 'new', predecessorId: 'p1~id-A1010', successorId: 'p2~id-A1000', type: 'FS' } as const;
  let together = merge(
    ...split({ ...merged, relationships: [...merged.relationships, { ...curing, lagHours: 48, elapsedLag: true }] }),
  );
  // The second run schedules a link that has been scheduled, split and merged once more, so a flag
  // that is dropped on the way back shows up in its date too.
  for (const _run of ['first', 'second']) {
    const { schedule } = scheduleProject(together);
    // Work on A1010 ends on Friday 20 March.
    expect(schedule.activities.find(({ id }) => id === 'p2~id-A1000')?.start).toBe(at('2026-03-23 08:00'));
    together = merge(...split(schedule));
    expect(linkTexts(together)).toContain('A1010 FS+48e A1000');
  }
});

test('projects that become one keep the money of each in its band, and an Activity ID for each activity', () => {
  // Both projects use the ids bank and 1 for different things. The two banks differ in name, so
  // they must stay two sources, and each funding entry must still point to that of its own
  // project.
  const funded = (code: string, amount: number) =>
    project(code, {
      fundingSources: [{ id: 'bank', parentId: null, name: `Bank of ${code}` }],
      funding: [{ id: '1', wbsId: null, sourceId: 'bank', amount }],
      spendingPlan: [{ wbsId: 'w', month: '2026-03', spending: amount }],
    });
  const merged = merge(funded('A', 3), funded('B', 5));
  const one = asOneProject(merged);
  // The Activity IDs of B are the same as those of A, which one project cannot have. A keeps A1000
  // and A1010, and the activities of B go on counting with A1020 and A1030.
  expect(one.activities.map(({ code }) => code)).toEqual(['A1000', 'A1010', 'A1020', 'A1030']);
  // The sources are compared by name, as the id of B's bank has to change and is of no interest
  // here.
  const nameOf = (id: string) => one.fundingSources?.find((source) => source.id === id)?.name;
  expect(one.funding?.map(({ sourceId, amount }) => [nameOf(sourceId), amount])).toEqual([
    ['Bank of A', 3],
    ['Bank of B', 5],
  ]);
  expect(new Set(one.funding?.map(({ id }) => id)).size).toBe(2);
  // While the projects are merged, the money lies in the rest of each member; as one project it
  // lies in the schedule itself. The summary of a band has to be the same from both places.
  for (const band of ['p1~__root', 'p2~__root', 'p2~w']) {
    expect(wbsBudgetSummary(one, band)).toEqual(wbsBudgetSummary(merged, band));
  }
  // Two empty summaries would be equal as well. The 5 that B plans to spend under its node w shows
  // that the amounts have arrived.
  expect(wbsBudgetSummary(one, 'p2~w').spendingPlan).toBe(5);
});

test('projects of Microsoft Project follow its rules together, and as one', () => {
  // The two plans have the field noStatusDate with different values, and the whole still follows
  // the rules. In the third case the other project does not have the field, and that is enough to
  // turn them off for the whole.
  const plans = [true, false].map((noStatusDate, place) => project(`P${place}`, { noStatusDate }));
  const merged = merge(...plans);
  expect([merged, asOneProject(merged), merge(plans[0], project('A'))].map(followsMsProject)).toEqual([
    true,
    true,
    false,
  ]);
});

test('work without a calendar stays on the default one of its project, also once all are one project', () => {
  const night = (id: string) => ({ ...exampleCalendar(nightShifts, id), name: 'Night' });
  // Both night calendars have the same content, one as night and one as night@A. Merging makes
  // them one under the id that the first project has, so the default calendar of B becomes night.
  const a = project('A', { calendars: [standardCalendar(), night('night')] });
  // It has once come along from the other project.
  const b = project('B', { calendars: [night('night@A')], defaultCalendarId: 'night@A' });
  const merged = merge(a, b);
  expect(merged.activities.map((one) => activityCalendar(merged, one).id)).toEqual(['std', 'std', 'night', 'night']);
  // The one project has a single default, std, which comes from A. Activities of A can go on
  // without a calendar of their own, while those of B need night written on them, or they would
  // silently move to the day calendar.
  expect(asOneProject(merged).activities.map((one) => one.calendarId)).toEqual([null, null, 'night', 'night']);
});

test('a record that two projects have is one, in whatever order its fields were stored', () => {
  const crew = exampleResource('crew', { maxUnitsPerHour: 6 });
  // Code goes to the end of the second record, so the two differ as strings of JSON but not in
  // content. A comparison by text would leave two crews in the merged list.
  const { code, ...others } = crew;
  const merged = merge(project('A', { resources: [crew] }), project('B', { resources: [{ ...others, code }] }));
  expect(merged.resources).toEqual([crew]);
});

test('records that share an id by chance both live on', () => {
  const crew = (name: string): Resource => ({
    id: '7',
    code: name,
    name,
    type: 'labor',
    unit: 'h',
    pricePerUnit: 1,
    calendarId: '597',
  });
  // Two calendars share the id 597 with 8 and 10 hours a day, and both crews have the id 7. The
  // first project keeps such an id, and the second gets it with its key in front.
  const calendar = (hoursPerDay: number) => ({ ...standardCalendar('597'), hoursPerDay });
  const a = project('A', { calendars: [calendar(8)], defaultCalendarId: '597', resources: [crew('Steel')] });
  const b = project('B', {
    calendars: [calendar(10), standardCalendar('own')],
    defaultCalendarId: '597',
    resources: [crew('Paint')],
  });
  const merged = merge(a, b);
  expect(merged.calendars.map(({ id, hoursPerDay }) => [id, hoursPerDay])).toEqual([
    ['597', 8],
    ['p2~597', 10],
    ['own', 8],
  ]);
  // The reference changes with the record: the crew that is now p2~7 must work on p2~597. With 597
  // left in place it would take the 8 hours of A's calendar.
  expect(merged.resources.map(({ id, calendarId }) => [id, calendarId])).toEqual([
    ['7', '597'],
    ['p2~7', 'p2~597'],
  ]);
  // The activities name no calendar, so they take the default one of their own project. That is
  // 597 in both, and has to be translated for B as well.
  expect(merged.activities.map((one) => activityCalendar(merged, one).id)).toEqual([
    ...['597', '597'],
    ...['p2~597', 'p2~597'],
  ]);
  expect(split(merged)).toEqual([a, b]);

  // An activity of A that moved to B brings the calendar of A along.
  const moved = merged.activities.with(0, { ...merged.activities[0], wbsId: 'p2~w', calendarId: '597' });
  // The moved activity refers to 597, which is A's calendar in the whole, but B has another 597.
  // MemberRecords finds that the id is taken, finds A as the first project with it, and builds
  // 597@A from the id and A's Project ID.
  const [, newB] = split({ ...merged, activities: moved });
  expect(newB.calendars.map(({ id, hoursPerDay }) => [id, hoursPerDay])).toEqual([
    ['597', 10],
    ['own', 8],
    ['597@A', 8],
  ]);
  // The moved activity stands first in the whole and so in B, yet it is the one that gives way:
  // B's own activity keeps id-A1000, which stored links may refer to, and the newcomer gets
  // id-A1000-2.
  expect(newB.activities.map(({ id, calendarId }) => [id, calendarId])).toEqual([
    ['id-A1000-2', '597@A'],
    ['id-A1000', null],
    ['id-A1010', null],
  ]);
  // The copy 597@A has the content of A's 597, so they become one again. With B's 597 and own that
  // makes three calendars; without this, the list would grow each time that projects are opened
  // together.
  expect(merge(a, newB).calendars).toHaveLength(3);
});

/** A project with records of its own in every list that is shared while projects are together. */
function furnished(code: string): Schedule {
  // The id ends with the project's letter while the code does not. Accounts of A and B thus have
  // distinct ids under equal codes, and a test can tell from an id whose record it is.
  const named = (id: string, parentId: string | null = null) => ({
    id: id + code,
    parentId,
    code: id,
    name: id + code,
  });
  const crew = exampleResource(`crew${code}`, { calendarId: `nights${code}`, shiftId: `shift${code}` });
  // The records form a chain: the crew needs a calendar, a shift and a role, and the account sub
  // needs its parent top. The boss, the calendar std and the type Zone are in both projects, so
  // they become one when merged. The value 1 of Zone has a description of its own in each.
  return project(code, {
    calendars: [standardCalendar('std'), standardCalendar(`nights${code}`)],
    shifts: [{ ...newShift(), id: `shift${code}` }],
    curves: [{ id: `curve${code}`, name: 'Late', values: [] }],
    roles: [{ ...newRole(), id: `role${code}` }],
    resources: [{ ...crew, roleIds: [`role${code}`] }, exampleResource('boss')],
    costAccounts: [named('sub', `top${code}`), named('top')],
    obs: [named('office')],
    fundingSources: [named('bank')],
    codeTypes: [
      {
        name: 'Zone',
        values: [
          { value: code, description: 'Own' },
          { value: '1', description: `First of ${code}` },
        ],
      },
      { name: `Trade ${code}`, values: [{ value: 'Steel' }, { value: 'Paint' }] },
    ],
    udfDefs: [{ name: `Field ${code}`, type: 'text' }],
    stepTemplates: [{ name: `Steps ${code}`, steps: [] }],
    notebookTopics: [`Topic ${code}`],
  });
}

test('a project takes along what it brought, what was added and what it refers to, and nothing else of the others', () => {
  const [a, b] = [furnished('A'), furnished('B')];
  const merged = merge(a, b);
  expect(split(merged)).toEqual([a, b]);

  const [boss, crew] = ['boss', 'crewA'].map((id) => merged.resources.find((resource) => resource.id === id)!);
  // The edits cover three cases. The boss is in both projects and the crew of A in one, the role
  // and the value new are added to no project in particular, and an activity of B starts to use
  // records that A brought.
  const edited: Schedule = {
    ...merged,
    resources: merged.resources.map((one) => (one === boss || one === crew ? { ...one, pricePerUnit: 7 } : one)),
    roles: [...merged.roles!, { ...newRole(), id: 'added' }],
    codeTypes: merged.codeTypes!.map((type) =>
      type.name === 'Zone' ? { ...type, values: [...type.values, { value: 'new' }] } : type,
    ),
    activities: merged.activities.map((one) =>
      one.id === 'p2~id-A1000'
        ? { ...one, codes: { 'Trade A': 'Paint', Zone: 'A' }, notebook: { 'Topic A': 'x' } }
        : one,
    ),
    assignments: [{ ...exampleAssignment('A1000', 'crewA', { costAccountId: 'subA' }), activityId: 'p2~id-A1000' }],
  };
  const [newA, newB] = split(edited);
  // A gets the new prices, the added role and the added value. What B refers to is not taken away
  // from A, and nothing of B has come along.
  expect(newA).toEqual({
    ...a,
    resources: a.resources.map((one) => ({ ...one, pricePerUnit: 7 })),
    roles: [...a.roles!, edited.roles!.at(-1)],
    codeTypes: [{ ...a.codeTypes![0], values: [...a.codeTypes![0].values, { value: 'new' }] }, a.codeTypes![1]],
  });
  const namesOf = (list: readonly ({ id: string } | { name: string } | string)[] = []) =>
    list.map((one) => (typeof one === 'string' ? one : 'id' in one ? one.id : one.name));
  const lists = (['calendars', 'shifts', 'roles', 'resources', 'costAccounts', 'obs', 'notebookTopics'] as const).map(
    (list) => namesOf(newB[list]),
  );
  // The assignment asks for crewA, and this for nightsA, shiftA and roleA; subA asks for its
  // parent topA, which is why it comes after it. Resources are gone through before roles, so roleA
  // is known before the added role is reached. Nothing in B refers to the office of A, so it stays
  // behind.
  expect(lists).toEqual([
    ['std', 'nightsB', 'nightsA'],
    ['shiftB', 'shiftA'],
    ['roleB', 'roleA', 'added'],
    ['crewB', 'boss', 'crewA'],
    ['subB', 'topB', 'subA', 'topA'],
    ['officeB'],
    ['Topic B', 'Topic A'],
  ]);
  // The price of the boss changes for B as well, as the record is common to both, and crewA
  // arrives with the price that it has now. B's own crew was not edited.
  expect(newB.resources.map(({ pricePerUnit }) => pricePerUnit)).toEqual([b.resources[0].pricePerUnit, 7, 7]);
  // Codes come along value by value. Zone gets the value A that the activity uses and the added
  // one, but B keeps its own description of the value 1. Of Trade A just Paint is used, so Steel
  // is left out.
  expect(newB.codeTypes).toEqual([
    { ...b.codeTypes![0], values: [...b.codeTypes![0].values, { value: 'A', description: 'Own' }, { value: 'new' }] },
    b.codeTypes![1],
    { name: 'Trade A', values: [{ value: 'Paint' }] },
  ]);
});

test('a code that is renamed for all projects is renamed where it was, and still found in their files', () => {
  const typeNamed = ({ codeTypes = [] }: Schedule, name: string) => codeTypes.find((type) => type.name === name)!;
  const edit = (schedule: Schedule, change: CodeTypeEdit) => withCodeTypeEdit(schedule, schedule.codeTypes!, change);
  const b = furnished('B');
  // B's file calls the type Area, while A's has no such note. After the common rename each must
  // still know the name in its own file: Zone for A and Area for B.
  const renamedBefore = { ...b, codeTypes: [{ ...b.codeTypes![0], nameInFile: 'Area' }, b.codeTypes![1]] };
  const merged = merge(furnished('A'), renamedBefore);
  const retyped = edit(merged, renameCodeType(typeNamed(merged, 'Zone'), 'Place'));
  const place = typeNamed(retyped, 'Place');
  const first = place.values.find(({ value }) => value === '1')!;
  // Each edit starts from the result of the one before and looks its type up there. An edit that
  // is built from the first merge would speak of a type that is no longer called Zone.
  const recoded = edit(retyped, changeCodeValue(place, first, { ...first, value: '2' }));
  const edited = edit(recoded, renameCodeType(typeNamed(recoded, 'Trade A'), 'Craft'));
  // The value 1 becomes 2 in both projects, and each keeps its own description of it. Its name in
  // the file stays 1, so that the next file can still be matched.
  const valuesOf = (code: string) => [
    { value: code, description: 'Own' },
    { value: '2', nameInFile: '1', description: `First of ${code}` },
  ];
  const trade = b.codeTypes![1].values;
  expect(split(edited).map(({ codeTypes }) => codeTypes)).toEqual([
    [
      { name: 'Place', formerNames: ['Zone'], nameInFile: 'Zone', values: valuesOf('A') },
      { name: 'Craft', formerNames: ['Trade A'], nameInFile: 'Trade A', values: trade },
    ],
    [
      { name: 'Place', formerNames: ['Zone'], nameInFile: 'Area', values: valuesOf('B') },
      { name: 'Trade B', values: trade },
    ],
  ]);
});

test('alone, a project remembers the former name of a code type that another project had in use', () => {
  const coded = (code: string, name: string, formerNames?: string[]) =>
    project(code, { codeTypes: [{ name, values: [], ...(formerNames && { formerNames }) }] });
  // The name Area stands for two things here: what Zone was called before in A, and a type that is
  // in use in B. Renaming the latter to Region must leave A its former name and give B one as
  // well.
  const merged = merge(coded('A', 'Zone', ['Area']), coded('B', 'Area'));
  const types = merged.codeTypes!;
  const renamed = withCodeTypeEdit(merged, types, renameCodeType(types.find(({ name }) => name === 'Area')!, 'Region'));
  expect(split(renamed).map(({ codeTypes }) => codeTypes)).toMatchObject([
    [{ name: 'Zone', formerNames: ['Area'] }],
    [{ name: 'Region', formerNames: ['Area'] }],
  ]);
});

test('a project that needs two versions of a record can be opened again', () => {
  const calendar = (hoursPerDay: number) => ({ ...standardCalendar('597'), hoursPerDay });
  const onCalendarOfA = (schedule: Schedule, id: string): Schedule => ({
    ...schedule,
    activities: schedule.activities.map((one) => (one.id === id ? { ...one, calendarId: '597' } : one)),
  });
  const merged = merge(project('A', { calendars: [calendar(8)] }), project('B', { calendars: [calendar(10)] }));
  // B now needs both calendars called 597: its own with 10 hours and that of A with 8, which it
  // gets as 597@A.
  const [, b] = split(onCalendarOfA(merged, 'p2~id-A1000'));
  // A has changed its calendar to 6 hours since, so 597@A no longer matches it and stays a record
  // of its own. When a second activity of B takes the new 597, the name 597@A is in use, and
  // freeId makes it 597@A-2.
  const later = merge(project('A', { calendars: [calendar(6)] }), b);
  const [, again] = split(onCalendarOfA(later, 'p2~id-A1010'));
  expect(again.calendars.map(({ id, hoursPerDay }) => [id, hoursPerDay])).toEqual([
    ['597', 10],
    ['597@A', 8],
    ['597@A-2', 6],
  ]);
  expect(again.activities.map(({ calendarId }) => calendarId)).toEqual(['597@A', '597@A-2']);
});

test('a child that is listed before its parent stays under it', () => {
  const account = (id: string, parentId: string | null, name: string) => ({ id, parentId, code: name, name });
  const a = project('A', { costAccounts: [account('1', null, 'Steel')] });
  // The parent's id 1 is taken by the account Steel of A, so it changes in the whole. The child
  // comes first in the list and must still get the new id; else Red would end up under Steel.
  const b = project('B', { costAccounts: [account('2', '1', 'Red'), account('1', null, 'Paint')] });
  expect(split(merge(a, b))[1].costAccounts).toEqual(b.costAccounts);
});

test('lists without ids go by name', () => {
  const zones = (...values: string[]) => [{ name: 'Zone', values: values.map((value) => ({ value })) }];
  const a = project('A', { codeTypes: [...zones('East'), { name: 'Phase', values: [] }], notebookTopics: ['Delay'] });
  // East is in both projects and is merged into one value, and West is added behind it. The topics
  // show that each project gets its own order back, as B has Scope before Delay.
  const b = project('B', { codeTypes: zones('East', 'West'), notebookTopics: ['Scope', 'Delay'] });
  const merged = merge(a, b);
  expect(merged.codeTypes).toEqual([...zones('East', 'West'), { name: 'Phase', values: [] }]);
  expect(split(merged).map(({ notebookTopics }) => notebookTopics)).toEqual([['Delay'], ['Scope', 'Delay']]);
});

test('what is added while projects are together belongs where it stands', () => {
  const merged = merge(project('A'), project('B'));
  // N stands in a node of B, L in a band beside the projects and O nowhere. Their ids carry no
  // key, so the node alone can tell the project; where that tells nothing, the first project takes
  // them.
  const added = exampleProject({ N: { wbsId: 'p2~w' }, L: { wbsId: 'loose' }, O: {} }).activities;
  const link = { id: 'new', predecessorId: 'p1~id-A1000', successorId: 'id-N', type: 'FS', lagHours: 4 } as const;
  const edited: Schedule = {
    ...merged,
    activities: [...merged.activities, ...added],
    // A band that was put beside the projects belongs to the first of them.
    wbs: [...merged.wbs.map((one) => (one.code === 'A' ? { ...one, code: 'A-NEW' } : one)), node('loose')],
    relationships: [...merged.relationships, link],
  };
  expect(activityProjectCode(edited, added[0])).toBe('B');
  const [a, b] = split(edited);
  // The first two activities are A's own. The band loose keeps its id, and O keeps having no node,
  // since null means the top of a project once it is alone.
  expect(a.activities.map(({ code, wbsId }) => [code, wbsId]).slice(2)).toEqual([
    ['L', 'loose'],
    ['O', null],
  ]);
  // The Project ID comes from the code of the band in the WBS, not from the member as it was
  // opened, so renaming the band renames the project.
  expect([a.projectCode, b.activities.at(-1)?.code]).toEqual(['A-NEW', 'N']);
  // The link names its predecessor twice: by the codes as they are now, for reading and for files,
  // and by the copy db0 with the activity's id, which last when the codes change.
  expect(b.externalRelationships).toEqual([
    {
      predecessorProject: 'A-NEW',
      predecessorCode: 'A1000',
      predecessor: { projectId: 'db0', activityId: 'id-A1000' },
      successorId: 'id-N',
      type: 'FS',
      lagHours: 4,
    },
  ]);
});

test('what is set for all projects reaches each, and what belongs to one is refused', () => {
  const merged = merge(
    project('A', { scheduleOptions: { floatType: 'start' } }),
    project('B', { dataDate: at('2026-03-02') }),
  );
  // The projects have different data dates, and the whole shows 9 March rather than the earlier 2
  // March of B.
  expect(merged.dataDate).toBe(at('2026-03-09 08:00'));
  const { schedule: scheduled } = scheduleProject(withDataDate(merged, at('2026-04-01 08:00')));
  const { schedule, baseline } = createBaseline(
    { ...scheduled, scheduleOptions: { floatType: 'start', openEndsCritical: true } },
    'Plan',
  );
  // This activity is added after the baseline was taken, so B has one activity that the baseline
  // does not know, and A has none.
  const since = exampleProject({ Since: { wbsId: 'p2~w' } }).activities;
  const compared = assignBaseline({ ...schedule, activities: [...schedule.activities, ...since] }, baseline.id);
  expect(split(compared).map(({ baselineInfo }) => baselineInfo)).toMatchObject([
    { matched: 2, missing: 0 },
    { matched: 2, missing: 1 },
  ]);
  const [a, b] = split(schedule);
  expect([a.dataDate, b.dataDate]).toEqual(Array(2).fill(at('2026-04-01 08:00')));
  // What is carried back is the change, not the whole set of options. The float type start was A's
  // from the beginning and does not reach B; the option that was set for all reaches both.
  expect([a.scheduleOptions, b.scheduleOptions]).toEqual([
    { floatType: 'start', openEndsCritical: true },
    { openEndsCritical: true },
  ]);
  // The baseline of the whole has dates for the activities of both projects. B gets those of its
  // own two, under plain Activity IDs without a key.
  expect(Object.keys(b.baselines![0].dates)).toEqual(['A1000', 'A1010']);

  expect(refusalWhileMerged(merged, schedule)).toBeNull();
  // The original budget at the top is no carried field, so the change is refused while several
  // projects are open. The same change to A alone passes, as a schedule without members is not
  // asked about.
  expect(refusalWhileMerged(merged, { ...merged, originalBudget: 5 })).toMatch(/single project/);
  expect(refusalWhileMerged(a, { ...a, originalBudget: 5 })).toBeNull();
});

test('levelling goes by the first project, and by the resources that each has chosen, until something is changed', () => {
  // Both cranes have the same id but are different machines, so they are two resources when
  // merged. A has chosen no resources, which means all of them; B has chosen its crane and left
  // out the crew.
  const crawler = exampleResource('crane', { name: 'Crawler crane' });
  const tower = exampleResource('crane', { name: 'Tower crane' });
  const a = project('A', { resources: [crawler], levelingOptions: { levelWithinFloat: true } });
  const levelingOptions = { priorities: [{ field: 'activity-id' }], resourceIds: ['crane'] };
  const b = project('B', { resources: [exampleResource('crew'), tower], levelingOptions });
  const c = project('C');
  // The order decides whose options count for the whole, and which crane keeps the plain id. With
  // C in front, which has no options, the choice of cranes is all that the whole has.
  for (const projects of [
    [a, b, c],
    [b, c, a],
    [c, b, a],
  ]) {
    const merged = merge(...projects);
    // The cranes are the resources that were given a name here, which keeps B's crew out of the
    // expected list.
    const cranes = merged.resources.flatMap(({ id, name }) => (name ? id : []));
    expect(merged.levelingOptions).toEqual({ ...projects[0].levelingOptions, resourceIds: cranes });
    // Writing the defaults out in full is no change of an option, so each project must come back
    // exactly as it was, C without any options at all.
    const leveled = { ...merged, levelingOptions: { ...defaultLevelingOptions, ...merged.levelingOptions } };
    expect(split(leveled)).toEqual(projects);
    const optionsOf = (schedules: Schedule[]) => schedules.map((schedule) => schedule.levelingOptions);
    // Deleting a crane shortens the list of the whole, but that is no choice of the planner, so
    // each project keeps what it had chosen.
    expect(optionsOf(split(deleteResource(leveled, cranes[0])))).toEqual(optionsOf(projects));
    // One option is changed for all. Each project gets this one beside its own, and the options of
    // the first do not spread to the others.
    const changed = { ...leveled, levelingOptions: { ...leveled.levelingOptions, preserveFinish: true } };
    expect(optionsOf(split(changed))).toEqual(optionsOf(projects).map((own) => ({ ...own, preserveFinish: true })));
  }
  // A merged schedule can also come without levelling options. Their absence must not be read as a
  // change that wipes out those of the projects.
  const { levelingOptions: _none, ...ofEarlierBuild } = merge(a, b);
  expect(split(ofEarlierBuild)).toEqual([a, b]);
});

test('a baseline for some activities leaves the other projects theirs, and what it is called', () => {
  // Start and finish differ from the baseline dates, so it can be told whether a baseline was set
  // anew or left alone: the finish is 4 now and was 2.
  const planned = { start: 3, finish: 4, baselineStart: 1, baselineFinish: 2 };
  const agreed = (code: string, more: Partial<Schedule>) => {
    const { activities, ...own } = project(code, more);
    return { ...own, activities: activities.map((activity) => ({ ...activity, ...planned })) };
  };
  const contract = { name: 'Contract', dataDate: 5, assignedAt: '', matched: 2, missing: 0 };
  const merged = merge(
    agreed('A', { baselineInfo: contract }),
    agreed('B', { baselineInfo: contract }),
    agreed('C', { sourceFormat: 'xer' }),
  );
  // Whoever sets one for all is asked first, as two have one to lose.
  expect(isPlanSaved(merged, 0, false)).toBe(true);
  // One activity of A and one of C are set, and none of B. A keeps the name and data date of its
  // contract, B stays as it was, and C, which had no agreed baseline, gets a new one that matches
  // one activity and misses the other.
  const set = setBaseline(merged, new Set(['p1~id-A1000', 'p3~id-A1000']));
  const [a, b, c] = split(set);
  expect(a.baselineInfo).toMatchObject({ name: 'Contract', dataDate: 5 });
  expect([b.baselineInfo, b.activities[0].baselineFinish]).toEqual([contract, 2]);
  expect(c.baselineInfo).toMatchObject({ name: 'Baseline', dataDate: merged.dataDate, matched: 1, missing: 1 });
  // The whole has a baseline name where its projects agree on one. After the partial setting C has
  // another than A and B; these two alone share the contract.
  expect([projectBaselineName(set), projectBaselineName(merge(a, b))]).toEqual([
    'each project has its own',
    'Contract',
  ]);
  // Dates that are only planned are no part of what was agreed.
  expect(asOneProject(merged).baselineInfo).toMatchObject({ name: 'Contract', matched: 4, missing: 2 });
  // A and B match two activities each and C one, which makes five, and the other activity of C is
  // the one missing.
  expect(asOneProject(set).baselineInfo).toMatchObject({ name: 'Contract, Baseline', matched: 5, missing: 1 });
  expect(split(clearBaseline(set, null)).map(({ baselineInfo }) => baselineInfo)).toEqual(Array(3).fill(undefined));
});

test('a stored baseline has the data date of each project, and is none of those that it was not taken of', () => {
  const merged = merge(project('A', { dataDate: 1 }), project('B', { dataDate: 2 }));
  const ofAll = createBaseline(merged, 'All').schedule;
  expect(split(ofAll).map(({ baselines }) => baselines![0].dataDate)).toEqual([1, 2]);
  const agreed = setBaseline(merged, null);
  // The baseline is taken of a single activity in A, and then compared and assigned for the whole.
  // B has no part in it, so it must come out as if it had not been taken: no entry in its list, no
  // comparison and no new baseline dates.
  const { schedule, baseline } = createBaseline(agreed, 'Part', new Set(['p1~id-A1000']));
  const compared = { ...schedule, compareBaselines: { bl2: baseline.id } };
  const [a, b] = split(assignBaseline(compared, baseline.id));
  expect([a.baselineInfo, a.baselines![0]]).toMatchObject(Array(2).fill({ name: 'Part', dataDate: 1 }));
  expect(b).toEqual(split(agreed)[1]);
});

test('what projects were held against stays with each when a baseline of all takes its place', () => {
  const agreed = (code: string, baselineFinish: number, more: Partial<Schedule>) => {
    const { activities, ...own } = project(code, { dataDate: 9, ...more });
    return { ...own, activities: activities.map((activity) => ({ ...activity, baselineStart: 1, baselineFinish })) };
  };
  const contract = { name: 'Contract', dataDate: 5, assignedAt: '', matched: 2, missing: 0 };
  // A has a stored baseline called Contract already, with the data date 4, while the contract that
  // it is held against has the date 5. The one that is put aside needs another name, hence
  // Contract (2).
  const { baseline: older } = createBaseline(project('A', { dataDate: 4 }), 'Contract');
  const merged = merge(
    agreed('A', 2, { baselineInfo: contract, baselines: [older] }),
    agreed('B', 3, { baselineInfo: { ...contract, dataDate: 6 } }),
    agreed('C', 4, {}),
    agreed('D', 5, { sourceFormat: 'xer' }),
  );
  const { schedule, baseline } = createBaseline(deleteActivities(merged, ['p2~id-A1010']), 'All');
  // Assigning the new baseline would overwrite the dates that each project was held against, so
  // these are stored first. C has dates without a name and gets an imported baseline without a
  // data date; those of D are merely planned, so nothing is kept of them.
  const replaced = assignBaseline(schedule, baseline.id);
  const listed = split(replaced).map(({ baselines }) => baselines!.map(({ name, dataDate }) => `${name}: ${dataDate}`));
  expect(listed).toEqual([
    ['Contract: 4', 'All: 9', 'Contract (2): 5'],
    ['All: 9', 'Contract (2): 6'],
    ['All: 9', 'Imported baseline: null'],
    ['All: 9'],
  ]);
  // The dates that B was held against are kept in full, with A1010, though that activity was
  // deleted before the new baseline was taken.
  expect(split(replaced)[1].baselines![1].dates).toEqual({ A1000: [1, 3], A1010: [1, 3] });
  // A and B share one entry in the whole, which is why B's is called Contract (2) as well, and the
  // imported one of C comes after it. Assigning both in turn brings back the finishes 2, 3 and 4
  // in their own projects; D has none to return to.
  const [, ofTwo, imported] = replaced.baselines!;
  const back = split(assignBaseline(assignBaseline(replaced, ofTwo.id), imported.id));
  expect(back.map(({ activities }) => activities[0].baselineFinish)).toEqual([2, 3, 4, null]);
  // Each has it stored for itself by now.
  const next = createBaseline(merge(...back), 'Next');
  // The dates that are replaced this time came from stored baselines, so no further copies are
  // made and the new baseline is alone in the common list.
  expect(assignBaseline(next.schedule, next.baseline.id).baselines).toHaveLength(1);
});

// biome-ignore format: a table
test.each<[what: string, change: (schedule: Schedule) => Schedule, isCarried: boolean]>([
  ['a calendar', (s) => addCalendar(s, 'new', undefined), true],
  ['an activity code', (s) => assignActivityCode(s, ['p2~id-A1000'], 'Zone', 'East', [{ name: 'Zone', scope: 'global', values: [{ value: 'East' }] }]), true],
  ['a user field', (s) => addUserField(s, { name: 'Pours', type: 'number', formula: '1 + 1' }), true],
  ['a role', (s) => ({ ...s, roles: [newRole()] }), true],
  ['a resource on a shift', (s) => addRecord({ ...s, shifts: [{ ...newShift(), id: 'shift' }] }, 'resources', addRate({ ...newResource(s), shiftId: 'shift' }, 0)), true],
  ['a curve', (s) => ({ ...s, curves: [copyOfCurve(standardCurves[1])] }), true],
  ['a WBS element', (s) => changeWbsElement(addWbsElement(s, 'p2~new', 'p2~w'), 'p2~new', { status: 'planned', evTechnique: '0-100' }), true],
  ['the budget of a project', (s) => changeWbsElement(s, 'p2~__root', { originalBudget: 9 }), true],
  ['the priority', (s) => withPriority(s, 9), false],
  ['the defaults', (s) => withProjectDefaults(s, { durationDays: 9 }), false],
  ['a project code', (s) => withProjectCode(s, 'Region', 'East'), false],
  ['a resource code type', (s) => ({ ...s, resourceCodeTypes: [{ name: 'Trade', values: [] }] }), false],
])('%s is carried to the projects or refused', (_, change, isCarried) => {
  // Each change is checked against the rule in refusalWhileMerged. One that it lets through must
  // also survive splitting and merging, else the planner's edit would be lost without a word.
  const merged = merge(project('A'), project('B'));
  const edited = change(merged);
  expect(refusalWhileMerged(merged, edited) === null).toBe(isCarried);
  // The members are taken from the edited schedule, as they hold what each project was opened
  // with, and opening anew brings that up to date. All other fields must come back as they were
  // edited.
  if (isCarried) expect({ ...mergeProjects(splitProjects(edited)), projects: edited.projects }).toEqual(edited);
});
