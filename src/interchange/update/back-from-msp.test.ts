import { expect, test } from 'vitest';
import type { Relationship } from '../../core/schedule/activity';
import { exampleProject, linkTexts } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { readMspXml } from '../mspdi/read-schedule';
import { writeMspXml } from '../mspdi/write-schedule';
import { exampleTables, xerText } from '../xer/example-file.fixture';
import { openXerFile, readXerSchedule } from '../xer/read-schedule';
import { exportXer } from '../xer/write-schedule';
import { withCarriedOver } from './carry-over';

const asRead = (bytes: Uint8Array, projectId: string) => readXerSchedule(openXerFile(bytes), { projectId });
const withoutUids = (schedule: Schedule) => ({
  ...schedule,
  activities: schedule.activities.map(({ mspUid: _uid, ...activity }) => activity),
});

test.each(['1', '2'])('a plan of P6 comes back from Microsoft Project as it went, project %s', (projectId) => {
  const open = asRead(new TextEncoder().encode(xerText(exampleTables)), projectId);
  expect(withCarriedOver(open, readMspXml(writeMspXml(open)))).toMatchObject(open);
});

/** A plan of P6 with two links between two activities. One that was deleted here was the last of its rows. */
function overlapping(): Schedule {
  const plan = exampleProject({ A: {}, B: {}, C: {}, D: {}, Gone: {} }, ['A SS+8 B', 'A FF B', 'B FS C', 'C FS D']);
  const open = asRead(exportXer(plan).bytes, '1');
  return { ...open, activities: open.activities.slice(0, -1) };
}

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
  const activities = [added, { ...a, code: 'T2' }, { ...b, code: 'T3', name: 'Pour' }, { ...c, code: 'T4', ...longer }];
  const updated = withCarriedOver(open, { ...file, activities });
  const [ownA, ownB, ownC] = open.activities;
  expect(withoutUids(updated).activities).toEqual([
    ownA,
    { ...ownB, name: 'Pour' },
    { ...ownC, ...longer },
    expect.objectContaining({ code: 'T1', name: 'Scaffolding' }),
  ]);
  expect(openXerFile(exportXer(updated).bytes).TASK.map((row) => row.task_id)).toEqual(['1', '2', '3', '6']);
});
