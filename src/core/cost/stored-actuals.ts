import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { assigneeType } from '../schedule/lookups';
import { localId, memberKeyOf } from '../schedule/member-ids';
import { ownProject } from '../schedule/own-project';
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

const latestFirst = remembered((periods: readonly StoredPeriod[]) => periods.toSorted((a, b) => b.date - a.date));
const none: readonly DoneBy[] = [];

/**
 * What of an amount that is done now had been done by the end of each period that was closed by a date, in their order. If less
 * is recorded now than was then, the last periods lose it. Of those between which nothing was done, only the ends are told.
 */
export function doneByPeriod(
  schedule: Schedule,
  activity: Activity,
  item: Item,
  now: UnitsAndCost,
  date: Time,
): readonly DoneBy[] {
  const { id, projectId } = activity;
  const { periods } = ownProject(schedule, activity);
  if (!periods?.length) return none;
  const key = localId(projectId ?? '', id);
  const marks: DoneBy[] = [];
  let later: DoneBy = { date: Number.POSITIVE_INFINITY, ...now };
  for (const period of latestFirst(periods)) {
    if (period.date > date) continue;
    // Before that, nothing was done either.
    if (later.units === 0 && later.cost === 0) break;
    const { actuals } = period;
    const then = Object.hasOwn(actuals, key) ? doneThen(schedule, activity, item, now, actuals[key]) : nothing;
    const units = within(then.units, later.units);
    const cost = within(then.cost, later.cost);
    const mark = { date: period.date, units, cost };
    if (units !== later.units || cost !== later.cost) {
      if (later.date <= date && marks.at(-1) !== later) marks.push(later);
      marks.push(mark);
    }
    later = mark;
  }
  if (later.date <= date && marks.at(-1) !== later) marks.push(later);
  return marks.reverse();
}

const within = (amount: number, most: number) => clamp(amount, Math.min(0, most), Math.max(0, most));

function doneThen(
  schedule: Schedule,
  { id: activityId, percentComplete }: Activity,
  item: Item,
  now: UnitsAndCost,
  then: PeriodActuals,
): UnitsAndCost {
  if (item === 'progress') return { ...now, cost: now.cost * (shareOf(then.pct, percentComplete) ?? 0) };
  const own = ownPart(activityId, item, then);
  return own && !then.asStored ? own : partOfSums(schedule, activityId, item, now, then, own);
}

/** What a period says of an assignment or an expense; nothing if an earlier build has stored it. */
function ownPart(
  activityId: string,
  item: Assignment | RegisterRow,
  { assignments, expenses }: PeriodActuals,
): UnitsAndCost | undefined {
  // Projects that are open as one have stored their records under their own ids.
  const key = localId(memberKeyOf(activityId) ?? '', item.id);
  if ('values' in item) return expenses && { units: 0, cost: Object.hasOwn(expenses, key) ? expenses[key] : 0 };
  return assignments && (Object.hasOwn(assignments, key) ? assignments[key] : nothing);
}

/** The part of an assignment or an expense in the sums of its activity, as stored by an earlier build or entered since. */
function partOfSums(
  schedule: Schedule,
  activityId: string,
  item: Assignment | RegisterRow,
  { units, cost }: UnitsAndCost,
  then: PeriodActuals,
  own: UnitsAndCost | undefined,
): UnitsAndCost {
  const { actualCost, actualUnits, asStored = then } = then;
  const isLabour = !('values' in item) && assigneeType(schedule.resources, item) === 'labor';
  const now = activityCosts(schedule).get(activityId);
  const [paid, worked] = [shareOf(actualCost, now?.actual), shareOf(actualUnits, now?.actualUnits)];
  // Where only the sums are known, each has its part of what is done now.
  const likely = { units: units * ((isLabour ? worked : paid) ?? worked ?? paid ?? 0), cost: cost * (paid ?? 0) };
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
