import { formatShortDate, type Time, wallClockAt } from '../../../basics/time';
import { changeBaseline, createBaseline, deleteBaseline, refreshBaseline } from '../../edits/baselines';
import { mapActivities, withPatch } from '../../edits/change-activities';
import { baselineKey } from '../../merged-projects/members';
import { hasOnlyPlannedDates } from '../../schedule/assigned-baseline';
import type { Schedule, StoredBaseline } from '../../schedule/schedule';
import { actualOrPlannedDates } from '../../schedule/span';

/** The tasks that a plan is set or cleared for; null is the entire project. */
export type PlannedTasks = ReadonlySet<string> | null;

/** What a plan is called, a stored one among the stored baselines. Number 0 is the project's own baseline. */
export function planName(number: number, isInterim: boolean): string {
  if (isInterim) return `Interim plan ${number}`;
  return number === 0 ? 'Baseline' : `Baseline ${number}`;
}

/** Whether a plan holds dates that setting it anew would overwrite. */
export function isPlanSaved(schedule: Schedule, number: number, isInterim: boolean): boolean {
  if (number === 0) {
    return !hasOnlyPlannedDates(schedule) && schedule.activities.some(({ baselineStart }) => baselineStart !== null);
  }
  return findPlan(schedule, planName(number, isInterim)) !== undefined;
}

/** A plan in a list to choose from, with the day on which it was last saved. Those of a file often come without a day. */
export function baselineLabel(schedule: Schedule, number: number, isInterim: boolean): string {
  const label = isInterim ? `Start${number}/Finish${number}` : planName(number, false);
  if (!isPlanSaved(schedule, number, isInterim)) return label;
  const { baselineInfo } = schedule;
  const moment = number === 0 ? baselineInfo?.assignedAt : findPlan(schedule, planName(number, isInterim))?.createdAt;
  const savedAt = Date.parse(moment ?? '');
  return `${label} (last saved on ${savedAt > 0 ? formatShortDate(wallClockAt(savedAt)) : 'file'})`;
}

/** Takes the dates of tasks as they are into the project's own baseline. */
export function withProjectBaseline(schedule: Schedule, tasks: PlannedTasks, now: Time): Schedule {
  const dated = mapActivities(schedule, (task) => {
    if (tasks && !tasks.has(task.id)) return task;
    const { start, finish } = actualOrPlannedDates(task);
    return withPatch(task, { baselineStart: start, baselineFinish: finish });
  });
  const matched = tasks?.size ?? schedule.activities.length;
  const { dataDate } = schedule;
  const baselineInfo = { name: 'Baseline', dataDate, assignedAt: new Date(now).toISOString(), matched, missing: 0 };
  return { ...dated, baselineInfo };
}

/** Takes the dates of tasks out of the project's own baseline. */
export function withoutProjectBaseline(schedule: Schedule, tasks: PlannedTasks): Schedule {
  const cleared = mapActivities(schedule, (task) =>
    tasks && !tasks.has(task.id) ? task : withPatch(task, { baselineStart: null, baselineFinish: null }),
  );
  if (tasks || !cleared.baselineInfo) return cleared;
  const { baselineInfo, ...rest } = cleared;
  return rest;
}

export function findPlan({ baselines }: Schedule, name: string): StoredBaseline | undefined {
  return baselines?.find((baseline) => baseline.name === name);
}

/** Takes the dates of tasks as they are into the stored baseline of a name; other tasks keep what it has of them. */
export function withPlan(schedule: Schedule, name: string, tasks: PlannedTasks): Schedule {
  const before = findPlan(schedule, name);
  const saved = before ? refreshBaseline(schedule, before.id) : createBaseline(schedule, name).schedule;
  if (!tasks) return saved;
  const isOfTask = keysOf(schedule, tasks);
  return changeBaseline(saved, findPlan(saved, name)!.id, (plan) => ({
    ...plan,
    dates: { ...before?.dates, ...datesWhere(plan, (key) => isOfTask.has(key)) },
  }));
}

/** Takes the dates of tasks out of the stored baseline of a name. For the entire project, it goes itself. */
export function withoutPlan(schedule: Schedule, name: string, tasks: PlannedTasks): Schedule {
  const plan = findPlan(schedule, name);
  if (!plan) return schedule;
  if (!tasks) return deleteBaseline(schedule, plan.id);
  const isOfTask = keysOf(schedule, tasks);
  return changeBaseline(schedule, plan.id, () => ({ ...plan, dates: datesWhere(plan, (key) => !isOfTask.has(key)) }));
}

function keysOf(schedule: Schedule, tasks: ReadonlySet<string>): Set<string> {
  return new Set(schedule.activities.filter(({ id }) => tasks.has(id)).map((task) => baselineKey(schedule, task)));
}

function datesWhere({ dates }: StoredBaseline, isWanted: (key: string) => boolean): StoredBaseline['dates'] {
  return Object.fromEntries(Object.entries(dates).filter(([key]) => isWanted(key)));
}
