import { formatDay, formatGiven } from '../basics/dates';
import type { Time } from '../basics/time';
import { shownDataDate, type TimeOfDay, withDataDate } from '../core/edits/data-date';
import { hasEarlierPlan, planToGoBy } from '../core/edits/earlier-plan';
import { type ProgressResult, progressToDataDate } from '../core/edits/progress-as-planned';
import { membersOf } from '../core/schedule/own-project';
import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { sayRefusal } from '../ui/dialogs/refusals';
import { commitResult, setStatusText } from './commit-schedule';
import { failureText, runSchedule } from './run-schedule';

/**
 * Records that everything went as planned up to a date, as one undo step, and schedules the project from there. Before
 * the last run `close` is called. Without ids, all activities are progressed. Of a day, each project makes its time by `timeOf`.
 */
export function updateProgress(
  date: Time,
  activityIds: readonly string[] | undefined,
  close: () => void,
  timeOf?: TimeOfDay,
): void {
  const result = recordProgress(date, activityIds, `Update Progress to ${formatDay(date)}`, timeOf);
  if (!result) return;
  const { schedule, started, finished, progressed } = result;
  const chosen = activityIds && membersOf(schedule, activityIds);
  const reached = formatGiven(shownDataDate(schedule, chosen));
  const outcome = `Progress updated to ${reached}: ${started} started, ${finished} finished, ${progressed} in progress.`;
  setStatusText(`${outcome} Rescheduling…`);
  close();
  runSchedule(chosen);
  // The run tells of itself alone.
  setStatusText(`${outcome} ${projectStore.getState().status}`);
}

/** The record alone; null when nothing is recorded, for which the open dialog or the status line says why. */
export function recordProgress(
  date: Time,
  activityIds: readonly string[] | undefined,
  label: string,
  timeOf?: TimeOfDay,
): ProgressResult | null {
  return recordAsPlanned(label, activityIds, (project) =>
    withDataDate(project, date, { chosen: activityIds ? membersOf(project, activityIds) : null, timeOf }),
  );
}

/** The same up to the data date. */
export function recordProgressToDataDate(
  activityIds: readonly string[] | undefined,
  label: string,
): ProgressResult | null {
  return recordAsPlanned(label, activityIds);
}

function recordAsPlanned(
  label: string,
  activityIds: readonly string[] | undefined,
  dated = (project: Schedule) => project,
): ProgressResult | null {
  const { schedule, scheduleDirty } = projectStore.getState();
  if (!schedule) return null;
  try {
    const project = dated(schedule);
    const plan = planToGoBy(project, scheduleDirty && !hasEarlierPlan(schedule), activityIds);
    return commitResult(() => progressToDataDate(project, activityIds, plan), label);
  } catch (error) {
    sayRefusal(`No progress is recorded. ${failureText(error)}`);
    return null;
  }
}
