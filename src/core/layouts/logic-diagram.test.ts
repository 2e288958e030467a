/*
 * Checks which row each activity of a logic diagram gets, which links and groups remain, and when
 * two schedules count as having the same diagram. Schedules are built from days of one month and
 * links written as "A FS B", then laid out. Bars are compared by activity code and row, so that a
 * case reads as a small table. Most cases hinge on whether the time between two bars reaches the
 * gap that a row needs.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { WbsNode } from '../schedule/schedule';
import { hasSameDiagram, type LogicDiagram, layoutLogicDiagram } from './logic-diagram';

/** Dates by days of March 2026. */
const days = (start: number, finish: number, rest: Partial<Activity> = {}): Partial<Activity> => {
  // A finish is a moment and not a whole day, so `days(1, 3)` lasts two days and a bar that starts
  // on day 3 begins just as it ends.
  const day = (number: number) => at('2026-03-01') + (number - 1) * dayMs;
  return { start: day(start), finish: day(finish), ...rest };
};
const milestone = (day: number) => days(day, day, { type: 'milestone' });
const rowsOf = ({ bars }: LogicDiagram) => Object.fromEntries(bars.map(({ activity, row }) => [activity.code, row]));

// With a gap of 4 days, C in the first case starts 5 days after B finishes and fits behind it. In
// the third, D starts only 2 days after C, so it goes to row 0, where A finished 7 days earlier.
// In the last, each bar starts as its predecessor finishes, which forces a change of row every
// time.
test.each([
  {
    rule: 'a successor goes on in the row of its predecessor, even when a higher one is free',
    activities: { A: days(1, 3), B: days(1, 10), C: days(15, 20) },
    links: ['B FS C'],
    rows: { A: 0, B: 1, C: 1 },
  },
  {
    rule: 'of several predecessors the one that finishes last counts',
    activities: { A: days(1, 3), B: days(1, 4), C: days(1, 10), D: days(15, 20) },
    links: ['A FS D', 'C FS D', 'B FS D'],
    rows: { A: 0, B: 1, C: 2, D: 2 },
  },
  {
    rule: 'without room behind the predecessor, the first row that has some is taken',
    activities: { A: days(1, 5), B: days(1, 6), C: days(1, 10), D: days(12, 20) },
    links: ['C FS D'],
    rows: { A: 0, B: 1, C: 2, D: 0 },
  },
  {
    rule: 'a chain without lags alternates between two rows',
    activities: { A: days(1, 11), B: days(11, 21), C: days(21, 31) },
    links: ['A FS B', 'B FS C'],
    rows: { A: 0, B: 1, C: 0 },
  },
])('$rule', ({ activities, links, rows }) => {
  const schedule = exampleProject(activities, links);
  expect(rowsOf(layoutLogicDiagram(schedule, { groupByWbs: false, gapMs: 4 * dayMs }))).toEqual(rows);
});

test('activities that only sum up others or have no dates are left out with their links; actual dates come first', () => {
  // The actual finish on day 5 replaces the planned one on day 20. B starts on day 9, exactly 4
  // days later, and that is just enough to share row 0; by the planned finish the two would
  // overlap.
  const activities = {
    A: days(1, 20, { actualFinish: at('2026-03-05') }),
    B: days(9, 12),
    C: days(1, 30, { type: 'loe' }),
    D: days(1, 30, { type: 'wbs-summary' }),
    E: {},
  };
  // Three of the four links have an end that is left out, so a single one remains.
  const schedule = exampleProject(activities, ['C FS B', 'A FS B', 'A FS E', 'D FS A']);
  const diagram = layoutLogicDiagram(schedule, { groupByWbs: false, gapMs: 4 * dayMs });
  expect(rowsOf(diagram)).toEqual({ A: 0, B: 0 });
  expect(diagram.links.map(({ relationship }) => relationship.id)).toEqual(['A FS B']);
});

test('milestones at the same time never share a row, nor do any that have no room for their labels', () => {
  const schedule = exampleProject({ A: milestone(2), B: milestone(2), C: milestone(3) }, ['A FS B']);
  expect(rowsOf(layoutLogicDiagram(schedule, { groupByWbs: false }))).toEqual({ A: 0, B: 1, C: 0 });
  // A minimum length of 2 days makes A and B, both on day 2, hold their rows until day 4. C on day
  // 3 then needs a third row, while without it C fits into row 0.
  const labelled = layoutLogicDiagram(schedule, { groupByWbs: false, leastMs: () => 2 * dayMs });
  expect(rowsOf(labelled)).toEqual({ A: 0, B: 1, C: 2 });
});

test('groups stand one below the other by their WBS path, each with rows of its own', () => {
  const node = (id: string, parentId: string | null, code: string): WbsNode => {
    return { id, parentId, code, name: `Node ${id}`, seq: 0 };
  };
  // F names a WBS node that does not exist and joins E in the group without one. The node "loop"
  // is its own parent and still has to give one finite path.
  const schedule = exampleProject(
    {
      A: days(1, 5, { wbsId: 'ten' }),
      B: days(10, 12, { wbsId: 'two' }),
      C: days(20, 22, { wbsId: 'two' }),
      D: days(11, 13, { wbsId: 'two' }),
      E: days(1, 5),
      F: days(1, 5, { wbsId: 'gone' }),
      G: days(1, 5, { wbsId: 'loop' }),
    },
    ['A FS B', 'D FS C'],
    { wbs: [node('top', null, '1'), node('ten', 'top', '10'), node('two', 'top', '2'), node('loop', 'loop', '3')] },
  );
  const diagram = layoutLogicDiagram(schedule, { groupByWbs: true });
  // Code 2 comes before 10, so the parts of a path are ordered as numbers and not as text. E and F
  // have the same dates, which is why their group needs two rows.
  expect(diagram.groups).toEqual([
    { id: null, label: '(no WBS)', firstRow: 0, rows: 2 },
    { id: 'two', label: '1.2 Node two', firstRow: 2, rows: 2 },
    { id: 'ten', label: '1.10 Node ten', firstRow: 4, rows: 1 },
    { id: 'loop', label: '3 Node loop', firstRow: 5, rows: 1 },
  ]);
  // C follows D in row 3 although row 2, where B ended on day 12, is free as well.
  expect(rowsOf(diagram)).toEqual({ E: 0, F: 1, B: 2, D: 3, C: 3, A: 4, G: 5 });
  expect(diagram).toMatchObject({ rows: 6, start: at('2026-03-01'), finish: at('2026-03-22') });

  // Rows are counted anew for the activities that are left, and both links go because each loses
  // one end.
  const some = layoutLogicDiagram(schedule, { groupByWbs: true, only: new Set(['id-A', 'id-C']) });
  expect([rowsOf(some), some.links]).toEqual([{ C: 0, A: 1 }, []]);
  // With no bars to take a range from, the data date serves as start and finish.
  const none = layoutLogicDiagram(schedule, { groupByWbs: true, only: new Set() });
  expect(none).toMatchObject({ bars: [], rows: 0, start: schedule.dataDate, finish: schedule.dataDate });
});

test('only what moves a bar, a link or a group makes another diagram', () => {
  const before = exampleProject({ A: days(1, 5), B: days(10, 12) }, ['A FS B']);
  // `with` copies the list, so `before` stays as it was for the next comparison.
  const edited = (change: Partial<Activity>) => ({
    ...before,
    activities: before.activities.with(1, { ...before.activities[1], ...change }),
  });
  expect(hasSameDiagram(before, edited({ name: 'Renamed', percentComplete: 40 }))).toBe(true);
  expect(hasSameDiagram(before, edited({ finish: at('2026-03-20') }))).toBe(false);
  expect(hasSameDiagram(before, edited({ wbsId: 'x' }))).toBe(false);
  // Links count by themselves, even when no activity has changed.
  expect(hasSameDiagram(before, { ...before, relationships: [] })).toBe(false);
});
