import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import { localId, memberKeyOf } from '../merged-projects/members';
import type { Activity } from '../schedule/activity';
import { byId, ownProject } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { PeriodActuals, RegisterRow, Schedule, StoredPeriod, UnitsAndCost } from '../schedule/schedule';
import { activityCosts } from './activity-costs';

/*
 * What had been done when a period was closed happened then, whatever is recorded later. Only what came since is dealt out
 * over the time since.
 */

/** How much had been done by a date. */
export interface DoneBy extends UnitsAndCost {
  date: Time;
}

export const nothing: UnitsAndCost = { units: 0, cost: 0 };

/** What has been done on an activity: work, what was paid for an expense, or the share of its progress. */
export type Item = Assignment | RegisterRow | 'progress';

const byDate = remembered((periods: readonly StoredPeriod[]) => periods.toSorted((a, b) => a.date - b.date));
const none: readonly DoneBy[] = [];

/**
 * What of an amount that is done now had been done by the end of each period that was closed by a date, in their order. If less
 * is recorded now than was then, the last periods lose it.
 */
export function doneByPeriod(
  schedule: Schedule,
  activity: Activity,
  item: Item,
  now: UnitsAndCost,
  date: Time,
): readonly DoneBy[] {
  const { id, projectId } = activity;
  const { periods } = ownProject(schedule, projectId);
  if (!periods?.length) return none;
  const key = localId(projectId ?? '', id);
  let most = now;
  const latestFirst = byDate(periods)
    .filter((period) => period.date <= date)
    .toReversed();
  return latestFirst
    .map(({ date, actuals }) => {
      const then = Object.hasOwn(actuals, key) ? doneThen(schedule, activity, item, now, actuals[key]) : nothing;
      most = { units: within(then.units, most.units), cost: within(then.cost, most.cost) };
      return { date, ...most };
    })
    .reverse();
}

const within = (amount: number, most: number) => clamp(amount, Math.min(0, most), Math.max(0, most));

function doneThen(
  schedule: Schedule,
  { id: activityId, percentComplete }: Activity,
  item: Item,
  { units, cost }: UnitsAndCost,
  then: PeriodActuals,
): UnitsAndCost {
  const { pct, actualCost, actualUnits, assignments, expenses, asStored = then } = then;
  if (item === 'progress') return { units, cost: cost * (shareOf(pct, percentComplete) ?? 0) };
  const isExpense = 'values' in item;
  const isLabour = !isExpense && byId(schedule.resources).get(item.resourceId)?.type === 'labor';
  const now = activityCosts(schedule).get(activityId);
  const [paid, worked] = [shareOf(actualCost, now?.actual), shareOf(actualUnits, now?.actualUnits)];
  // Where only the sums of the activity are known, each has its part of what is done now.
  const likely = { units: units * ((isLabour ? worked : paid) ?? worked ?? paid ?? 0), cost: cost * (paid ?? 0) };
  const own = isExpense
    ? expenses && { units: 0, cost: ownAmount(expenses, item.id, activityId) ?? 0 }
    : assignments && (ownAmount(assignments, item.id, activityId) ?? nothing);
  if (!own) return likely;
  return {
    units: isLabour ? corrected(own.units, asStored.actualUnits, actualUnits, likely.units) : own.units,
    cost: corrected(own.cost, asStored.actualCost, actualCost, likely.cost),
  };
}

/** A part of a sum once another sum was entered in its place. Of nothing, there was no part. */
function corrected(part: number, sum: number, entered: number, otherwise: number): number {
  if (sum === entered) return part;
  return sum === 0 ? otherwise : (part * entered) / sum;
}

const shareOf = (amount: number, whole = 0) => (whole === 0 ? null : amount / whole);

/** Projects that are open as one have stored their records under their own ids. */
function ownAmount<Amount>(amounts: Record<string, Amount>, id: string, activityId: string): Amount | undefined {
  const key = localId(memberKeyOf(activityId) ?? '', id);
  return Object.hasOwn(amounts, key) ? amounts[key] : undefined;
}
