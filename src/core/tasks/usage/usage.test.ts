/*
 * Checks the rows of the task and resource usage views together with the loading that spreads
 * their work over days. One shared project holds a half-done task, an inactive one and an undated
 * one; the tests build rows from it, and told turns these into text with the indent, the total and
 * two day cells. Tests that need something else spread the project into a new object, so the
 * shared one stays as it is. The last test asks for the span of days with work on a project of its
 * own.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../../schedule/activity';
import { at, exampleAssignment, exampleProject, exampleResource } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { resourceUsageRows } from './resource-usage';
import { taskUsageRows } from './task-usage';
import { usageBuckets } from './usage-buckets';
import { amountsIn, loadedSpan, usageLoading } from './usage-loading';
import type { UsageRow } from './usage-rows';

/** By Tuesday morning, one of its five days is done. */
const week: Partial<Activity> = {
  start: at('2026-03-09 08:00'),
  finish: at('2026-03-13 17:00'),
  status: 'in-progress',
  actualStart: at('2026-03-09 08:00'),
  remainingDurationHours: 32,
};
const wbs = (id: string, parentId: string | null) => ({ id, parentId, code: id, name: `Part ${id}`, seq: 0 });

/** Two levels of summary tasks, whose ids coincide with those of tasks, resources and assignments, as files allow. */
const project = exampleProject(
  {
    A: { ...week, id: '1', wbsId: '2' },
    B: { ...week, id: '2', wbsId: '1', inactive: true },
    C: { id: '3', wbsId: null },
  },
  [],
  {
    dataDate: at('2026-03-10 08:00'),
    wbs: [wbs('1', null), wbs('2', '1')],
    resources: [exampleResource('1', { name: 'Mason' }), exampleResource('sand', { type: 'material', unit: 't' })],
    assignments: [
      { ...exampleAssignment('', '1', { actualQty: 10, remainingQty: 40, budgetQty: 1 }), id: '1', activityId: '1' },
      { ...exampleAssignment('', 'sand', { budgetQty: 20, actualQty: 4, remainingQty: 16 }), id: '2', activityId: '1' },
      { ...exampleAssignment('', '1', { remainingQty: 8 }), id: '3', activityId: '2' },
      { ...exampleAssignment('', '', { remainingQty: 99 }), id: '4', activityId: '1' },
    ],
  },
);

/**
 * The end is the midnight after Friday, so there are two buckets, Thursday and Friday.
 */
const twoDays = usageBuckets(at('2026-03-12'), at('2026-03-14'), 'day');

/** The rows with their totals and what falls on Thursday and Friday. */
function told(schedule: Schedule, rows: readonly UsageRow[]): string[] {
  return rows.map((row) => {
    // The loading is looked up by the whole row, since an id alone could mean a summary task, a
    // task, a resource or an assignment here.
    const cells = amountsIn(usageLoading(schedule, row), twoDays);
    return `${'  '.repeat(row.depth)}${row.label}: ${row.total} ${row.unit} | ${cells.join(' ')}`;
  });
}

// Mason has 10 hours done and 40 left. From the data date on Tuesday morning, these 40 fall on
// four days, which gives 10 on Thursday and 10 on Friday. The budget of 1 does not count, nor do
// the 8 hours on the inactive task or the 99 of the assignment without resource or role. Sand gets
// no row here, as it is no work.
test('tasks tell the work of their people, and summary tasks that of all below them, collapsed or not', () => {
  const summaries = ['Part 1: 50 hrs | 10 10', '  Part 2: 50 hrs | 10 10'];
  const rows = taskUsageRows(project, new Set());
  expect(told(project, rows)).toEqual([
    'Activity C: 0 hrs | 0 0',
    summaries[0],
    summaries[1],
    '    Activity A: 50 hrs | 10 10',
    '      Mason: 50 hrs | 10 10',
  ]);
  const collapsed = (...ids: string[]) => told(project, taskUsageRows(project, new Set(ids)));
  // The id 1 also belongs to Activity A, but it is the summary task that collapses and hides Part
  // 2 with all below it.
  expect(collapsed('1')).toEqual(['Activity C: 0 hrs | 0 0', summaries[0]]);
  expect(collapsed('2')).toContain(summaries[1]);
  expect(collapsed('2')).toHaveLength(3);
});

test('work that waits for somebody is told under its role', () => {
  // Unlike the assignment of 99 hours above, this one has a role, which is enough for a row of its
  // own.
  const waiting = { ...exampleAssignment('', '', { remainingQty: 8 }), activityId: '3', roleId: 'r' };
  const roles = [{ id: 'r', code: 'FIT', name: 'Fitter', pricePerUnit: 0 }];
  const rows = taskUsageRows({ ...project, roles, assignments: [waiting] }, new Set(['1']));
  expect(rows.map(({ label, total }) => `${label}: ${total}`)).toEqual(['Activity C: 8', 'Fitter: 8', 'Part 1: 0']);
});

// Sand counts in its own unit: 4 used and 16 left make 20 t, and the 16 over four days make 4 a
// day.
test('resources tell what they have to do, and materials how much is used', () => {
  expect(told(project, resourceUsageRows(project))).toEqual([
    'Mason: 50 hrs | 10 10',
    '  Activity A: 50 hrs | 10 10',
    'sand: 20 t | 4 4',
    '  Activity A: 20 t | 4 4',
  ]);
});

test('an edit shows in what was worked out before', () => {
  // Activities and assignments are the same objects as before and only the calendars differ, so a
  // loading remembered without regard to calendars would still show 10 on the new Friday holiday.
  const free = { ...project, calendars: [{ ...project.calendars[0], holidays: [at('2026-03-13')] }] };
  expect(told(free, taskUsageRows(free, new Set(['1'])))[1]).toBe('Part 1: 50 hrs | 10 0');
});

test('finds the days with work, without the free ones around them', () => {
  const dates = (start: string, finish: string) => ({ start: at(start), finish: at(finish) });
  const tasks = {
    A: dates('2026-03-10 08:00', '2026-03-11 17:00'),
    // From Friday evening to Tuesday morning.
    B: dates('2026-03-06 17:00', '2026-03-17 08:00'),
    C: { ...dates('2020-01-01', '2030-01-01'), inactive: true },
  };
  const schedule = exampleProject(tasks, [], { dataDate: at('2026-03-06') });
  const span = (...codes: string[]) =>
    loadedSpan(
      schedule,
      codes.map((code) => exampleAssignment(code, 'Mason', { remainingQty: 8 })),
    );
  // B begins as Friday's work ends and finishes as Tuesday's begins, so its work lies from Monday
  // to Monday. The inactive C would stretch the span over ten years if it counted.
  expect(span('A', 'B', 'C')).toEqual({ first: at('2026-03-09'), last: at('2026-03-16') });
  expect(span('C')).toBeNull();
});
