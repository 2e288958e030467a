/*
 * Sums up one project whose figures can be worked out by hand, then an empty one, where figures
 * that cannot be told must be null and not 0.
 */
import { expect, test } from 'vitest';
import { at, exampleAssignment, exampleProject } from '../../schedule/example-project.fixture';
import { summarizeProject } from './summarize-project';

test('a project is summed up by its activities, of which WBS summaries are none', () => {
  // The WBS summary has extreme dates, float and budget, so that counting it anywhere would change
  // a figure below.
  const project = exampleProject(
    {
      done: {
        status: 'complete',
        percentComplete: 100,
        critical: true,
        totalFloatHours: -80,
        start: at('2026-03-04'),
        actualStart: at('2026-03-02'),
        finish: at('2026-03-20 17:00'),
        actualFinish: at('2026-03-20 17:00'),
        baselineFinish: at('2026-03-06'),
      },
      open: {
        critical: true,
        totalFloatHours: 10,
        start: at('2026-03-09'),
        finish: at('2026-03-13 17:00'),
        baselineStart: at('2026-03-09 08:00'),
        baselineFinish: at('2026-03-17 17:00'),
      },
      late: { totalFloatHours: -4 },
      all: {
        type: 'wbs-summary',
        critical: true,
        totalFloatHours: -999,
        start: at('2020-01-01'),
        finish: at('2030-01-01'),
        baselineFinish: at('2030-01-01'),
      },
    },
    [],
    {
      eps: ['CIV | Civil works', 'Roads'],
      assignments: [
        exampleAssignment('done', 'r', { budgetCost: 300, actualCost: 400 }),
        exampleAssignment('open', 'r', { budgetCost: 100, remainingCost: 100 }),
        exampleAssignment('all', 'r', { budgetCost: 5000 }),
      ],
    },
  );
  // The start is the actual one of "done", and the finish variance runs from 20 back to 17 March,
  // -3 days. The lowest float is the -4 hours of "late", as the -80 belong to a completed
  // activity. Earned are 300 of 400, so 75 %, and CPI is 300 / 400 = 0.75. EAC is 400 spent + 100
  // remaining = 500.
  expect(summarizeProject(project, 'stored')).toEqual({
    id: 'stored',
    code: 'EX',
    name: 'Example',
    eps: ['CIV | Civil works', 'Roads'],
    dataDate: at('2026-03-09 08:00'),
    start: at('2026-03-02'),
    finish: at('2026-03-20 17:00'),
    baselineFinish: at('2026-03-17 17:00'),
    hasOnlyPlannedDates: false,
    finishVarianceDays: -3,
    activities: 3,
    critical: 1,
    minFloatDays: -0.5,
    plannedPct: 75,
    earnedPct: 75,
    bac: 400,
    ac: 400,
    eac: 500,
    spi: 1,
    cpi: 0.75,
  });
  // Without a budget there is nothing to divide by, so percentages are null. The id falls back to
  // the project's own, as none is passed.
  const nothing = { start: null, finish: null, baselineFinish: null, finishVarianceDays: null, minFloatDays: null };
  expect(summarizeProject(exampleProject({}))).toMatchObject({
    id: '1',
    ...nothing,
    eps: [],
    earnedPct: null,
    spi: null,
  });
});
