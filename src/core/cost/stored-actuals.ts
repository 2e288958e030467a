import { clamp } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import type { Time } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { assigneeType } from '../schedule/lookups';
import { localId } from '../schedule/member-ids';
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
  /** From when to when the activity had been worked on by then, as far as that is known. */
  begun?: Time | undefined;
  ended?: Time | undefined;
}

export const nothing: UnitsAndCost = { units: 0, cost: 0 };

/** What has been done on an activity: work, what was paid for an expense, the share of its progress, or what it has earned. */
export type Item = Assignment | RegisterRow | 'progress' | 'earned';

interface Amount {
  schedule: Schedule;
  activity: Activity;
  item: Item;
}

/** Of what something had been earned, done or paid by the end of any of some periods: the ids of activities and of other records. */
const everRecorded = remembered((periods: readonly StoredPeriod[]) => {
  const entries = periods.flatMap(({ actuals }) => Object.entries(actuals));
  const isSome = ({ units, cost }: UnitsAndCost) => units !== 0 || cost !== 0;
  return {
    earned: new Set(entries.flatMap(([id, { earned }]) => (earned ? id : []))),
    records: new Set(
      entries.flatMap(([, { assignments = {}, expenses = {} }]) => [
        ...Object.keys(assignments).filter((id) => isSome(assignments[id])),
        ...Object.keys(expenses).filter((id) => expenses[id] !== 0),
      ]),
    ),
  };
});

/** Whether something had been earned, done or paid by the end of a closed period, as far as those tell. */
export function wasReported(schedule: Schedule, activity: Activity, item: Item): boolean {
  const { periods } = ownProject(schedule, activity);
  if (!periods?.length || item === 'progress') return false;
  const { earned, records } = everRecorded(periods);
  return item === 'earned' ? earned.has(storedId(activity)) : records.has(localId(activity.projectId ?? '', item.id));
}

/** Projects that are open as one have stored their records under their own ids. */
export const storedId = ({ id, projectId }: Activity) => localId(projectId ?? '', id);

export const latestFirst = remembered((periods: readonly StoredPeriod[]) =>
  periods.toSorted((a, b) => b.date - a.date),
);
const none: readonly DoneBy[] = [];

/**
 * What of an amount that is done now had been done by the end of each period that was closed by a date, in their order. What was
 * reported stays, even if it was more. Only where a period does not tell it for the amount itself, the last ones lose what was
 * taken back. Of those between which nothing was done, only the ends are told.
 */
export function doneByPeriod(
  schedule: Schedule,
  activity: Activity,
  item: Item,
  now: UnitsAndCost,
  date: Time,
): readonly DoneBy[] {
  const { periods } = ownProject(schedule, activity);
  if (!periods?.length) return none;
  const amount: Amount = { schedule, activity, item };
  const key = storedId(activity);
  const marks: DoneBy[] = [];
  let later: DoneBy = { date: Number.POSITIVE_INFINITY, ...now };
  for (const period of latestFirst(periods)) {
    // What is earned can still change while it is told for the date of the closing.
    if (item === 'earned' ? period.date >= date : period.date > date) continue;
    // Before that, nothing was done either.
    if (item === 'progress' && later.cost === 0) break;
    const then = Object.hasOwn(period.actuals, key) ? period.actuals[key] : null;
    const isOpen = period.date === date;
    const { units, cost } = then ? doneThen(amount, then, now, later, isOpen) : nothing;
    const ended = isOpen ? undefined : endIn(then, period);
    const mark = { date: period.date, units, cost, begun: then?.actualStart, ended };
    if (units !== later.units || cost !== later.cost) {
      if (later.date <= date && marks.at(-1) !== later) marks.push(later);
      marks.push(mark);
    }
    later = mark;
  }
  if (later.date <= date && marks.at(-1) !== later) marks.push(later);
  return marks.reverse();
}

/** Up to when work had been done by the date of a period. Undefined where the period does not say. */
function endIn(then: PeriodActuals | null, { date }: StoredPeriod): Time | undefined {
  if (then?.actualStart === undefined) return undefined;
  const { pct, actualFinish } = then;
  // Earlier builds have not stored when it was complete.
  return actualFinish === undefined && pct === 100 ? undefined : Math.min(actualFinish ?? date, date);
}

/**
 * What of an amount had been done by the end of a period. What that has stored of the amount itself stands, but while the data date
 * is still that of the closing, it changes with what is recorded.
 */
function doneThen(
  amount: Amount,
  then: PeriodActuals,
  now: UnitsAndCost,
  later: UnitsAndCost,
  isOpen: boolean,
): UnitsAndCost {
  const told = toldIn(amount, then);
  const isWhole = told.units !== undefined && told.cost !== undefined;
  if (isWhole && !isOpen) return told as UnitsAndCost;
  const { units, cost } = isWhole ? nothing : likelyThen(amount, then, now);
  const most = within({ units: told.units ?? units, cost: told.cost ?? cost }, later);
  return isOpen ? most : { units: told.units ?? most.units, cost: told.cost ?? most.cost };
}

function within({ units, cost }: UnitsAndCost, most: UnitsAndCost): UnitsAndCost {
  const limited = (amount: number, end: number) => clamp(amount, Math.min(0, end), Math.max(0, end));
  return { units: limited(units, most.units), cost: limited(cost, most.cost) };
}

type Told = { [Amount in keyof UnitsAndCost]?: number | undefined };

/** What a period tells of an amount itself; nothing if an earlier build has stored it. */
function toldIn({ schedule, activity, item }: Amount, then: PeriodActuals): Told {
  if (typeof item === 'string') return (item === 'earned' ? then.earned : undefined) ?? {};
  const own = ownPart(activity, item, then);
  const { actualUnits, actualCost, asStored } = then;
  if (!own || !asStored) return own ?? {};
  return {
    units: isLabour(schedule, item) ? corrected(own.units, asStored.actualUnits, actualUnits) : own.units,
    cost: corrected(own.cost, asStored.actualCost, actualCost),
  };
}

/** What a period says of an assignment or an expense; nothing if an earlier build has stored it. */
function ownPart(
  { projectId = '' }: Activity,
  item: Assignment | RegisterRow,
  { assignments, expenses }: PeriodActuals,
): UnitsAndCost | undefined {
  const key = localId(projectId, item.id);
  if ('values' in item) return expenses && { units: 0, cost: Object.hasOwn(expenses, key) ? expenses[key] : 0 };
  return assignments && (Object.hasOwn(assignments, key) ? assignments[key] : nothing);
}

/** A part of a sum once another sum was entered in its place. Of nothing, nobody knows the parts. */
function corrected(part: number, sum: number, entered: number): number | undefined {
  if (sum === entered) return part;
  return sum === 0 ? undefined : (part * entered) / sum;
}

/** Where only the sums of an activity are known, each amount has its part of what is done now. */
function likelyThen(
  { schedule, activity, item }: Amount,
  { pct, actualCost, actualUnits }: PeriodActuals,
  { units, cost }: UnitsAndCost,
): UnitsAndCost {
  if (typeof item === 'string') {
    const share = shareOf(pct, activity.percentComplete) ?? 0;
    return { units: units * share, cost: cost * share };
  }
  const now = activityCosts(schedule).get(activity.id);
  const [paid, worked] = [shareOf(actualCost, now?.actual), shareOf(actualUnits, now?.actualUnits)];
  return {
    units: units * ((isLabour(schedule, item) ? worked : paid) ?? worked ?? paid ?? 0),
    cost: cost * (paid ?? 0),
  };
}

const isLabour = ({ resources }: Schedule, item: Assignment | RegisterRow) =>
  !('values' in item) && assigneeType(resources, item) === 'labor';

const shareOf = (amount: number, whole = 0) => (whole === 0 ? null : amount / whole);
