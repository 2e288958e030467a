/*
 * Checks the way of a P6 plan through Microsoft Project and back into the open project. Each test
 * gets a plan as it is read from an XER file, writes it as Microsoft Project XML and reads that
 * again as the returning file. Edits are then made to copies of the file, to the open plan or to
 * both, to stand for work done on either side. The two go to `withCarriedOver`, and the result is
 * held against the plan as it was open.
 */
import { expect, test } from 'vitest';
import { makeId } from '../../basics/ids';
import { withSettings } from '../../basics/unchanged';
import type { Relationship } from '../../core/schedule/activity';
import {
  at,
  exampleAssignment,
  exampleProject,
  exampleResource,
  linkTexts,
} from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { readMspXml } from '../mspdi/read-schedule';
import { writeMspXml } from '../mspdi/write-schedule';
import { exampleTables, xerText } from '../xer/example-file.fixture';
import { openXerFile, readXerSchedule } from '../xer/read-schedule';
import { exportXer } from '../xer/write-schedule';
import { withCarriedOver } from './carry-over';

const asRead = (bytes: Uint8Array, projectId: string) => readXerSchedule(openXerFile(bytes), { projectId });
/**
 * An update takes the numbers of the file into `mspUid`, which a plan read from XER does not
 * expect, so an exact comparison has to leave them out.
 */
const withoutUids = (schedule: Schedule) => ({
  ...schedule,
  activities: schedule.activities.map(({ mspUid: _uid, ...activity }) => activity),
});

test.each(['1', '2'])('a plan of P6 comes back from Microsoft Project as it went, project %s', (projectId) => {
  const open = asRead(new TextEncoder().encode(xerText(exampleTables)), projectId);
  // Every field of the open plan has to come back, while the result may hold more, such as the
  // numbers that the file gave its activities.
  expect(withCarriedOver(open, readMspXml(writeMspXml(open)))).toMatchObject(open);
});

/** A plan of P6 with two links between two activities. One that was deleted here was the last of its rows. */
function overlapping(): Schedule {
  const plan = exampleProject({ A: {}, B: {}, C: {}, D: {}, Gone: {} }, ['A SS+8 B', 'A FF B', 'B FS C', 'C FS D']);
  const open = asRead(exportXer(plan).bytes, '1');
  // Only the activity goes. Its row stays in the tables that were read with the plan, so its id 5
  // is still taken.
  return { ...open, activities: open.activities.slice(0, -1) };
}

// The file keeps one link for A and B, though the plan has SS+8 and FF. A changed link goes to the
// one of the same type, or else to the first: FS finds no match and replaces SS+8, while FF
// without lag equals the second link and so leaves both as they are. Without any link in the file,
// both go.
test.each<[string, Partial<Relationship> | null, string[]]>([
  ['is as it was', {}, ['A SS+8 B', 'A FF B', 'B FS C', 'C FS D']],
  ['has another lag', { lagHours: 16 }, ['A SS+16 B', 'A FF B', 'B FS C', 'C FS D']],
  ['has another type', { type: 'FS' }, ['A FS+8 B', 'A FF B', 'B FS C', 'C FS D']],
  ['has given way to the other', { type: 'FF', lagHours: 0 }, ['A SS+8 B', 'A FF B', 'B FS C', 'C FS D']],
  ['is gone', null, ['B FS C', 'C FS D']],
])('the second link between two activities stays as long as the file links them: the first %s', (_, change, links) => {
  const open = overlapping();
  const file = readMspXml(writeMspXml(open));
  const [link, ...others] = file.relationships;
  const relationships = change ? [{ ...link, ...change }, ...others] : others;
  expect(linkTexts(withCarriedOver(open, { ...file, relationships }))).toEqual(links);
});

test('only what was changed there changes, and what is new gets no row that P6 has for something else', () => {
  const open = overlapping();
  const file = readMspXml(writeMspXml(open));
  const [a, b, c] = file.activities;
  const longer = { originalDurationHours: 80, remainingDurationHours: 80 };
  const added = { ...a, id: '5', mspUid: 5, code: 'T1', name: 'Scaffolding' };
  // D is missing here, which deletes it. The new activity stands first and has the id 5, the one
  // that the deleted activity had.
  const activities = [added, { ...a, code: 'T2' }, { ...b, code: 'T3', name: 'Pour' }, { ...c, code: 'T4', ...longer }];
  const updated = withCarriedOver(open, { ...file, activities });
  const [ownA, ownB, ownC] = open.activities;
  // The T codes of known activities are dropped for those of the plan, as the file only has row
  // numbers for them. The new one keeps its T1 and comes after the known ones.
  expect(withoutUids(updated).activities).toEqual([
    ownA,
    { ...ownB, name: 'Pour' },
    { ...ownC, ...longer },
    expect.objectContaining({ code: 'T1', name: 'Scaffolding' }),
  ]);
  // Row 4 went with D. Id 5 still belongs to the deleted row, so the new activity gets 6.
  expect(openXerFile(exportXer(updated).bytes).TASK.map((row) => row.task_id)).toEqual(['1', '2', '3', '6']);
});

/** A plan of P6 as it is once it was exported, and the file of that. */
function exported(): { open: Schedule; file: Schedule } {
  const resources = [exampleResource('crew', { name: 'Crew', calendarId: 'std' })];
  const wbs = ['Civil', 'Steel'].map((name, seq) => ({ id: name, parentId: null, code: name, name, seq }));
  const plan = exampleProject({ A: { wbsId: 'Civil' }, B: { wbsId: 'Civil' }, C: { wbsId: 'Steel' } }, [], {
    resources,
    wbs,
    assignments: [exampleAssignment('B', 'crew', { budgetQty: 8 })],
  });
  const open = asRead(exportXer(plan).bytes, '1');
  const file = readMspXml(writeMspXml(open));
  // With the numbers on its activities, the plan counts as exported, and an activity without
  // `mspUid` as added since then.
  return {
    open: { ...open, activities: open.activities.map((one, place) => ({ ...one, ...uidAt(file, place) })) },
    file,
  };
}

/**
 * Goes by position, so both lists must have the same activities in the same order.
 */
const uidAt = ({ activities }: Schedule, place: number) => ({ mspUid: activities[place].mspUid! });

test('what was added here since the export is nothing of the file, and what was deleted comes back as P6 has it', () => {
  const { open, file } = exported();
  const [a, b, c] = open.activities;
  const approval = { id: makeId('act'), code: 'D', name: 'Approval', notes: 'By post' };
  // Copied from an exported activity, so its number has to be cleared, or it would pass for A.
  const own = withSettings(a, { ...approval, mspUid: undefined });
  const crew = { ...open.resources[0], id: makeId('rsrc'), code: 'OWN', name: 'Own crew' };
  // The place 0.5 puts it between Civil and Steel, which the check of the order at the end needs.
  const permits = { ...open.wbs[0], id: makeId('wbs'), code: 'P', name: 'Permits', seq: 0.5 };
  // B is deleted here together with the only assignment, which was its own. The file still has
  // both.
  const edited = {
    ...open,
    activities: [a, c, own],
    assignments: [],
    resources: [...open.resources, crew],
    wbs: [...open.wbs, permits],
  };
  const [last, element] = [file.activities.at(-1)!, file.wbs.at(-1)!];
  const updated = withCarriedOver(edited, {
    ...file,
    activities: [...file.activities, { ...last, id: '6', mspUid: 6, code: 'T6', name: 'Scaffolding' }],
    wbs: [...file.wbs, { ...element, id: 'w7', code: '3', name: 'Roof', seq: 7 }],
    resources: [...file.resources, { ...file.resources[0], id: '2', code: 'W', name: 'Welder' }],
  });
  const told = updated.activities.map(({ id, code, name, notes }) => [id, code, name, notes]);
  // Compared as a set, since the order of the activities does not matter here.
  expect(new Set(told)).toEqual(
    new Set([
      ...[a, b, c].map(({ id, code, name }) => [id, code, name, undefined]),
      [expect.any(String), 'T6', 'Scaffolding', undefined],
      [own.id, 'D', 'Approval', 'By post'],
    ]),
  );
  expect(updated.assignments).toEqual(open.assignments);
  expect(updated.resources.map(({ name }) => name).sort()).toEqual(['Crew', 'Own crew', 'Welder']);
  const rows = updated.wbs.toSorted((one, other) => one.seq - other.seq);
  expect(rows.map(({ name }) => name)).toEqual(['Civil', 'Permits', 'Steel', 'Roof']);
});

test('a resource keeps its calendar, unless Microsoft Project has other days for it', () => {
  const { open, file } = exported();
  // Gives every resource of the file an added calendar, and tells which calendar the crew ends up
  // with and by how many the calendars have grown.
  const calendarsWith = (name: string, holidays: number[]) => {
    const calendars = [...file.calendars, { ...file.calendars[0], id: '9', name, holidays }];
    const resources = file.resources.map((one) => ({ ...one, calendarId: '9' }));
    const updated = withCarriedOver(open, { ...file, calendars, resources });
    const { name: ofCrew } = updated.calendars.find(({ id }) => id === updated.resources[0].calendarId)!;
    return [ofCrew, updated.calendars.length - open.calendars.length];
  };
  const usual = open.calendars[0].name;
  // No resource is called Nights, so it counts as an ordinary calendar: it is added, but the crew
  // stays with its own.
  expect(calendarsWith('Nights', [at('2026-05-01')])).toEqual([usual, 1]);
  // Called like the resource and with a holiday that no ordinary calendar has, it is taken as the
  // crew's own days.
  expect(calendarsWith('Crew', [at('2026-05-01')])).toEqual(['Crew', 1]);
  // Each resource has one, also if nobody has given it any days.
  expect(calendarsWith('Crew', file.calendars[0].holidays)).toEqual([usual, 0]);
});
