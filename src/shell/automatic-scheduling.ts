import { changedFields } from '../basics/unchanged';
import { runSchedule } from '../commands/run-schedule';
import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';

/** Long enough for the next key press to come first. */
const quietMs = 700;

/** Schedules after edits in projects whose options ask for it; the result stops that. */
export function startAutomaticScheduling(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const unsubscribe = projectStore.subscribe(({ schedule, scheduleDirty }, previous) => {
    if (!scheduleDirty || schedule === previous.schedule || !schedule?.scheduleOptions?.autoSchedule) return;
    if (previous.schedule && onlyRegistersDiffer(previous.schedule, schedule)) return;
    clearTimeout(timer);
    timer = setTimeout(() => {
      if (projectStore.getState().scheduleDirty) runSchedule();
    }, quietMs);
  });
  return () => {
    clearTimeout(timer);
    unsubscribe();
  };
}

/** Issues, risks and the like move no date. */
function onlyRegistersDiffer(before: Schedule, after: Schedule): boolean {
  const fields = changedFields(before, after);
  return fields.length === 1 && fields[0] === 'registers';
}
