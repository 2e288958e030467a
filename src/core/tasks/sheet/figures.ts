import { remembered, rememberedLast, rememberedTogether } from '../../../basics/remembered';
import { dayMs, type Time } from '../../../basics/time';
import { linearFraction, plannedSpan } from '../../cost/earned-value';
import type { Activity } from '../../schedule/activity';
import { byId, projectHoursPerDay } from '../../schedule/lookups';
import type { OutlineRow } from '../../schedule/outline';
import type { Assignment, Resource } from '../../schedule/resources';
import type { Schedule } from '../../schedule/schedule';
import type { MspFigures } from './records';

/** What the resources of a task cost and work in all. Work is that of people and equipment. */
export interface AssignmentTotals {
  cost: number;
  /** The budgeted, the actual and the remaining cost, and the same of the work. */
  bc: number;
  ac: number;
  rc: number;
  work: number;
  bw: number;
  aw: number;
  rw: number;
}

/** The figures of all rows of a project, each made when it is first asked for. */
export interface SheetFigures {
  task: (task: Activity) => MspFigures;
  /** Those of all tasks under a summary task, whether or not they are shown. */
  summary: (wbsId: string) => MspFigures;
  /** Those of all tasks in the outline. */
  project: () => MspFigures;
}

export function sheetFigures(schedule: Schedule, outline: readonly OutlineRow[]): SheetFigures {
  const totals = assignmentTotals(schedule.assignments, schedule.resources);
  return figuresOfOutline(outline)(totals, schedule.dataDate, projectHoursPerDay(schedule));
}

/** Remembered by the outline, with which all of it goes. */
const figuresOfOutline = remembered((outline: readonly OutlineRow[]) =>
  rememberedLast((totals: TotalsByTask, statusDate: Time | null, hoursPerDay: number): SheetFigures => {
    const task = (one: Activity) => taskFigures(one, totals.get(one.id), statusDate);
    const rolledUp = rememberedLast(() => rolledUpFigures(outline, task, hoursPerDay));
    return {
      task,
      summary: (wbsId) => rolledUp().summaries.get(wbsId) ?? rollUpFigures([], hoursPerDay),
      project: () => rolledUp().project,
    };
  }),
);

type TotalsByTask = ReadonlyMap<string, AssignmentTotals>;

/** The totals of each task that has resources, by its id. */
export const assignmentTotals = rememberedTogether(
  (assignments: readonly Assignment[], resources: readonly Resource[]): TotalsByTask => {
    const known = byId(resources);
    const totals = new Map<string, AssignmentTotals>();
    for (const assignment of assignments) {
      let sum = totals.get(assignment.activityId);
      if (!sum) {
        sum = { ...noTotals };
        totals.set(assignment.activityId, sum);
      }
      sum.cost += assignment.actualCost + assignment.remainingCost;
      sum.bc += assignment.budgetCost;
      sum.ac += assignment.actualCost;
      sum.rc += assignment.remainingCost;
      const type = known.get(assignment.resourceId)?.type;
      if (type === undefined || type === 'material') continue;
      sum.work += assignment.actualQty + assignment.remainingQty;
      sum.bw += assignment.budgetQty;
      sum.aw += assignment.actualQty;
      sum.rw += assignment.remainingQty;
    }
    return totals;
  },
);

const noTotals: AssignmentTotals = { cost: 0, bc: 0, ac: 0, rc: 0, work: 0, bw: 0, aw: 0, rw: 0 };

/** What a task shows, with the totals of its assignments. */
export function taskFigures(
  task: Activity,
  totals: AssignmentTotals = noTotals,
  statusDate: Time | null = null,
): MspFigures {
  const { from, to } = plannedSpan(task);
  return {
    start: task.start,
    finish: task.finish,
    durationH: task.originalDurationHours ?? 0,
    pct: task.percentComplete,
    cost: totals.cost,
    baselineCost: totals.bc,
    actualCost: totals.ac,
    remainingCost: totals.rc,
    work: totals.work,
    baselineWork: totals.bw,
    actualWork: totals.aw,
    remainingWork: totals.rw,
    baselineStart: task.baselineStart,
    baselineFinish: task.baselineFinish,
    actualStart: task.actualStart,
    actualFinish: task.actualFinish,
    bcws: statusDate === null ? 0 : totals.bc * linearFraction(statusDate, from, to),
    bcwp: (totals.bc * task.percentComplete) / 100,
  };
}

/** The figures of several tasks as those of one row above them. */
export function rollUpFigures(parts: Iterable<MspFigures>, hoursPerDay: number): MspFigures {
  const sum = emptySum();
  for (const part of parts) addFigures(sum, part);
  return figuresOfSum(sum, hoursPerDay);
}

/** Figures that are still being added up. */
interface FigureSum extends MspFigures {
  /** The hours that are done of `durationH`, times 100. */
  done: number;
  /** A part has no actual finish. */
  isOpen: boolean;
}

function emptySum(): FigureSum {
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
    bcws: 0,
    bcwp: 0,
    done: 0,
    isOpen: false,
  };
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

/** A row above others lasts from the first day to the last, told in working days of a week of five. */
function figuresOfSum({ done, isOpen, ...sum }: FigureSum, hoursPerDay: number): MspFigures {
  const days = sum.start === null || sum.finish === null ? 0 : (sum.finish - sum.start) / dayMs;
  return {
    ...sum,
    actualFinish: isOpen ? null : sum.actualFinish,
    durationH: Math.round((days * 5) / 7) * hoursPerDay,
    pct: sum.durationH === 0 ? 0 : done / sum.durationH,
  };
}

/** The figures of all summary tasks and of the project, in one pass. */
function rolledUpFigures(
  outline: readonly OutlineRow[],
  figuresOf: (task: Activity) => MspFigures,
  hoursPerDay: number,
): { summaries: ReadonlyMap<string, MspFigures>; project: MspFigures } {
  const summaries = new Map<string, MspFigures>();
  const project = emptySum();
  /** The summary tasks above the current row, the nearest last. */
  const open: { id: string; depth: number; sum: FigureSum }[] = [];
  const close = (depth: number) => {
    while (open.length > 0 && open.at(-1)!.depth >= depth) {
      const { id, sum } = open.pop()!;
      summaries.set(id, figuresOfSum(sum, hoursPerDay));
      addFigures(open.at(-1)?.sum ?? project, sum, sum.done, sum.isOpen);
    }
  };
  for (const row of outline) {
    close(row.depth);
    if (row.kind === 'wbs') open.push({ id: row.id, depth: row.depth, sum: emptySum() });
    else addFigures(open.at(-1)?.sum ?? project, figuresOf(row.activity));
  }
  close(0);
  return { summaries, project: figuresOfSum(project, hoursPerDay) };
}

function earlier(a: Time | null, b: Time | null): Time | null {
  return a === null || (b !== null && b < a) ? b : a;
}

function later(a: Time | null, b: Time | null): Time | null {
  return a === null || (b !== null && b > a) ? b : a;
}
