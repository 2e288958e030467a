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
  /** When the activity had begun and ended, as far as that is known. */
  begun?: Time | undefined;
  ended?: Time | undefined;
}

export const nothing: UnitsAndCost = { units: 0, cost: 0 };

/** What has been done on an activity: work, what was paid for an expense, the share of its progress, or what it has earned. */
export type Item = Assignment | RegisterRow | 'progress' | 'earned';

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

const latestFirst = remembered((periods: readonly StoredPeriod[]) => periods.toSorted((a, b) => b.date - a.date));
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
    const reported: Told = then ? reportedIn(then, activity, item, isOpen) : {};
    const isTold = reported.units !== undefined && reported.cost !== undefined;
    const rest = isTold ? nothing : within(then ? doneThen(schedule, activity, item, now, then) : nothing, later);
    const { units = rest.units, cost = rest.cost } = reported;
    const ended = isOpen ? undefined : then?.actualFinish;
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

type Told = { [Amount in keyof UnitsAndCost]?: number | undefined };

/**
 * What a period has stored of an amount itself, unless another sum was entered for it. Of what is done, the last one still changes
 * with what is recorded for its date.
 */
function reportedIn(then: PeriodActuals, activity: Activity, item: Item, isOpen: boolean): Told {
  if (typeof item === 'string') return (item === 'earned' ? then.earned : undefined) ?? {};
  const own: Told = (isOpen ? undefined : ownPart(activity, item, then)) ?? {};
  const { actualUnits, actualCost, asStored } = then;
  if (!asStored) return own;
  return {
    units: asStored.actualUnits === actualUnits ? own.units : undefined,
    cost: asStored.actualCost === actualCost ? own.cost : undefined,
  };
}

function within({ units, cost }: UnitsAndCost, most: UnitsAndCost): UnitsAndCost {
  const limited = (amount: number, end: number) => clamp(amount, Math.min(0, end), Math.max(0, end));
  return { units: limited(units, most.units), cost: limited(cost, most.cost) };
}

function doneThen(
  schedule: Schedule,
  activity: Activity,
  item: Item,
  now: UnitsAndCost,
  then: PeriodActuals,
): UnitsAndCost {
  if (typeof item === 'string') {
    const share = shareOf(then.pct, activity.percentComplete) ?? 0;
    return { units: now.units * share, cost: now.cost * share };
  }
  const own = ownPart(activity, item, then);
  return own && !then.asStored ? own : partOfSums(schedule, activity.id, item, now, then, own);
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
