import { formatShortDate, type Time } from '../basics/time';
import { withoutStatusDate } from '../core/edits/data-date';
import { withDataDay, withStatusDay } from '../core/edits/schedule-settings';
import { projectStore } from '../state/project-store';

/** Moves the data date, which the layout calls `label`, to another day. This is no undo step. */
export function moveDataDate(day: Time, label: string, moved = withDataDay): void {
  const { schedule, setSchedule, setStatus } = projectStore.getState();
  if (!schedule) return;
  setSchedule(moved(schedule, day), { keepTime: true, dirty: true });
  setStatus(`${label} set to ${formatShortDate(day)}. Press F9 to reschedule.`);
}

/** The same for the status date, as the Project layout has it. */
export function moveStatusDate(day: Time): void {
  moveDataDate(day, 'Status Date', withStatusDay);
}

/** Takes the status date from a project that can do without. This is no undo step either. */
export function clearStatusDate(): void {
  const { schedule, setSchedule, setStatus } = projectStore.getState();
  if (!schedule) return;
  const cleared = withoutStatusDate(schedule);
  if (cleared === schedule) return;
  setSchedule(cleared, { keepTime: true, dirty: true });
  setStatus('Status Date cleared. Press F9 to reschedule.');
}
