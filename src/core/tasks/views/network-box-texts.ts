/*
 * Gathers the texts of a network box from the schedule: dates, row number, duration and crew, the
 * last named by resource or role.
 */
import { nameOrCode } from '../../../basics/texts';
import { type Activity, isMilestone } from '../../schedule/activity';
import { crewOf } from '../../schedule/activity-records';
import { assigneeOf, ownHoursPerDay } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';
import { currentOutlineRows, rowNumberMaps } from '../outline/outline-rows';
import { formatWeekdayDateOrNA } from '../texts/date-text';
import { formatDurationText } from '../texts/duration-text';

/** What the box of a task says below its name. */
export function networkBoxTexts(schedule: Schedule, task: Activity) {
  // A milestone may have no duration stored and still reads "0 days", while the missing duration
  // of another task gives an empty text.
  const hours = isMilestone(task) ? 0 : task.originalDurationHours;
  // Here id is the row number in the current outline, not the id of the task.
  return {
    start: formatWeekdayDateOrNA(task.start),
    finish: formatWeekdayDateOrNA(task.finish),
    id: rowNumberMaps(currentOutlineRows(schedule)).activity.get(task.id),
    duration: formatDurationText(hours, ownHoursPerDay(schedule, task), { elapsed: task.elapsed }),
    resources: crewOf(schedule, task.id)
      .map((assignment) => nameOrCode(assigneeOf(schedule, assignment)))
      .join(', '),
  };
}
