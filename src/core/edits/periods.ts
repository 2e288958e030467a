import { makeId } from '../../basics/ids';
import { type Time, timeToDateInput } from '../../basics/time';
import { sameJson } from '../../basics/unchanged';
import { activityCosts } from '../cost/activity-costs';
import { financialPeriodName } from '../cost/financial-periods';
import type { Schedule, StoredPeriod } from '../schedule/schedule';
import { changeRecord } from './change-records';

export type PeriodActuals = StoredPeriod['actuals'][string];

/** Keeps what has been done on every activity by a date, in the place of what was kept for the same one. */
export function storePeriodPerformance(schedule: Schedule, date: Time): { schedule: Schedule; period: StoredPeriod } {
  const costs = activityCosts(schedule);
  const actuals = schedule.activities.map(({ id, percentComplete: pct }) => {
    const { actual: actualCost = 0, actualUnits = 0 } = costs.get(id) ?? {};
    return [id, { pct, actualCost, actualUnits }] as const;
  });
  const name = financialPeriodName(schedule.financialPeriods, date) ?? timeToDateInput(date);
  const period: StoredPeriod = { id: makeId('per'), date, name, actuals: Object.fromEntries(actuals) };
  const others = (schedule.periods ?? []).filter((one) => one.date !== date);
  return { schedule: { ...schedule, periods: [...others, period] }, period };
}

/** Corrects what a stored period says of one activity. */
export function editPeriodActuals(
  schedule: Schedule,
  periodId: string,
  activityId: string,
  change: Partial<PeriodActuals>,
): Schedule {
  return changeRecord(schedule, 'periods', periodId, (period) => {
    const known = Object.hasOwn(period.actuals, activityId) ? period.actuals[activityId] : undefined;
    const entry = { pct: 0, actualCost: 0, actualUnits: 0, ...known, ...change };
    return sameJson(known, entry) ? period : { ...period, actuals: { ...period.actuals, [activityId]: entry } };
  });
}
