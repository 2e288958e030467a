import type { Time } from '../../../basics/time';
import { hasOnlyPlannedDates } from '../../schedule/assigned-baseline';
import { countedSchedule } from '../../schedule/counted';
import type { Schedule } from '../../schedule/schedule';
import { latestFinish } from '../../schedule/span';
import { countPassing } from '../lists/activity-tests';
import { metricBasis } from './metric-basis';
import { finishVarianceDays, projectEarnedValue, projectMeasure, projectProgress } from './project-figures';

/** A project of the portfolio in one line. */
export interface PortfolioRow {
  projectId: string;
  code: string;
  name: string;
  dataDate: Time | null;
  finish: Time | null;
  /** How much later than by the baseline it finishes. */
  varianceDays: number | null;
  /** No baseline is assigned, and the variance is that from planned dates. */
  hasOnlyPlannedDates: boolean;
  /** The share that is done, from 0 to 1. */
  percent: number | null;
  /** By what that is weighed, as not all projects have costs: "By cost". */
  basis: string;
  spi: number | null;
  cpi: number | null;
  /** The activities that are late against the baseline. */
  late: number;
}

/** What the portfolio says of a project that is stored under an id. */
export function portfolioRow(projectId: string, project: Schedule): PortfolioRow {
  const schedule = countedSchedule(project);
  const measure = projectMeasure(schedule);
  const { bac, spi, cpi } = projectEarnedValue(schedule, measure);
  return {
    projectId,
    code: schedule.projectCode,
    name: schedule.projectName,
    dataDate: schedule.dataDate,
    finish: latestFinish(schedule.activities),
    varianceDays: finishVarianceDays(schedule),
    hasOnlyPlannedDates: hasOnlyPlannedDates(schedule),
    percent: projectProgress(schedule, measure),
    basis: metricBasis(schedule, 'percentComplete'),
    spi: bac === 0 ? null : spi,
    cpi: bac === 0 ? null : cpi,
    late: countPassing(schedule, 'late'),
  };
}

/** The variance as a table tells it; empty when it is unknown. */
export function varianceText({ varianceDays, hasOnlyPlannedDates }: PortfolioRow): string {
  if (varianceDays === null) return '';
  return hasOnlyPlannedDates ? `${varianceDays} (planned)` : String(varianceDays);
}
