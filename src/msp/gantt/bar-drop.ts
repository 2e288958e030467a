import { dayMs, type Time, utcDayStart } from '../../basics/time';
import { editTaskDate } from '../../commands/tasks/edit-cell';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import { type BarDrag, wholeDays } from '../../panes/gantt/bar-drag';
import { projectStore } from '../../state/project-store';

/** Writes the day to which a bar or its end was dragged, with the task as it is now, into its Start or Finish. */
export function finishBarDrag(drag: BarDrag): void {
  const { schedule } = projectStore.getState();
  const task = schedule && findActivity(schedule.activities, drag.activityId);
  const day = task && draggedDay(task, drag);
  if (day != null && wholeDays(drag) !== 0) editTaskDate(drag.activityId, draggedDate(drag), day);
}

export function draggedDate({ kind }: BarDrag): 'start' | 'finish' {
  return kind === 'move' ? 'start' : 'finish';
}

/** The day that a drag comes to; null for a task without a start. */
export function draggedDay({ start, finish }: Activity, drag: BarDrag): Time | null {
  if (start === null) return null;
  const base = draggedDate(drag) === 'start' ? start : (finish ?? start);
  return utcDayStart(base + wholeDays(drag) * dayMs);
}
