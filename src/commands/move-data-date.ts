import { formatGiven } from '../basics/dates';
import type { Time } from '../basics/time';
import { shownDataDate, shownStatusDate, withDataDay, withoutStatusDate, withStatusDay } from '../core/edits/data-date';
import { openProjects, statusDateOf } from '../core/schedule/own-project';
import { projectStore } from '../state/project-store';
import { commitSchedule, setStatusText } from './commit-schedule';

/** Moves the data date, which the layout calls `label`, to another day, or to an hour of it. */
export function moveDataDate(date: Time, label: string, moved = withDataDay, shown = shownDataDate): void {
  if (!commitSchedule((schedule) => moved(schedule, date), label)) return;
  setStatusText(`${label} set to ${formatGiven(shown(projectStore.getState().schedule!))}. Press F9 to reschedule.`);
}

/** The same for the status date, as the Project layout has it. */
export function moveStatusDate(date: Time): void {
  moveDataDate(date, 'Status Date', withStatusDay, shownStatusDate);
}

/** Takes the status date from a project that can do without. */
export function clearStatusDate(): void {
  const { schedule } = projectStore.getState();
  if (!schedule) return;
  const cleared = withoutStatusDate(schedule);
  if (cleared === schedule || !commitSchedule(() => cleared, 'Clear Status Date')) return;
  const isKept = openProjects(cleared).some((project) => statusDateOf(project) !== null);
  setStatusText(`Status Date cleared${isKept ? ' where a project can do without one' : ''}. Press F9 to reschedule.`);
}
