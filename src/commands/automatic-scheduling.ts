import { wantsNoRun } from '../core/engine/run-inputs';
import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { setStatusText } from './commit-schedule';
import { areRowsNamed, isDragging } from './keys';
import { runSchedule } from './run-schedule';

/** Long enough for the next key press to come first. */
const quietMs = 700;

/** Schedules after edits in projects whose options ask for it; the result stops that. */
export function startAutomaticScheduling(): () => void {
  return scheduleAfterEdits(quietMs, ({ scheduleOptions }) => scheduleOptions?.autoSchedule === true);
}

/**
 * Schedules a project that wants it once its edits have rested for a time; the result stops that. Only a further edit
 * leads to a further run, so a project that cannot be scheduled is tried once.
 */
export function scheduleAfterEdits(restMs: number, isWanted: (schedule: Schedule) => boolean): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let statusBefore = projectStore.getState().status;
  const wait = () => {
    clearTimeout(timer);
    timer = setTimeout(run, restMs);
  };
  const run = () => {
    // A bar must stay where the pointer has it, and a typed task ID must go on meaning the same task.
    if (isDragging() || areRowsNamed()) return wait();
    timer = undefined;
    const { scheduleDirty, status } = projectStore.getState();
    if (!scheduleDirty) return;
    runSchedule();
    // The run tells of itself alone, but what the edit has said is not read yet.
    if (status !== statusBefore) setStatusText(`${withoutAdvice(status)} ${projectStore.getState().status}`);
  };
  const { schedule: open, scheduleDirty: isDirty } = projectStore.getState();
  if (open && isDirty && isWanted(open)) wait();
  const unsubscribe = projectStore.subscribe(({ schedule, scheduleDirty }, previous) => {
    if (!schedule || schedule === previous.schedule || !scheduleDirty || !isWanted(schedule)) return;
    if (timer === undefined && previous.schedule && wantsNoRun(previous.schedule, schedule)) return;
    statusBefore = previous.status;
    wait();
  });
  return () => {
    clearTimeout(timer);
    unsubscribe();
  };
}

/** What an edit has said, as whole sentences. That the schedule should be run has been done by now. */
function withoutAdvice(text: string): string {
  return text.replace(/ Press F9 to (re)?schedule( it)?\.$/, '').replace(/[^.!?…]$/, '$&.');
}
