/*
 * Checks the tables of the widgets as a reader would see them. `linesOf` turns a table into plain
 * lines, with tones written as words, so that one expected list covers heads, cells, headings,
 * total and what is left out. Two example projects serve most tests: `project` for lists and
 * sorting, `works` for weighted progress.
 */
import { expect, it } from 'vitest';
import { sum } from '../../../../basics/numbers';
import { at, exampleProject } from '../../../schedule/example-project.fixture';
import { portfolioRow } from '../../metrics/portfolio-row';
import { groupProgress } from '../../progress/group-progress';
import type { Widget } from '../../widget';
import { exampleWidget } from '../../widget.fixture';
import { activityTableContent } from './activity-table';
import { controlTableContent } from './control-table';
import { lookAheadTableContent } from './look-ahead-table';
import { milestoneTableContent } from './milestone-table';
import { portfolioTableContent } from './portfolio-table';
import { progressTableContent } from './progress-table';
import { isHeading, type ReportTable, type TableSort } from './report-table';

/** The lines of a table as they read, with its heads and its total. */
function linesOf<Row extends object>({ columns, rows, total, leftOut }: ReportTable<Row>): string[] {
  // The total goes through the same cells as the rows, so a tone it should not have would show up
  // here.
  const line = (row: Row) => columns.map(({ cell }) => textOf(cell(row))).join(' | ');
  return [
    columns.map(({ head }) => head).join(' | '),
    ...rows.map((row) => (isHeading(row) ? `${row.heading} (${row.count})` : line(row))),
    ...(total ? [line(total)] : []),
    ...(leftOut ? [`${leftOut} more`] : []),
  ];
}

function textOf({ code, text, tone, state }: ReturnType<ReportTable<object>['columns'][number]['cell']>): string {
  // Empty parts are dropped, so a cell with only a code has no stray space. `isCritical` and the
  // tone of a state are not written out.
  const words = [code, state?.mark, text].filter(Boolean).join(' ');
  return tone ? `${words} !${tone}` : words;
}

/**
 * Chosen for the edge cases of sorting: a lower-case ID, lots 9 and 10 that order differently as
 * text and as numbers, a float of null beside one of 0, and activities without finish, WBS or
 * code.
 */
const project = exampleProject(
  {
    a2: {
      wbsId: 'sub',
      start: at('2026-03-02'),
      finish: at('2026-03-13'),
      totalFloatHours: 8,
      codes: { D: 'Civil' },
      userFields: { Lot: '9' },
    },
    A1: { wbsId: 'top', start: at('2026-03-09'), totalFloatHours: null },
    B3: {
      start: at('2026-03-16'),
      finish: at('2026-03-27'),
      baselineFinish: at('2026-03-24'),
      totalFloatHours: -12,
      critical: true,
      codes: { D: 'Power' },
      userFields: { Lot: '10' },
    },
    Z: { start: at('2026-04-01'), totalFloatHours: 0 },
  },
  [],
  {
    wbs: [
      { id: 'top', parentId: null, code: 'T', name: 'Works', seq: 1 },
      { id: 'sub', parentId: 'top', code: 'S', name: 'Piling', seq: 1 },
    ],
    udfDefs: [{ name: 'Lot', type: 'number' }],
  },
);

it('fills the columns of an activity table', () => {
  const columns = ['name', 'wbs', 'variance', 'totalFloat', 'critical', 'finish', 'dim:code:D', 'old'];
  // An unknown column such as `old` keeps its id as head and stays empty. A float of null is empty
  // too, while 0 is shown.
  expect(linesOf(activityTableContent(project, { filter: 'all', columns }))).toEqual([
    'Name | WBS | Var (d) | TF (d) | Critical | Finish | D | old',
    'Activity a2 | Piling |  | 1 |  | 13-Mar-26 | Civil | ',
    'Activity A1 | Works |  |  |  | – | (none) | ',
    'Activity B3 | (no WBS) | 3 !bad | -1.5 !bad | Yes !bad | 27-Mar-26 | Power | ',
    'Activity Z | (no WBS) |  | 0 |  | – | (none) | ',
  ]);
  // An empty choice of columns falls back to the standard ones.
  expect(linesOf(activityTableContent(project, { columns: [] }))[0]).toBe(
    'ID | Name | % | Start | Finish | BL Finish | Var (d) | TF (d)',
  );
});

// Unknown values do not always go to the same end. A1 has no float and ranks above all others, so
// it is cut when ascending and leads when descending; missing finishes come first when ascending.
// Lot 10 stands above 9, as it is compared as a number.
it.each<[string, boolean, string]>([
  ['totalFloat', false, 'B3 Z a2'],
  ['totalFloat', true, 'A1 a2 Z'],
  ['variance', true, 'B3 a2 A1'],
  ['code', false, 'A1 a2 B3'],
  ['finish', false, 'A1 Z a2'],
  ['wbs', true, 'A1 a2 B3'],
  ['dim:user:Lot', true, 'B3 a2 A1'],
])('sorts a whole table by %s (descending: %s) before it is cut', (by, desc, expected) => {
  const sort: TableSort = { by, desc };
  // Four activities and a limit of 3. Were the table cut before sorting, Z, the last one given,
  // could never appear.
  const { rows, leftOut } = activityTableContent(project, { filter: 'all', limit: 3, sort });
  expect(leftOut).toBe(1);
  expect(rows.map((row) => 'code' in row && row.code).join(' ')).toBe(expected);
});

it('says how milestones stand, and which are missing', () => {
  // Three days behind its baseline. Both milestones share these dates, so only their status tells
  // them apart.
  const milestone = { type: 'finish-milestone', finish: at('2026-06-04'), baselineFinish: at('2026-06-01') } as const;
  const milestones = exampleProject({ M1: milestone, M0: { ...milestone, status: 'complete' } });
  expect(linesOf(milestoneTableContent(milestones, { showDone: true }))).toEqual([
    'Milestone | Baseline | Forecast | Var (d) | Status',
    'M1 Activity M1 | 01-Jun-26 | 04-Jun-26 | +3 !bad | ■ Late',
    'M0 Activity M0 | 01-Jun-26 | 04-Jun-26 | +3 !bad | ✓ Achieved late',
  ]);
  // None of the activities here is a milestone, and without `showDone` the text speaks of open
  // ones only.
  expect(milestoneTableContent(project, {}).missing).toBe('No milestones still open.');
});

it('counts all activities of each week of a look-ahead, also of one that its limit leaves without rows', () => {
  // Both rows go to week 1, where a2 is listed although it started a week earlier. B3 runs on into
  // week 3 but counts in week 2 alone, so week 3 has 0. Weeks 2 and 4 count one each, which makes
  // the "2 more".
  expect(linesOf(lookAheadTableContent(project, { weeks: 4, limit: 2 }))).toEqual([
    'ID | Activity | Start | Finish | % | TF (d)',
    'Week 1 · from 09-Mar-26 (2)',
    'a2 | Activity a2 | 02-Mar-26 | 13-Mar-26 | 0 | 1',
    'A1 | Activity A1 | 09-Mar-26 | – | 0 | ',
    'Week 2 · from 16-Mar-26 (1)',
    'Week 3 · from 23-Mar-26 (0)',
    'Week 4 · from 30-Mar-26 (1)',
    '2 more',
  ]);
  expect(lookAheadTableContent({ ...project, activities: [] }, {}).missing).toMatch(/^Nothing/);
});

/**
 * With 300 and 100 hours the groups weigh 75% and 25%, so the total progress is 0.75 × 40 + 0.25 ×
 * 100 = 55%.
 */
const works = exampleProject({
  A: {
    codes: { D: 'Civil' },
    hours: 300,
    percentComplete: 40,
    baselineStart: at('2026-03-01'),
    baselineFinish: at('2026-03-31'),
    finish: at('2026-04-02'),
  },
  B: {
    codes: { D: 'Power' },
    hours: 100,
    percentComplete: 100,
    status: 'complete',
    baselineStart: at('2026-02-01'),
    baselineFinish: at('2026-03-01'),
    finish: at('2026-02-27'),
  },
});

it('adds the groups of a progress table up to its total, also where weights are typed', () => {
  const table = progressTableContent(
    { ...works, dataDate: at('2026-03-10') },
    exampleWidget('progress', { dimension: 'code:D', totalLabel: '', title: 'Works to {datadate}' }),
  );
  expect(linesOf(table)).toEqual([
    'Works to 10-Mar-26 | Cum. BL Plan % | Cum. Actual % | Variance wrt BL (%)',
    'Civil (75%) | 28.57% | 40.00% | 11.43%',
    'Power (25%) | 100.00% | 100.00% | 0.00%',
    'TOTAL | 46.43% | 55.00% | 8.57%',
  ]);
  // Typed weights of 1 and 2 replace those shares: (1 × 0.4 + 2 × 1) / 3 = 0.8, where the hours
  // would give 0.55.
  const weightage = { Civil: 1, Power: 2 };
  const { rows, total } = groupProgress(works, { dimension: 'code:D', basis: 'cost', weightage });
  // The rows return their weights as shares of the whole, a third and two thirds here, so the
  // products add up without dividing again.
  expect(sum(rows.map(({ weightage, actual }) => weightage * actual))).toBeCloseTo(0.8);
  expect(total.actual).toBeCloseTo(0.8);
});

it('sets what is done at the data date against the plan at the cut-off', () => {
  const lines = (fields: Partial<Widget>) =>
    linesOf(
      controlTableContent(
        { ...works, dataDate: at('2026-03-10') },
        exampleWidget('controltable', { dimension: 'code:D', ...fields }),
      ),
    );
  // The word is found in any case and within a longer one. Power finishes on a Friday against a
  // baseline on the Sunday after, which makes 0 working days. The total has the same 2 days as
  // Civil, but no tone.
  expect(lines({ title: 'Area DISCIPLINES' })).toEqual([
    'Discipline | Criteria weight | Baseline plan | Actual progress | BL variance | Baseline finish | Estimated finish | Duration variance (d)',
    'Civil | 75.00% | 28.6 | 40.0 | 11.4 !good | 31-Mar-26 | 02-Apr-26 | 2 !bad',
    'Power | 25.00% | 100.0 | 100.0 | 0.0 | 01-Mar-26 | 27-Feb-26 | 0',
    'Total | 100.00% | 46.4 | 55.0 | 8.6 | 31-Mar-26 | 02-Apr-26 | 2',
  ]);
  // At the end of March the whole baseline is due, so the plan rises to 100 while progress stays
  // at that of the data date: 40 - 100 = -60 for Civil. The skipped line is Power's.
  const [head, civil, , total] = lines({ cutoff: 'monthend', decimals: 0 });
  expect(head).toMatch(/^Group /);
  expect(civil).toContain('| 100 | 40 | -60 !bad |');
  expect(total).toContain('| 100 | 55 | -45 |');
});

it('shows a stored project in one line', () => {
  // The same project twice, differing only in its source format, which adds "(planned)" to the
  // variance.
  const rows = [project, { ...project, sourceFormat: 'xer' as const }].map((one) => portfolioRow('stored', one));
  // The finish is that of B3, as A1 and Z have none. The first line, with the heads, is left off.
  expect(linesOf(portfolioTableContent(rows)).slice(1)).toEqual([
    'EX | Example | 09-Mar-26 | 27-Mar-26 | 3 !bad | 0.0% | By duration | – | – | 1',
    'EX | Example | 09-Mar-26 | 27-Mar-26 | 3 (planned) !bad | 0.0% | By duration | – | – | 1',
  ]);
});
