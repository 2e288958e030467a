/*
 * Removes the tasks first and then takes the summary tasks out of what is left, a step skipped
 * when none are meant.
 */
import { deleteActivities } from '../../edits/activity-sets';
import { withoutElements } from '../../edits/wbs';
import type { Schedule } from '../../schedule/schedule';
import type { MeantRows } from './meant-rows';

/** Removes tasks and summary tasks. */
export function deleteRows(schedule: Schedule, { tasks, summaries }: MeantRows): Schedule {
  const left = deleteActivities(schedule, tasks);
  return summaries.size === 0 ? left : withoutElements(left, summaries);
}
