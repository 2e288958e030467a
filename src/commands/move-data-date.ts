import { formatShortDate, type Time, timeOfDay } from '../basics/time';
import { withDataDate } from '../core/edits/data-date';
import { projectStore } from '../state/project-store';

/** Moves the data date, which the layout calls `label`, to another day and keeps its hour. This is no undo step. */
export function moveDataDate(day: Time, label: string): void {
  const { schedule, setSchedule, setStatus } = projectStore.getState();
  if (!schedule) return;
  const dataDate = day + timeOfDay(schedule.dataDate ?? 0);
  setSchedule(withDataDate(schedule, dataDate), { keepTime: true, dirty: true });
  setStatus(`${label} set to ${formatShortDate(dataDate)}. Press F9 to reschedule.`);
}
