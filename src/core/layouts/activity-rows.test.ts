/*
 * Lists small example projects as activity rows and compares the outcome as indented text or as
 * the row objects themselves. The first tests share one four-activity schedule and cover sorting,
 * bands, search and closed bands. Others use broken, very deep or dated projects. The last two
 * tests pass an earlier listing back in: one demands the same result as a listing from scratch,
 * the other demands that untouched rows stay the very same objects.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../calendar/calendar';
import type { Activity } from '../schedule/activity';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Resource } from '../schedule/resources';
import type { Schedule, WbsNode } from '../schedule/schedule';
import type { ActivityRowOptions } from './activity-bands';
import { listActivities, withBandsClosed } from './activity-rows';

/**
 * Every element gets seq 0, so seq can't decide the order of siblings here. The name differs from
 * the code, which lets a label such as "[x Nx]" show both.
 */
const node = (id: string, parentId: string | null = null): WbsNode => ({
  id,
  parentId,
  code: id,
  name: `N${id}`,
  seq: 0,
});

/**
 * Turns rows into text with two spaces per depth, a label and count for a band and the Activity ID
 * for an activity. Bands are closed only after the listing, so a closed band still shows its full
 * count.
 */
function listed(schedule: Schedule, options: Partial<ActivityRowOptions>, collapsed: string[] = []): string[] {
  const { rows } = listActivities(schedule, { groupBy: 'none', sort: [], ...options });
  return withBandsClosed(rows, new Set(collapsed)).map((row) => {
    const indent = '  '.repeat(row.depth);
    if (row.kind === 'band') return `${indent}[${row.label}] ${row.count}`;
    return `${indent}${row.activity.code}${row.dim ? ' (dim)' : ''}`;
  });
}

/**
 * A10 comes before A2 in the project, so the expected order A2, A10 can only come from a natural
 * comparison of the IDs. A3 has no WBS element, A4 has no float given, and y stays without
 * activities.
 */
const schedule = exampleProject(
  {
    A10: { wbsId: 'x', totalFloatHours: 8, start: at('2026-03-10') },
    A2: { wbsId: 'x1', totalFloatHours: 8, codes: { Zone: 'Z10' } },
    A3: { totalFloatHours: -8, codes: { Zone: 'Z9' } },
    A4: { wbsId: 'x' },
  },
  [],
  { wbs: [node('x'), node('x1', 'x'), node('y')] },
);

test('activities are sorted by columns, empty values last in both directions', () => {
  // A2 and A10 tie at 8 hours, so the Activity ID decides. The unknown field code:gone has no say
  // in the order.
  expect(listed(schedule, { sort: [{ field: 'tf' }, { field: 'code:gone' }] })).toEqual(['A3', 'A2', 'A10', 'A4']);
  // Descending turns the figures around but neither the tie between A2 and A10 nor the place of
  // the empty A4.
  expect(listed(schedule, { sort: [{ field: 'tf', desc: true }] })).toEqual(['A2', 'A10', 'A3', 'A4']);
});

test('the WBS gives the bands, down to a level', () => {
  // The 3 of x includes A2, which lies in its child x1. Activities directly in x come before its
  // child bands, and A3 stands outside any band.
  const whole = ['A3', '[x Nx] 3', '  A4', '  A10', '  [x1 Nx1] 1', '    A2', '[y Ny] 0'];
  expect(listed(schedule, { groupBy: 'wbs' })).toEqual(whole);
  // With one level only, A2 moves up from x1 into x and is sorted among the activities there. The
  // empty y is hidden.
  expect(listed(schedule, { groupBy: 'wbs', wbsToLevel: 1, hideEmpty: true })).toEqual([
    'A3',
    '[x Nx] 3',
    '  A2',
    '  A4',
    '  A10',
  ]);
  // The id of a WBS band is that of its element, so 'x' closes x together with x1 beneath it.
  expect(listed(schedule, { groupBy: 'wbs' }, ['x'])).toEqual(['A3', '[x Nx] 3', '[y Ny] 0']);
});

test('columns give bands within bands', () => {
  const options = { groupBy: 'code:Zone', thenBy: ['status'], grandTotal: true, summariesOnly: true };
  // Z9 comes before Z10 by natural order, and activities without a code come last. The grand total
  // has the same depth as the outer bands.
  expect(listed(schedule, options)).toEqual([
    '[Grand Total] 4',
    '[Z9] 1',
    '  [Not Started] 1',
    '[Z10] 1',
    '  [Not Started] 1',
    '[(none)] 2',
    '  [Not Started] 2',
  ]);
  // The id of a nested band is the path of its outer bands joined by slashes, so the same status
  // under Z10 stays open.
  const collapsed = ['g:code:Zone:Z9/g:status:Not Started'];
  expect(listed(schedule, { ...options, summariesOnly: false }, collapsed).slice(1, 4)).toEqual([
    '[Z9] 1',
    '  [Not Started] 1',
    '[Z10] 1',
  ]);
});

test('what does not match is left out with its bands, or only dimmed', () => {
  // The text is trimmed and its case ignored. Filtering also hides empty bands, so y goes although
  // hideEmpty is not set, and x counts only the match.
  expect(listed(schedule, { groupBy: 'wbs', findText: ' a2 ' })).toEqual(['[x Nx] 1', '  [x1 Nx1] 1', '    A2']);
  // Highlighting keeps every activity in its sorted place and marks those that do not match.
  expect(listed(schedule, { filterMode: 'highlight', findText: 'a2' })).toEqual([
    'A2',
    'A3 (dim)',
    'A4 (dim)',
    'A10 (dim)',
  ]);
});

test('a WBS element whose parent is missing, or that sits in a loop, stands at the top', () => {
  // x names a parent that does not exist, while x1 and y name each other. None of them may vanish
  // with its activities.
  const broken = { ...schedule, wbs: [node('x', 'gone'), node('x1', 'y'), node('y', 'x1')] };
  expect(listed(broken, { groupBy: 'wbs' })).toEqual([
    'A3',
    '[x Nx] 2',
    '  A4',
    '  A10',
    '[x1 Nx1] 1',
    '  A2',
    '[y Ny] 0',
  ]);
});

test('a WBS may be thousands of levels deep', () => {
  // Level 0 names the parent "-1", which does not exist, so it stands at the top and the last
  // element has depth 4999. Code that calls itself once per level could run out of stack here.
  const deep = Array.from({ length: 5000 }, (_, level) => node(`${level}`, `${level - 1}`));
  expect(listActivities({ ...schedule, wbs: deep }, { groupBy: 'wbs', sort: [] }).rows.at(-1)?.depth).toBe(4999);
});

// In the third case both code and name are off, yet the name is shown, so a label is never left
// without its value.
test.each([
  ['wbs', { title: true, code: true, name: true }, '[WBS: x Nx] 3'],
  ['wbs', { title: false, code: true, name: false }, '[x] 3'],
  ['wbs', { title: true, code: false, name: false }, '[WBS: Nx] 3'],
  ['status', { title: true, code: false, name: true }, '[Activity Status: Not Started] 4'],
])('a band by %s with %o reads %s', (groupBy, label, expected) => {
  expect(listed(schedule, { groupBy, label, summariesOnly: true })[0]).toBe(expected);
});

test('bands of dates and numbers come in the order of their values', () => {
  // A day has 8 hours here, so -80, -8 and 16 hours read -10, -1 and 2 days. Sorted as text,
  // 01-Apr-26 would come before 15-Feb-26.
  const dated = exampleProject({
    A: { start: at('2026-04-01'), totalFloatHours: -8 },
    B: { start: at('2026-02-15'), totalFloatHours: -80 },
    C: { start: null, totalFloatHours: 16 },
  });
  const bands = (groupBy: string) => listed(dated, { groupBy, summariesOnly: true });
  expect(bands('start')).toEqual(['[15-Feb-26] 1', '[01-Apr-26] 1', '[(none)] 1']);
  expect(bands('tf')).toEqual(['[-10] 1', '[-1] 1', '[2] 1']);
});

test('an earlier listing changes nothing in the result, whatever has been edited since', () => {
  // Repeated, empty and zero floats give ties and empty cells. The expression days && days * 8
  // below keeps null as null and 0 as 0.
  const floats = [3, null, 1, 3, 9, 0, 3, null, 7, 1];
  const crew: Resource = { id: 'c', code: 'C', name: 'Crew', type: 'labor', unit: 'h', pricePerUnit: 1 };
  const night = standardCalendar('night', 'Night');
  const boss = { id: 'boss', parentId: null, name: 'Ann' };
  // A budgetCost of 8 lies just below the limit of 9 in the filter further down, and the edit to
  // 80 goes beyond it.
  const cost = { budgetQty: 0, actualQty: 0, remainingQty: 0, budgetCost: 8, actualCost: 0, remainingCost: 0 };
  const before = exampleProject(
    Object.fromEntries(
      floats.map((days, i) => [`A${i}`, { wbsId: 'x', calendarId: 'night', totalFloatHours: days && days * 8 }]),
    ),
    ['A0 FS+8 A9'],
    {
      wbs: [node('x'), node('y')],
      calendars: [night],
      resources: [crew],
      assignments: [{ id: 'w', activityId: 'id-A3', resourceId: 'c', ...cost }],
      obs: [boss],
      obsId: 'boss',
    },
  );
  const all = before.activities;
  // Replaces one activity and keeps the other objects, since the shortcut finds edits by comparing
  // object identity.
  const edited = (place: number, fields: Partial<Activity>) => ({
    activities: all.with(place, { ...all[place], ...fields }),
  });
  // Each edit is applied to the first state, not on top of the one before. Some keep every row in
  // place, some move one row, such as the float of -8 that takes A4 from 72 hours to the front,
  // and some shift the places of many activities by adding or removing them.
  const edits: Partial<Schedule>[] = [
    edited(4, { name: 'First of all' }),
    edited(4, { notes: 'By hand' }),
    edited(4, { totalFloatHours: -8 }),
    edited(5, { totalFloatHours: null, start: 5 }),
    edited(0, { code: 'Z' }),
    edited(0, { elapsed: true }),
    edited(6, { wbsId: 'y' }),
    edited(7, { codes: { Zone: 'Z1' } }),
    { assignments: [{ ...before.assignments[0], budgetCost: 80 }] },
    { assignments: [{ ...before.assignments[0], activityId: 'id-A8' }] },
    { activities: all.toSpliced(3, 0, { ...all[0], id: 'new', code: 'A45' }) },
    { activities: all.slice(0, 6) },
    { activities: all.slice(2) },
    { resources: [{ ...crew, code: 'D' }] },
    { resources: [{ ...crew, pricePerUnit: 2 }], roles: [] },
    { registers: { expenses: [{ id: 'e', activityId: 'id-A5', values: { 'Budgeted Cost': '10' } }] } },
    { dataDate: 7 },
    { calendars: [{ ...night, name: 'Late shift' }] },
    { wbs: before.wbs.map((element) => ({ ...element, name: 'Renamed' })) },
    { calendars: [{ ...night, hoursPerDay: 4 }] },
    { obs: [{ ...boss, name: 'Bob' }] },
    { obsId: null },
  ];
  const manners: Omit<ActivityRowOptions, 'groupBy'>[] = [
    { sort: [] },
    { sort: [{ field: 'tf' }] },
    { sort: [{ field: 'tf', desc: true }] },
    { sort: [{ field: 'name' }] },
    { sort: [], findText: 'activity' },
    { sort: [], filters: [{ id: '', name: '', match: 'all', rules: [{ field: 'budgetCost', op: 'lt', value: '9' }] }] },
  ];
  for (const groupBy of ['none', 'wbs', 'code:Zone', 'preds', 'resources', 'calendar', 'obs', 'tf']) {
    for (const manner of manners) {
      // Both listings must get this same object. With an equal copy, listActivities would skip the
      // shortcut for edited rows and the test would no longer reach it.
      const options = { groupBy, ...manner };
      // One earlier listing serves all edits, so a listing that changed it in passing would spoil
      // the comparisons that follow.
      const earlier = listActivities(before, options);
      for (const edit of edits) {
        const after = { ...before, ...edit };
        const { rows, shown } = listActivities(after, options, earlier);
        const anew = listActivities(after, options);
        expect([rows, shown]).toEqual([anew.rows, anew.shown]);
      }
    }
  }
});

test('an edit that moves no row draws only its own anew', () => {
  const options = { groupBy: 'wbs', sort: [] };
  const expense = { id: 'e', activityId: null, values: { 'Budgeted Cost': '5' } };
  const project = { ...schedule, registers: { expenses: [expense] } };
  const earlier = listActivities(project, options);
  const activities = project.activities.with(0, { ...project.activities[0], name: 'Dig' });
  const { rows } = listActivities({ ...project, activities }, options, earlier);
  // Compares by identity: only the row of the renamed activity may be a new object. The name
  // neither groups nor sorts here and no text is searched, so the row keeps its place.
  expect(rows.filter((row, place) => row !== earlier.rows[place])).toMatchObject([{ activity: activities[0] }]);
  const calendars = project.calendars.map((calendar) => ({ ...calendar, name: 'Site' }));
  // The expense is a new object with the same amount and activity. Only its category differs,
  // which must not count as a change of cost.
  const registers = { issues: [], expenses: [{ ...expense, values: { ...expense.values, Category: 'Fees' } }] };
  const wbs = project.wbs.map((element) => ({ ...element, originalBudget: 5 }));
  for (const edit of [{ projectName: 'Hall' }, { calendars }, { registers }, { wbs }]) {
    // toBe asks for the same array, not an equal one, so nothing at all may be rebuilt for these
    // edits.
    expect(listActivities({ ...project, ...edit }, options, earlier).rows).toBe(earlier.rows);
  }
});
