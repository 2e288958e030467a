import { entryOf } from '../../../basics/grouping';
import { dayMs, earlier, later, type Time } from '../../../basics/time';
import { linearFraction, plannedSpan } from '../../cost/earned-value';
import type { Activity } from '../../schedule/activity';
import { byId } from '../../schedule/lookups';
import type { Assignment, Resource } from '../../schedule/resources';
import type { MspFigures } from './records';

/** What the resources of a task cost and work in all. Work is that of people and equipment. */
export type AssignmentTotals = Pick<MspFigures, keyof typeof noTotals>;

const noTotals = {
  cost: 0,
  baselineCost: 0,
  actualCost: 0,
  remainingCost: 0,
  work: 0,
  baselineWork: 0,
  actualWork: 0,
  remainingWork: 0,
};

/** The totals of each task that has assignments, by its id. */
export function assignmentTotals(
  assignments: readonly Assignment[],
  resources: readonly Resource[],
): ReadonlyMap<string, AssignmentTotals> {
  const known = byId(resources);
  const byTask = new Map<string, AssignmentTotals>();
  for (const assignment of assignments) {
    const totals = entryOf(byTask, assignment.activityId, () => ({ ...noTotals }));
    totals.cost += assignment.actualCost + assignment.remainingCost;
    totals.baselineCost += assignment.budgetCost;
    totals.actualCost += assignment.actualCost;
    totals.remainingCost += assignment.remainingCost;
    const type = known.get(assignment.resourceId)?.type;
    if (type === undefined || type === 'material') continue;
    totals.work += assignment.actualQty + assignment.remainingQty;
    totals.baselineWork += assignment.budgetQty;
    totals.actualWork += assignment.actualQty;
    totals.remainingWork += assignment.remainingQty;
  }
  return byTask;
}

/** What a task shows, with the totals of its assignments if it has any. */
export function taskFigures(
  task: Activity,
  totals: AssignmentTotals = noTotals,
  statusDate: Time | null = null,
): MspFigures {
  const { from, to } = plannedSpan(task);
  // Each field by name: to spread the totals would take ten times as long.
  return {
    start: task.start,
    finish: task.finish,
    durationH: task.originalDurationHours ?? 0,
    pct: task.percentComplete,
    cost: totals.cost,
    baselineCost: totals.baselineCost,
    actualCost: totals.actualCost,
    remainingCost: totals.remainingCost,
    work: totals.work,
    baselineWork: totals.baselineWork,
    actualWork: totals.actualWork,
    remainingWork: totals.remainingWork,
    baselineStart: task.baselineStart,
    baselineFinish: task.baselineFinish,
    actualStart: task.actualStart,
    actualFinish: task.actualFinish,
    bcws: statusDate === null ? 0 : totals.baselineCost * linearFraction(statusDate, from, to),
    bcwp: (totals.baselineCost * task.percentComplete) / 100,
  };
}

/** The figures of several tasks as those of one row above them. */
export function rollUpFigures(parts: Iterable<MspFigures>, hoursPerDay: number): MspFigures {
  return figuresOfSum(sumOfFigures(parts), hoursPerDay);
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
    ...noTotals,
    baselineStart: null,
    baselineFinish: null,
    actualStart: null,
    actualFinish: null,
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
  sum.bcws += part.bcws;
  sum.bcwp += part.bcwp;
}

/** A row above others lasts from the first day to the last. */
export function figuresOfSum({ done, isOpen, ...sum }: FigureSum, hoursPerDay: number): MspFigures {
  const days = workdaysBetween(sum.start, sum.finish) ?? 0;
  return {
    ...sum,
    actualFinish: isOpen ? null : sum.actualFinish,
    durationH: Math.round(days) * hoursPerDay,
    pct: sum.durationH === 0 ? 0 : done / sum.durationH,
  };
}

/** Calendar days as working days of a week of five, whatever the calendars say; null without both times. */
export function workdaysBetween(from: Time | null, to: Time | null): number | null {
  return from === null || to === null ? null : (((to - from) / dayMs) * 5) / 7;
}
