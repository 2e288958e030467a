import { groupedBy } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { clamp, roundTo } from '../../basics/numbers';
import { type Time, timeToDateInput } from '../../basics/time';
import { withFields, withSettings } from '../../basics/unchanged';
import { activityCosts, noCost } from '../cost/activity-costs';
import { activityBudgets, type EvBasis, earnedShare, earningNode } from '../cost/earned-value';
import { expenseAmounts } from '../cost/expenses';
import { financialPeriodName } from '../cost/financial-periods';
import { countedSchedule } from '../schedule/counted';
import type { PeriodActuals, Schedule, StoredPeriod, UnitsAndCost } from '../schedule/schedule';
import { changeRecord } from './change-records';

/** Keeps what has been done on every activity by a date, in the place of what was kept for the same one. */
export function storePeriodPerformance(schedule: Schedule, date: Time): { schedule: Schedule; period: StoredPeriod } {
  // What is inactive has done nothing as long as it is.
  const counted = countedSchedule(schedule);
  const costs = activityCosts(counted);
  const earnedOn = (basis: EvBasis) => new Map(activityBudgets(schedule, basis).map(({ a, earned }) => [a.id, earned]));
  const [earnedHours, earnedCost] = [earnedOn('hours'), earnedOn('cost')];
  const work = groupedBy(counted.assignments, ({ activityId }) => activityId);
  const bills = groupedBy(counted.registers?.expenses ?? [], ({ activityId }) => activityId);
  const actuals = schedule.activities.map((activity): [string, PeriodActuals] => {
    const { id, percentComplete: pct, actualStart, actualFinish } = activity;
    const { actual: actualCost, actualUnits, actualWork } = costs.get(id) ?? noCost();
    const equipmentUnits = roundTo(actualWork - actualUnits, 6);
    const assignments = (work.get(id) ?? []).flatMap(({ id, actualQty: units, actualCost: cost }) =>
      units === 0 && cost === 0 ? [] : [[id, { units, cost }] as const],
    );
    const expenses = (bills.get(id) ?? []).map((expense) => [expense.id, expenseAmounts(expense).actual] as const);
    const parts = assignments.length + expenses.length > 0 && {
      assignments: Object.fromEntries(assignments),
      expenses: Object.fromEntries(expenses),
    };
    const earned = { units: earnedHours.get(id) ?? 0, cost: earnedCost.get(id) ?? 0 };
    const hasEarned = pct !== 0 || earned.units !== 0 || earned.cost !== 0;
    const dates = { ...(actualStart !== null && { actualStart }), ...(actualFinish !== null && { actualFinish }) };
    const equipment = equipmentUnits !== 0 && { equipmentUnits };
    return [id, { pct, actualCost, actualUnits, ...equipment, ...dates, ...(hasEarned && { earned }), ...parts }];
  });
  const name = financialPeriodName(schedule.financialPeriods, date) ?? timeToDateInput(date);
  const period: StoredPeriod = { id: makeId('per'), date, name, actuals: Object.fromEntries(actuals) };
  const others = (schedule.periods ?? []).filter((one) => one.date !== date);
  return { schedule: { ...schedule, periods: [...others, period] }, period };
}

/** The sums of an activity that planners correct. */
export type PeriodSums = Pick<PeriodActuals, 'pct' | 'actualCost' | 'actualUnits'>;

/** Corrects what a stored period says of one activity. */
export function editPeriodActuals(
  schedule: Schedule,
  periodId: string,
  activityId: string,
  change: Partial<PeriodSums>,
): Schedule {
  return changeRecord(schedule, 'periods', periodId, (period) => {
    const isKnown = Object.hasOwn(period.actuals, activityId);
    const known = isKnown ? period.actuals[activityId] : { pct: 0, actualCost: 0, actualUnits: 0 };
    const { pct, actualCost, actualUnits, earned } = known;
    const corrected = withFields(known, change);
    if (isKnown && corrected === known) return period;
    const { asStored = { pct, actualCost, actualUnits, ...(earned && { earned }) } } = known;
    const entry: PeriodActuals = { ...corrected, asStored };
    const earnedAnew = corrected.pct !== pct && { earned: earnedAt(schedule, activityId, corrected.pct, asStored) };
    return { ...period, actuals: { ...period.actuals, [activityId]: withSettings(entry, { ...earnedAnew }) } };
  });
}

/**
 * What an activity had earned with a corrected percentage: in proportion to what was stored, but never more than its budget, and
 * all of that once it is complete. Undefined where an earlier build has stored it.
 */
function earnedAt(
  schedule: Schedule,
  activityId: string,
  pct: number,
  { pct: before, earned }: NonNullable<PeriodActuals['asStored']>,
): UnitsAndCost | undefined {
  // What had earned something without a percentage has not done so by that.
  if (pct === before || (before === 0 ? earned : !earned)) return earned;
  const earnedOn = (basis: EvBasis, stored = 0) => {
    const row = activityBudgets(schedule, basis).find(({ a }) => a.id === activityId);
    const budget = row?.budget ?? 0;
    // A budget that was cut since was higher then.
    const most = Math.abs(budget) > Math.abs(stored) ? budget : stored;
    if (pct === 100) return most;
    if (before) return clamp((stored * pct) / before, Math.min(0, most), Math.max(0, most));
    const then = row && { ...row.a, status: 'in-progress' as const, percentComplete: pct };
    return then ? budget * earnedShare(then, earningNode(schedule.wbs, then.wbsId)) : stored;
  };
  return { units: earnedOn('hours', earned?.units), cost: earnedOn('cost', earned?.cost) };
}
