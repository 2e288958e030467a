/*
 * Pins down the portfolio row of a project without budgets, where progress is weighed by duration
 * and both indexes are null.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import { portfolioRow } from './portfolio-row';

test('a project without a budget has its progress in the portfolio, but no index', () => {
  const project = exampleProject({
    A: { status: 'complete', percentComplete: 100, finish: at('2026-03-04'), baselineFinish: at('2026-03-02') },
    B: { hours: 120, finish: null },
  });
  // A finishes two days after its baseline, hence the variance of 2, yet being complete it is not
  // counted as late.
  expect(portfolioRow('stored', project)).toEqual({
    projectId: 'stored',
    code: 'EX',
    name: 'Example',
    dataDate: project.dataDate,
    finish: at('2026-03-04'),
    varianceDays: 2,
    hasOnlyPlannedDates: false,
    percent: 0.25,
    basis: 'By duration',
    spi: null,
    cpi: null,
    late: 0,
  });
});
