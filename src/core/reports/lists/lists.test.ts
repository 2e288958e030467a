/*
 * Checks the activity lists, the milestone rows and the look-ahead weeks. Results are boiled down
 * to strings of codes, so that one comparison covers both which activities are shown and their
 * order. The first, second and last tests share one project; the one on milestones builds its own.
 */
import { expect, it } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { activityList, type ListFilter } from './activity-list';
import { lookaheadWeeks } from './look-ahead';
import { milestoneRows } from './milestone-rows';

const codes = (rows: readonly { code: string }[]) => rows.map(({ code }) => code).join(' ');

const project = exampleProject({
  Summary: { type: 'wbs-summary', critical: true, start: at('2026-03-10') },
  Undated: {},
  Next: { start: at('2026-03-20'), finish: at('2026-04-20'), critical: true },
  Running: { status: 'in-progress', start: at('2026-02-02'), finish: at('2026-03-22'), totalFloatHours: -8 },
  Slow: { start: at('2026-05-04'), finish: at('2026-05-08'), baselineFinish: at('2026-05-05'), totalFloatHours: 20 },
  Slower: { start: at('2026-06-01'), finish: at('2026-06-29'), baselineFinish: at('2026-06-09') },
  Early: { start: at('2026-05-01'), finish: at('2026-05-02'), baselineFinish: at('2026-05-09'), critical: true },
  Done: { status: 'complete', start: at('2026-01-05'), finish: at('2026-01-09'), totalFloatHours: -8, critical: true },
});

// In "late", Slower is 20 days late and Slow 3; Next has no variance and counts as 0, which puts
// it before Early with its -7. Undated leads "all" because a missing start sorts as 0. Done is in
// "negative-float" since that filter, unlike "critical", does not ask for open activities.
it.each<[ListFilter, string]>([
  ['all', 'Undated Done Running Next Early Slow Slower'],
  ['critical', 'Next Early'],
  ['late', 'Slower Slow Next Early'],
  ['in-progress', 'Running'],
  ['starting-soon', 'Next'],
  ['finishing-soon', 'Running'],
  ['negative-float', 'Done Running'],
])('lists what is "%s", by start or by how late it is', (filter, expected) => {
  expect(codes(activityList(project, filter))).toBe(expected);
});

// Slow has 20 hours of float: 2 days of ten hours, or 2.5 of eight when the calendar gives 0.
it('counts a day without hours as eight, and looks as far ahead as it is told', () => {
  const floatOn = (hoursPerDay: number) => {
    const calendars = [{ ...project.calendars[0], hoursPerDay }];
    return activityList({ ...project, calendars }, 'late').find(({ code }) => code === 'Slow')?.totalFloatDays;
  };
  expect([floatOn(10), floatOn(0)]).toEqual([2, 2.5]);
  expect(codes(activityList(project, 'starting-soon', 90))).toBe('Next Early Slow Slower');
});

// Tight has 39 hours, about 4.9 days, which is below the usual limit of 5; Open has exactly 5 and
// stays on track until the limit is 6. Open has no date and so comes last.
it('tells how milestones stand, by the date that each of them has', () => {
  const milestones = exampleProject({
    Open: { type: 'finish-milestone', totalFloatHours: 40 },
    Tight: { type: 'finish-milestone', finish: at('2026-07-01'), totalFloatHours: 39 },
    Late: { type: 'milestone', start: at('2026-06-04'), finish: null, baselineStart: at('2026-06-01') },
    Task: { finish: at('2026-05-01') },
    Done: { type: 'milestone', status: 'complete', start: at('2026-01-05') },
    DoneLate: {
      type: 'finish-milestone',
      status: 'complete',
      finish: at('2026-01-07'),
      baselineFinish: at('2026-01-05'),
    },
  });
  const states = (options?: Parameters<typeof milestoneRows>[1]) =>
    milestoneRows(milestones, options).map(({ code, state }) => `${code} ${state}`);
  expect(states()).toEqual(['Late late', 'Tight at-risk', 'Open on-track']);
  expect(states({ showDone: true }).slice(0, 3)).toEqual(['Done achieved', 'DoneLate achieved-late', 'Late late']);
  expect(states({ riskFloatDays: 6 })).toContain('Open at-risk');
});

// Eight weeks from 16 March end before 11 May, so Slower, starting in June, is left out, as is
// Undated. Running started in February, but its finish on 22 March still falls in the first week,
// where it is put.
it('looks ahead from the Monday before the data date, with the work that already runs in the first week', () => {
  const sunday = { ...project, dataDate: at('2026-03-22') };
  const weeks = lookaheadWeeks(sunday, 8);
  expect(weeks[0].from).toBe(at('2026-03-16'));
  expect(weeks.map(({ rows }) => codes(rows))).toEqual(['Running Next', '', '', '', '', '', 'Early', 'Slow']);
  // With no open work left, the weeks are still there, only empty.
  const done = { ...sunday, activities: sunday.activities.filter(({ status }) => status === 'complete') };
  expect(lookaheadWeeks(done, 8)).toEqual(weeks.map(({ from }) => ({ from, rows: [] })));
});
