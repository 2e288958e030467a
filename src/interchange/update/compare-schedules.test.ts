/*
 * Checks the comparison of two schedules, that of a schedule with a stored baseline or an issue,
 * and the CSV written from the result. Small example projects are compared to the last step, and
 * the results flattened into texts such as "A Start: 09-Mar-26 → 12-Mar-26", so that a table row
 * can state all it expects. Days have 8 hours unless a test brings its own calendars.
 */
import { expect, test } from 'vitest';
import { resultOf } from '../../basics/steps';
import { standardCalendar } from '../../core/calendar/calendar';
import { createBaseline } from '../../core/edits/baselines';
import { mergeProjects } from '../../core/merged-projects/merge';
import type { Activity } from '../../core/schedule/activity';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import type { Schedule } from '../../core/schedule/schedule';
import { compareWithBaselineInSteps, compareWithIssueInSteps } from './compare-open-project';
import { compareSchedulesInSteps, type ScheduleComparison } from './compare-schedules';
import { writeClaimDiggerCsvInSteps } from './comparison-csv';

/**
 * Tests without finish dates put finishShiftDays: null after spreading this, so that it wins over
 * the 0.
 */
const nothing = { added: [], deleted: [], changed: [], relationships: [], finishShiftDays: 0 };

const compareSchedules = (base: Schedule, current: Schedule) => resultOf(compareSchedulesInSteps(base, current));

/**
 * A side without a value leaves nothing between the colon and the arrow, hence the two spaces in
 * some expectations.
 */
const changesIn = ({ changed }: ScheduleComparison) =>
  changed.flatMap(({ code, changes }) =>
    changes.map(({ field, before, after }) => `${code} ${field}: ${before} → ${after}`),
  );

const linksIn = ({ relationships = [] }: ScheduleComparison) =>
  relationships.map(({ pred, succ, kind, before, after }) => `${kind} ${pred}>${succ}: ${before} → ${after}`);

const csvOf = (comparison: ScheduleComparison) => {
  const parts: string[] = [];
  resultOf(writeClaimDiggerCsvInSteps(comparison, (part) => parts.push(part)));
  return parts.join('').split('\r\n');
};

type Fields = Partial<Activity> & { hours?: number };

// 42 hours are 5.25 days and read 5.3d, -4 hours read -0.5d, and 12.5 percent reads 13%. The
// remaining duration is held at 40 hours so that only the original one changes. Two hours within
// the same day alter no text, and so are no change.
test.each<[what: string, before: Fields, after: Fields, changes: string[]]>([
  ['an hour of the day', { start: at('2026-03-09 08:00') }, { start: at('2026-03-09 10:00') }, []],
  ['a day', { start: at('2026-03-09') }, { start: at('2026-03-12') }, ['A Start: 09-Mar-26 → 12-Mar-26']],
  ['a duration', { hours: 40 }, { hours: 42, remainingDurationHours: 40 }, ['A Original Duration: 5d → 5.3d']],
  ['float', { totalFloatHours: -4 }, { totalFloatHours: null }, ['A Total Float: -0.5d → ']],
  [
    'a constraint',
    { constraint: { type: 'as-late-as-possible', date: null } },
    { constraint: { type: 'start-on', date: at('2026-03-09') } },
    ['A Primary Constraint: as-late-as-possible → start-on 09-Mar-26'],
  ],
  [
    'progress',
    {},
    { status: 'in-progress', percentComplete: 12.5, actualStart: at('2026-03-09') },
    ['A Actual Start:  → 09-Mar-26', 'A Activity Status: not-started → in-progress', 'A % Complete: 0% → 13%'],
  ],
])('a change of %s', (_, before, after, changes) => {
  expect(changesIn(compareSchedules(exampleProject({ A: before }), exampleProject({ A: after })))).toEqual(changes);
});

test('each issue is read by its own calendars, day lengths and WBS', () => {
  // The hours grow with the day, 50 at 10 hours and 40 at 8, so the duration stays 5d. Only the
  // lag shows the other day length: 20 hours are 2 days of 10 hours but 2.5 days of 8.
  const issue = (id: string, calendar: string, hoursPerDay: number, node: string) =>
    exampleProject({ A: { calendarId: id, wbsId: id, hours: 5 * hoursPerDay } }, ['A FS+20 A'], {
      calendars: [{ ...standardCalendar(id, calendar), hoursPerDay }],
      defaultCalendarId: id,
      wbs: [{ id, parentId: null, code: 'CIV', name: node, seq: 0 }],
    });
  // Other ids alone, 77 instead of 1, are no change: calendars and WBS nodes are compared by what
  // they are called.
  const same = compareSchedules(issue('1', 'Site', 10, 'Civil'), issue('77', 'Site', 10, 'Civil'));
  expect(same).toMatchObject({ changed: [], relationships: [] });
  const other = compareSchedules(issue('1', 'Site', 10, 'Civil'), issue('1', 'Night', 8, 'Civil works'));
  expect(changesIn(other)).toEqual(['A WBS: CIV Civil → CIV Civil works', 'A Calendar: Site → Night']);
  expect(linksIn(other)).toEqual(['changed A>A: FS +2d → FS +2.5d']);
});

// In the last row A>B goes from one link to two, so its links are told apart by type: FS is
// deleted, SS and FF are added, and nothing counts as changed. Deletions come after all else.
test.each<[before: string[], after: string[], changes: string[]]>([
  [['A FS B'], ['A FS+16 B'], ['changed A>B: FS → FS +2d']],
  [['A FS B'], ['A SS-12 B'], ['changed A>B: FS → SS -1.5d']],
  [['A SS B', 'A FF B'], ['A FF B', 'A SS+8 B'], ['changed A>B: SS → SS +1d']],
  [['A SS B', 'A FF B'], ['A SS B'], ['deleted A>B: FF → ']],
  [
    ['A FS B', 'B FS C'],
    ['C FS A', 'A SS B', 'A FF B'],
    ['added C>A:  → FS', 'added A>B:  → SS', 'added A>B:  → FF', 'deleted A>B: FS → ', 'deleted B>C: FS → '],
  ],
])('relationships %j become %j', (before, after, changes) => {
  const activities = { A: {}, B: {}, C: {} };
  expect(linksIn(compareSchedules(exampleProject(activities, before), exampleProject(activities, after)))).toEqual(
    changes,
  );
});

test('activities come and go, and the finish shifts by whole days', () => {
  const base = exampleProject({ A: { finish: at('2026-03-20 17:00') }, Gone: {}, Twice: {} }, ['A FS Gone']);
  expect(compareSchedules(base, base)).toMatchObject(nothing);
  // From 20 March 17:00 to 23 March 05:00 it is two and a half days, given as 3.
  const current = exampleProject({ New: { name: 'Added' }, A: { finish: at('2026-03-23 05:00') }, Twice: {} });
  expect(compareSchedules(base, current)).toMatchObject({
    base: { code: 'EX', activities: 3, finish: at('2026-03-20 17:00') },
    finishShiftDays: 3,
    added: [{ code: 'New', name: 'Added' }],
    deleted: [{ code: 'Gone' }],
    relationships: [{ kind: 'deleted', pred: 'A', succ: 'Gone' }],
  });
  expect(compareSchedules(exampleProject({ A: {} }), current).finishShiftDays).toBeNull();
});

test('two files of Microsoft Project go by what stays with a task, not by its row number', () => {
  const base = exampleProject({ T1: { name: 'Dig', mspUid: 1 }, T2: { name: 'Pour', mspUid: 2 } }, ['T1 FS T2'], {
    sourceFormat: 'mspdi',
  });
  // The new first row moves Dig from T1 to T2 and Pour from T2 to T3. Their mspUid still pairs
  // them, so neither the new codes nor the link, now from T2 to T3, count as a change.
  const current = exampleProject(
    { T1: { name: 'Survey', mspUid: 3 }, T2: { name: 'Dig', mspUid: 1 }, T3: { name: 'Pour', mspUid: 2 } },
    ['T2 FS T3'],
    { sourceFormat: 'mspdi' },
  );
  expect(compareSchedules(base, current)).toMatchObject({
    ...nothing,
    added: [{ name: 'Survey' }],
    finishShiftDays: null,
  });
});

test('a stored baseline knows which activities there were, and their dates, also where open projects share IDs', () => {
  const project = (code: string, start: string) => ({
    schedule: exampleProject({ A: { start: at(start) }, B: {} }, ['A FS B'], { projectId: code, projectCode: code }),
  });
  const merged = mergeProjects([project('ONE', '2026-03-09'), project('TWO', '2026-05-04')]);
  // The fourth activity, B of the second project, has the latest finish and is left out of the
  // moved schedule below. The base must still finish on 5 June, which makes it 7 days to 12 June.
  const last = { ...merged.activities[3], finish: at('2026-06-05 17:00') };
  const { schedule, baseline } = createBaseline({ ...merged, activities: merged.activities.with(3, last) }, 'Tender');
  const [first, second, third] = schedule.activities;
  // The first activity keeps its id under the new code A9, while another one takes the code A. The
  // id decides, so the newcomer is what was added. The duration of 80 hours must not show up, as a
  // baseline knows only dates.
  const moved = {
    ...schedule,
    relationships: [],
    activities: [
      { ...first, code: 'A9', start: at('2026-03-16'), originalDurationHours: 80 },
      { ...second, finish: at('2026-06-12 17:00') },
      third,
      { ...first, id: 'new', code: 'A' },
    ],
  };
  const comparison = resultOf(compareWithBaselineInSteps(moved, baseline));
  expect(comparison).toMatchObject({
    base: { code: 'Tender', activities: 4, finish: last.finish },
    current: { activities: 4 },
    finishShiftDays: 7,
    added: [{ code: 'A' }],
    deleted: [{ code: 'B' }],
  });
  expect(comparison).not.toHaveProperty('relationships');
  expect(changesIn(comparison)).toEqual(['A9 Start: 09-Mar-26 → 16-Mar-26', 'B Finish:  → 12-Jun-26']);
  expect(csvOf(comparison).slice(1, 4)).toEqual([
    expect.stringMatching(/^"Note","","Only activities and their dates .*relationships/),
    '"Activity added","A","Activity A","","",""',
    '"Activity deleted","B","","","",""',
  ]);

  // The file holds only the second project, so the activities of the first must not come out as
  // added.
  const fileOfTwo = project('TWO', '2026-05-04').schedule;
  expect(resultOf(compareWithIssueInSteps(merged, fileOfTwo))).toMatchObject({ ...nothing, finishShiftDays: null });
});

test('the spreadsheet holds names from the other party as text, and every cell in quotation marks', () => {
  const base = exampleProject({ A: { name: 'Dig' }, '=B': { name: '@SUM(1)' } }, ['=B SS-16 A']);
  const current = exampleProject({ A: { name: '-Dig "deep"', totalFloatHours: -16 } });
  // Names and codes that begin with =, @ or - get an apostrophe, so that a spreadsheet takes them
  // for text and not for a formula; the float of -2d stays as it is. Quotation marks inside a cell
  // are doubled.
  expect(csvOf(compareSchedules(base, current))).toEqual([
    '"Type","Activity ID","Activity Name","Field","Base","Current"',
    `"Activity deleted","'=B","'@SUM(1)","","",""`,
    `"Activity changed","A","'-Dig ""deep""","Activity Name","Dig","'-Dig ""deep"""`,
    `"Activity changed","A","'-Dig ""deep""","Total Float","","-2d"`,
    `"Relationship deleted","'=B → A","","","SS -2d",""`,
  ]);
});
