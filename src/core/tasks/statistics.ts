import type { Time } from '../../basics/time';
import type { Schedule } from '../schedule/schedule';

interface Dates {
  start: Time | null;
  finish: Time | null;
}

interface Amounts {
  current: number;
  baseline: number;
  actual: number;
  remaining: number;
}

export interface ProjectStatistics {
  current: Dates;
  baseline: Dates;
  actual: Dates;
  /** In days of a week of five. */
  variance: { startDays: number | null; finishDays: number | null };
  durationDays: Omit<Amounts, 'baseline'> & { baseline: number | null };
  /** In hours. */
  work: Amounts;
  cost: Amounts;
  percentComplete: number;
  workPercentComplete: number;
}

/** How a project stands as a whole: its dates, work and cost beside those of its baseline. */
export function computeProjectStatistics(_schedule: Schedule): ProjectStatistics {
  const dates = { start: null, finish: null };
  const amounts = { current: 0, baseline: 0, actual: 0, remaining: 0 };
  return {
    current: dates,
    baseline: dates,
    actual: dates,
    variance: { startDays: null, finishDays: null },
    durationDays: amounts,
    work: amounts,
    cost: amounts,
    percentComplete: 0,
    workPercentComplete: 0,
  };
}
