import type { Steps } from '../basics/steps';
import { wantsNoRun } from '../core/engine/run-inputs';
import type { Schedule } from '../core/schedule/schedule';
import { configStore } from '../state/config-store';
import { projectStore } from '../state/project-store';
import { runInSteps } from '../ui/timing';
import { setStatusText } from './commit-schedule';
import { areRowsNamed, isDragging } from './keys';
import { scheduleInSteps } from './run-schedule';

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
  let isStopped = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let statusBefore = projectStore.getState().status;
  const wait = () => {
    clearTimeout(timer);
    timer = setTimeout(run, restMs);
  };
  const run = async () => {
    if (areDatesHeld()) return wait();
    timer = undefined;
    const { schedule, scheduleDirty, status } = projectStore.getState();
    if (!scheduleDirty) return;
    // In the Project layout a levelled project stays so until the planner takes that back.
    const keepsLeveling = configStore.getState().config.mode === 'msp';
    const mayGoOn = () => !isStopped && !areDatesHeld() && projectStore.getState().schedule === schedule;
    const isDone = await runInSteps(whilePossible(scheduleInSteps(keepsLeveling), mayGoOn));
    if (isStopped) return;
    if (!isDone) return wait();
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
    isStopped = true;
    clearTimeout(timer);
    unsubscribe();
  };
}

/** A bar must stay where the pointer has it, and a typed task ID must go on meaning the same task. */
function areDatesHeld(): boolean {
  return isDragging() || areRowsNamed();
}

/** Gives work up when it may not go on. Tells whether it was done. */
function* whilePossible(steps: Steps, mayGoOn: () => boolean): Steps<boolean> {
  for (const share of steps) {
    yield share;
    if (!mayGoOn()) return false;
  }
  return true;
}

/** What an edit has said, as whole sentences. That the schedule should be run has been done by now. */
function withoutAdvice(text: string): string {
  return text.replace(/ Press F9 to (re)?schedule( it)?\.$/, '').replace(/[^.!?…]$/, '$&.');
}
