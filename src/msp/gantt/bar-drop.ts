import { dayMs, type Time, utcDayStart } from '../../basics/time';
import { editTaskDate } from '../../commands/tasks/edit-cell';
import { findActivity } from '../../core/schedule/lookups';
import { type BarDrag, wholeDays } from '../../panes/gantt/bar-drag';
import { projectStore } from '../../state/project-store';

/** Writes the day to which a bar or its end was dragged into the Start or Finish of its task. */
export function finishBarDrag(drag: BarDrag): void {
  const day = draggedDay(drag);
  if (day !== null && wholeDays(drag) !== 0) editTaskDate(drag.activityId, draggedDate(drag), day);
}

export function draggedDate({ kind }: BarDrag): 'start' | 'finish' {
  return kind === 'move' ? 'start' : 'finish';
}

/** The day that a drag has come to, from where its task lies now; null when that has no start. */
export function draggedDay(drag: BarDrag): Time | null {
  const { schedule } = projectStore.getState();
  const { start = null, finish = null } = (schedule && findActivity(schedule.activities, drag.activityId)) ?? {};
  if (start === null) return null;
  const from = draggedDate(drag) === 'start' ? start : (finish ?? start);
  return utcDayStart(from + wholeDays(drag) * dayMs);
}
