import { formatDay } from '../basics/dates';
import type { Time } from '../basics/time';
import { hasEarlierPlan, rescheduled, scheduledByEarlierPlan } from '../core/edits/earlier-plan';
import { type ProgressResult, progressToDataDate, progressToDate } from '../core/edits/progress-as-planned';
import { hasUnscheduledWork } from '../core/engine/planned-dates';
import { membersOf } from '../core/schedule/own-project';
import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { sayRefusal } from '../ui/dialogs/refusals';
import { commitResult, setStatusText } from './commit-schedule';
import { failureText, runSchedule } from './run-schedule';

/**
 * Records that everything went as planned up to a date, as one undo step, and schedules the project from there. Before
 * the last run `close` is called. Without ids, all activities are progressed.
 */
export function updateProgress(date: Time, activityIds: readonly string[] | undefined, close: () => void): void {
  const day = formatDay(date);
  const result = recordProgress(date, activityIds, `Update Progress to ${day}`);
  if (!result) return;
  const { started, finished, progressed } = result;
  const outcome = `Progress updated to ${day}: ${started} started, ${finished} finished, ${progressed} in progress.`;
  setStatusText(`${outcome} Rescheduling…`);
  close();
  runSchedule(activityIds && membersOf(result.schedule, activityIds));
  // The run tells of itself alone.
  setStatusText(`${outcome} ${projectStore.getState().status}`);
}

/** The record alone; null when nothing is recorded, for which the open dialog or the status line says why. */
export function recordProgress(
  date: Time,
  activityIds: readonly string[] | undefined,
  label: string,
): ProgressResult | null {
  return recordAsPlanned((project, plan) => progressToDate(project, date, activityIds, plan), label, activityIds);
}

/** The same up to the data date. */
export function recordProgressToDataDate(
  activityIds: readonly string[] | undefined,
  label: string,
): ProgressResult | null {
  return recordAsPlanned((project, plan) => progressToDataDate(project, activityIds, plan), label, activityIds);
}

function recordAsPlanned(
  record: (project: Schedule, plan: Schedule) => ProgressResult,
  label: string,
  activityIds: readonly string[] | undefined,
): ProgressResult | null {
  try {
    const plan = planToGoBy(activityIds);
    return plan && commitResult((project) => record(project, plan), label);
  } catch (error) {
    sayRefusal(`No progress is recorded. ${failureText(error)}`);
    return null;
  }
}

/** The open project with the dates that its work was to have until now, as it has been edited since they were worked out. */
function planToGoBy(activityIds: readonly string[] | undefined): Schedule | null {
  const { schedule, scheduleDirty } = projectStore.getState();
  if (!schedule) return null;
  if (hasEarlierPlan(schedule)) return scheduledByEarlierPlan(schedule);
  return scheduleDirty || hasUnscheduledWork(schedule, activityIds) ? rescheduled(schedule) : schedule;
}
