/*
 * Joins the labels of the plan metrics and of the execution metrics into one record from id to
 * name. The plan metrics come first and the others follow in the order of their own table, which
 * is the order pickers get. The two sets of ids must not overlap, as an execution label would
 * replace a plan label with the same id.
 */
import { executionMetricIds, executionMetrics } from './execution-metrics';

/** The metrics of progress, dates and cost, as they are offered. */
const planMetricLabels = {
  finish: 'Forecast finish',
  finishVariance: 'Finish variance vs baseline',
  dataDate: 'Data date',
  percentComplete: '% complete',
  spi: 'SPI',
  cpi: 'CPI',
  bac: 'Budget (BAC)',
  eac: 'Estimate at completion (EAC)',
  vac: 'Variance at completion (VAC)',
  ev: 'Earned value (EV)',
  ac: 'Actual cost (AC)',
  activities: 'Number of activities',
  critical: 'Open critical activities',
  late: 'Late against baseline',
  startingSoon: 'Starting soon',
  actualPct: 'Actual % (weighted)',
  blPlanPct: 'Baseline plan % at data date',
  estPlanPct: 'Current plan % at data date',
  sai: 'Schedule adherence index',
  blUtm: 'Baseline UTM (to month end)',
  estUtm: 'Estimated UTM',
  estFtm: 'Estimated FTM (this month)',
  actFtm: 'Actual FTM (this month)',
  gapFtm: 'Shortfall FTM',
  start: 'Estimated start',
  blStart: 'Baseline start',
  blFinish: 'Baseline finish',
  blDuration: 'Baseline duration (months)',
  estDuration: 'Estimated duration (months)',
  elapsed: 'Elapsed duration (months)',
  elapsedPct: 'Elapsed duration %',
  remainingDuration: 'Remaining duration (months)',
  overrun: 'Overrun (months)',
} as const;

/**
 * Covers only the ids of the table above; those of the execution metrics have a type of their own.
 */
export type PlanMetricId = keyof typeof planMetricLabels;

/** What pickers call each metric, in the order in which they offer them. */
export const metricLabels: Readonly<Record<string, string>> = {
  ...planMetricLabels,
  ...Object.fromEntries(executionMetricIds.map((id) => [id, executionMetrics[id].label])),
};
