import { formatShortDate, type Time } from '../basics/time';
import { hasUnscheduledWork, type ProgressResult, progressToDate } from '../core/edits/progress';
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

/**
 * The record alone. Work that has not been scheduled yet has no plan to go by, so a run comes first; if that fails, the
 * open dialog says why, nothing is recorded and the result is null.
 */
export function recordProgress(
  date: Time,
  activityIds: readonly string[] | undefined,
  label: string,
): ProgressResult | null {
  const { schedule } = projectStore.getState();
  if (schedule && hasUnscheduledWork(schedule, activityIds)) {
    runSchedule();
    const { schedule: scheduled, status } = projectStore.getState();
    // Only a run that has failed leaves such a project as it was.
    if (scheduled === schedule) {
      showInDialog(status);
      return null;
    }
  }
  return commitResult((project) => progressToDate(project, date, activityIds), label);
}
