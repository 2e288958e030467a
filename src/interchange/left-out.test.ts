/*
 * Checks the lists of what the two exports leave out, as counted phrases. The first test adds
 * records to a schedule read from an XER file, the second builds a small project whose fields
 * differ from their usual values. Where `toEqual` is used, the order of the phrases counts too.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../core/schedule/example-project.fixture';
import { leftOutOfMspXml, leftOutOfXer } from './left-out';
import { exampleXer } from './xer/example-file.fixture';
import { readXerText } from './xer/read-schedule';

test('an export tells what is not written', () => {
  const schedule = readXerText(exampleXer);
  expect(leftOutOfXer(schedule)).toEqual([]);
  // Both IDs pass as row numbers and the project has no XER source, so no Activity ID is counted.
  expect(leftOutOfMspXml(exampleProject({ T1: {}, UID7: {} }))).toEqual([]);

  const row = { id: 'a', activityId: null, values: {} };
  const [assignment] = schedule.assignments;
  // Of the two exception names only one is counted. The empty `resourceId` makes the assignment an
  // unstaffed role for the second export.
  const more = {
    ...schedule,
    registers: { ...schedule.registers, risks: [row, { ...row, id: 'b' }], expenses: [row] },
    funding: [{ id: 'f', wbsId: '101', sourceId: '1', amount: 5 }],
    calendars: [{ ...schedule.calendars[0], exceptionNames: { 1: 'Storm', 2: 'Nonworking' } }],
    assignments: [{ ...assignment, resourceId: '', buckets: [{ start: 0, finish: 1, qty: 1 }] }],
  };
  expect(leftOutOfXer(more)).toEqual([
    '2 risks',
    '1 name of a calendar exception',
    '1 expense of no activity',
    '1 funding of a WBS element',
    '1 plan by period',
  ]);
  // Further phrases may occur here, in any order. With an XER source every Activity ID counts,
  // whatever it looks like.
  expect(leftOutOfMspXml(more)).toEqual(
    expect.arrayContaining([
      `${schedule.activities.length} Activity IDs`,
      '2 risks',
      '1 unstaffed role',
      '1 expense',
      '6 cost accounts',
      '2 planned starts and finishes',
    ]),
  );
});

test('an export tells which tasks will be scheduled otherwise elsewhere', () => {
  // The empty `splits` of B must not count as a split, so only A gives one.
  const schedule = exampleProject(
    {
      A: { taskMode: 'manual', splits: [{ at: 8, gap: 8 }], priority: 600, leveledDelayHours: 8 },
      B: {
        inactive: true,
        deadline: at('2026-03-20 17:00'),
        splits: [],
        codes: { Zone: 'N' },
        userFields: { Crew: 'B' },
      },
    },
    ['A SS B', 'A FF B'],
    { mustFinishBy: at('2026-05-01'), projectCodes: { Region: 'North' } },
  );
  expect(leftOutOfXer(schedule, 'task')).toEqual([
    '1 levelling delay',
    '1 deadline',
    '1 manually scheduled task',
    '1 task priority',
    '1 split task',
  ]);
  // Two links join one pair of activities, so 2 - 1 leaves one second link.
  expect(leftOutOfMspXml(schedule)).toEqual([
    '2 Activity IDs',
    '1 activity code',
    '1 project code',
    '1 user field',
    '1 must-finish-by date',
    '1 levelling delay',
    '1 second link between the same activities',
  ]);
});
