import { runSchedule } from '../commands/run-schedule';
import { wantsNoRun } from '../core/engine/run-inputs';
import { projectStore } from '../state/project-store';

/** Long enough for the next key press to come first. */
const quietMs = 700;

/** Schedules after edits in projects whose options ask for it; the result stops that. */
export function startAutomaticScheduling(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const unsubscribe = projectStore.subscribe(({ schedule, scheduleDirty }, previous) => {
    if (!scheduleDirty || schedule === previous.schedule || !schedule?.scheduleOptions?.autoSchedule) return;
    if (previous.schedule && wantsNoRun(previous.schedule, schedule)) return;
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
