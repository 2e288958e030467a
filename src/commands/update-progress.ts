import { formatShortDate, type Time } from '../basics/time';
import { type ProgressResult, progressToDate } from '../core/edits/progress';
import { hasUnscheduledWork } from '../core/engine/planned-dates';
import { projectStore } from '../state/project-store';
import { showInDialog } from '../ui/dialogs/dialog';
import { commitResult, setStatusText } from './commit-schedule';
import { runSchedule } from './run-schedule';

/**
 * Records that everything went as planned up to a date, as one undo step, and schedules the project from there. Before
 * the last run `close` is called. Without ids, all activities are progressed.
 */
export function updateProgress(date: Time, activityIds: readonly string[] | undefined, close: () => void): void {
  const day = formatShortDate(date);
  const result = recordProgress(date, activityIds, `Update Progress to ${day}`);
  if (!result) return;
  const { started, finished, progressed } = result;
  const outcome = `Progress updated to ${day}: ${started} started, ${finished} finished, ${progressed} in progress.`;
  setStatusText(`${outcome} Rescheduling…`);
  close();
  runSchedule();
  // The run tells of itself alone.
  setStatusText(`${outcome} ${projectStore.getState().status}`);
}

/** The record alone; null when nothing is recorded, for which the open dialog or the status line says why. */
export function recordProgress(
  date: Time,
  activityIds: readonly string[] | undefined,
  label: string,
): ProgressResult | null {
  const dataDate = projectStore.getState().schedule?.dataDate ?? Number.NEGATIVE_INFINITY;
  const isReady = date > dataDate ? bringDatesUpToDate(activityIds) : bringDatesUpToDataDate(activityIds);
  if (!isReady) return null;
  return commitResult((project) => progressToDate(project, date, activityIds), label);
}

/**
 * Has the dates by which progress up to the data date is reckoned agree with the plan; false when that fails. Once the data date
 * has moved on, a run would put off all that has not begun, so the dates stay those of the plan until then.
 */
export function bringDatesUpToDataDate(activityIds?: readonly string[]): boolean {
  const { schedule, plannedFrom, scheduleReport } = projectStore.getState();
  const hasMoved = schedule?.dataDate !== plannedFrom && !scheduleReport?.error;
  return hasMoved || bringDatesUpToDate(activityIds);
}

/**
 * Progress that is reckoned from dates needs those of the plan as it is now, so after edits a scheduling run comes first.
 * False when that fails, which is told as the reason why there is no progress.
 */
function bringDatesUpToDate(activityIds?: readonly string[]): boolean {
  const { schedule, scheduleDirty, scheduleReport: earlier } = projectStore.getState();
  if (!schedule || !(scheduleDirty || hasUnscheduledWork(schedule, activityIds))) return true;
  runSchedule();
  const { scheduleReport: report, status } = projectStore.getState();
  // In a display window, a run that fails makes no report.
  if (report !== earlier && !report?.error) return true;
  const reason = `No progress is recorded. ${status}`;
  if (!showInDialog(reason)) setStatusText(reason);
  return false;
}
