import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import { localId, memberKeyOf } from '../merged-projects/members';
import type { Activity } from '../schedule/activity';
import { byId, ownProject } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { PeriodActuals, RegisterRow, Schedule, StoredPeriod, UnitsAndCost } from '../schedule/schedule';
import { activityCosts } from './activity-costs';
import { expenseAmounts } from './expenses';

/*
 * What had been done when a period was closed happened then, whatever is recorded later. Only what came since is dealt out
 * over the time since.
 */

/** How much had been done by a date. */
export interface DoneBy extends UnitsAndCost {
  date: Time;
}

export const nothing: UnitsAndCost = { units: 0, cost: 0 };

const byDate = remembered((periods: readonly StoredPeriod[]) => periods.toSorted((a, b) => a.date - b.date));

/**
 * What of an amount that is done now had been done by the end of each period that was closed before a date, in their order. If
 * less is recorded now than was then, the last periods lose it.
 */
export function doneByPeriod(
  schedule: Schedule,
  { id, projectId }: Activity,
  date: Time,
  now: UnitsAndCost,
  inPeriod: (actuals: PeriodActuals) => UnitsAndCost,
): readonly DoneBy[] {
  const { periods } = ownProject(schedule, projectId);
  if (!periods?.length) return [];
  const key = localId(projectId ?? '', id);
  let most = now;
  const latestFirst = byDate(periods)
    .filter((period) => period.date < date)
    .toReversed();
  return latestFirst
    .map(({ date, actuals }) => {
      const own = Object.hasOwn(actuals, key) ? inPeriod(actuals[key]) : nothing;
      most = { units: within(own.units, most.units), cost: within(own.cost, most.cost) };
      return { date, ...most };
    })
    .reverse();
}

const within = (amount: number, most: number) => clamp(amount, Math.min(0, most), Math.max(0, most));

/** What an assignment had done by the end of a period. */
export function assignmentThen(schedule: Schedule, assignment: Assignment, actuals: PeriodActuals): UnitsAndCost {
  const { id, activityId, resourceId, actualQty, actualCost } = assignment;
  if (actuals.assignments) return ownAmount(actuals.assignments, id, activityId) ?? nothing;
  // Where only the sums of the activity are known, each assignment has its part of what is done now.
  const now = activityCosts(schedule).get(activityId);
  const paid = shareOf(actuals.actualCost, now?.actual);
  const worked = shareOf(actuals.actualUnits, now?.actualUnits);
  const isLabour = byId(schedule.resources).get(resourceId)?.type === 'labor';
  return { units: actualQty * ((isLabour ? worked : paid) ?? worked ?? paid ?? 0), cost: actualCost * (paid ?? 0) };
}

/** The same of what was paid for an expense. */
export function expenseThen(schedule: Schedule, expense: RegisterRow, actuals: PeriodActuals): UnitsAndCost {
  const activityId = expense.activityId ?? '';
  if (actuals.expenses) return { units: 0, cost: ownAmount(actuals.expenses, expense.id, activityId) ?? 0 };
  const paid = shareOf(actuals.actualCost, activityCosts(schedule).get(activityId)?.actual);
  return { units: 0, cost: expenseAmounts(expense).actual * (paid ?? 0) };
}

const shareOf = (amount: number, whole = 0) => (whole === 0 ? null : amount / whole);

/** Projects that are open as one have stored their records under their own ids. */
function ownAmount<Amount>(amounts: Record<string, Amount>, id: string, activityId: string): Amount | undefined {
  const key = localId(memberKeyOf(activityId) ?? '', id);
  return Object.hasOwn(amounts, key) ? amounts[key] : undefined;
}
