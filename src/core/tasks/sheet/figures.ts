import { dayMs, earlier, later, type Time, utcDayStart } from '../../../basics/time';
import type { WorkCalendar } from '../../calendar/calendar';
import { previousWorkEnd, workHoursBetween } from '../../calendar/work-time';
import { type ActivityCost, noCost } from '../../cost/activity-costs';
import { agreedBudget } from '../../cost/earned-value';
import type { Activity } from '../../schedule/activity';
import { agreedInForce } from '../../schedule/baselines';
import type { MspFigures } from './records';

const free = noCost();

/** What a task shows, with what it costs if it has costs, and the shares of its budget that are planned and earned by now. */
export function taskFigures(
  task: Activity,
  cost: ActivityCost = free,
  { hasBaseline, planned = 0, earned = 0 }: { hasBaseline: boolean; planned?: number; earned?: number },
): MspFigures {
  const budget = agreedBudget(task, cost);
  const isAddedSince = hasBaseline && agreedInForce(task) === null;
  return {
    start: task.start,
    finish: task.finish,
    durationH: task.originalDurationHours ?? 0,
    pct: task.percentComplete,
    ...spentAndLeft(cost),
    baselineCost: isAddedSince ? 0 : budget.cost,
    baselineWork: isAddedSince ? 0 : budget.work,
    baselineStart: task.baselineStart,
    baselineFinish: task.baselineFinish,
    actualStart: task.actualStart,
    actualFinish: task.actualFinish,
    bac: budget.cost,
    bcws: budget.cost * planned,
    bcwp: budget.cost * earned,
  };
}

/** The figures of a task with only a share of its cost and its work. What was agreed on is known for the whole task alone. */
export function withShare(task: MspFigures, share: ActivityCost): MspFigures {
  const agreed = { baselineCost: unknown, baselineWork: unknown, bac: unknown, bcws: unknown, bcwp: unknown };
  return { ...task, ...spentAndLeft(share), ...agreed };
}

/** Whatever it is added to or taken from is unknown as well. */
const unknown = Number.NaN;

function spentAndLeft({ actual, remaining, actualWork, remainingWork }: ActivityCost) {
  return {
    cost: actual + remaining,
    actualCost: actual,
    remainingCost: remaining,
    work: actualWork + remainingWork,
    actualWork,
    remainingWork,
  };
}

/** The figures of several tasks as those of one row above them, which lasts as long as the calendar of the project says. */
export function rollUpFigures(parts: Iterable<MspFigures>, calendar: WorkCalendar): MspFigures {
  return figuresOfSum(sumOfFigures(parts), calendar);
}

export function sumOfFigures(parts: Iterable<MspFigures>): FigureSum {
  const sum = emptySum();
  for (const part of parts) addFigures(sum, part);
  return sum;
}

/** Figures that are still being added up. */
export interface FigureSum extends MspFigures {
  /** The hours that are done of `durationH`, times 100. */
  done: number;
  /** A part has no actual finish. */
  isOpen: boolean;
}

export function emptySum(): FigureSum {
  return {
    start: null,
    finish: null,
    durationH: 0,
    pct: 0,
    cost: 0,
    baselineCost: 0,
    actualCost: 0,
    remainingCost: 0,
    work: 0,
    baselineWork: 0,
    actualWork: 0,
    remainingWork: 0,
    baselineStart: null,
    baselineFinish: null,
    actualStart: null,
    actualFinish: null,
    bac: 0,
    bcws: 0,
    bcwp: 0,
    done: 0,
    isOpen: false,
  };
}

/** Adds to a sum another one. */
export function addSum(sum: FigureSum, part: FigureSum): void {
  addFigures(sum, part, part.done, part.isOpen);
}

function addFigures(
  sum: FigureSum,
  part: MspFigures,
  done = part.durationH * part.pct,
  isOpen = part.actualFinish === null,
): void {
  sum.start = earlier(sum.start, part.start);
  sum.finish = later(sum.finish, part.finish);
  sum.baselineStart = earlier(sum.baselineStart, part.baselineStart);
  sum.baselineFinish = later(sum.baselineFinish, part.baselineFinish);
  sum.actualStart = earlier(sum.actualStart, part.actualStart);
  sum.actualFinish = later(sum.actualFinish, part.actualFinish);
  sum.isOpen ||= isOpen;
  sum.durationH += part.durationH;
  sum.done += done;
  sum.cost += part.cost;
  sum.baselineCost += part.baselineCost;
  sum.actualCost += part.actualCost;
  sum.remainingCost += part.remainingCost;
  sum.work += part.work;
  sum.baselineWork += part.baselineWork;
  sum.actualWork += part.actualWork;
  sum.remainingWork += part.remainingWork;
  sum.bac += part.bac;
  sum.bcws += part.bcws;
  sum.bcwp += part.bcwp;
}

/** A row above others lasts from the first start to the last finish. */
export function figuresOfSum({ done, isOpen, ...sum }: FigureSum, calendar: WorkCalendar): MspFigures {
  return {
    ...sum,
    actualFinish: isOpen ? null : sum.actualFinish,
    durationH: hoursFrom(calendar, sum.start, sum.finish) ?? 0,
    pct: sum.durationH === 0 ? 0 : done / sum.durationH,
  };
}

/** The working hours of a calendar from a start to a finish; null when either is missing. */
export function hoursFrom(calendar: WorkCalendar, start: Time | null, finish: Time | null): number | null {
  return start === null || finish === null ? null : Math.max(0, workHoursBetween(calendar, start, finish));
}

/** By how many working hours of a calendar a date is later than that of the baseline; null when either is missing. */
export function hoursLate(calendar: WorkCalendar, date: Time | null, baseline: Time | null): number | null {
  if (date === null || baseline === null) return null;
  // Of what planners have typed, often only the day is known. Then nothing is late by a part of a day.
  const isDayAlone = (time: Time) => time === utcDayStart(time) && previousWorkEnd(calendar, time) !== time;
  if (![date, baseline].some(isDayAlone)) return workHoursBetween(calendar, baseline, date);
  return workHoursBetween(calendar, utcDayStart(baseline) + dayMs, utcDayStart(date) + dayMs);
}
