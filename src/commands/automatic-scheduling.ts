import { resultOf, type Steps } from '../basics/steps';
import { wantsNoRun } from '../core/engine/run-inputs';
import type { Schedule } from '../core/schedule/schedule';
import { projectStore } from '../state/project-store';
import { runInSteps } from '../ui/timing';
import { setStatusText } from './commit-schedule';
import { isDragging } from './keys';
import { scheduleInSteps } from './run-schedule';

/** Long enough for the next key press to come first. */
const quietMs = 700;

/** Schedules after edits in projects whose options ask for it; the result stops that. */
export function startAutomaticScheduling(): () => void {
  return scheduleAfterEdits(quietMs, ({ scheduleOptions }) => scheduleOptions?.autoSchedule === true);
}

/** For each run that edits wait for, what does it at once. */
const dueRuns = new Set<() => void>();

/** Does at once the run that the latest edits wait for, so that a file that is written now has the dates that follow. */
export function finishAutomaticRun(): void {
  for (const finish of dueRuns) finish();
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
    timer = setTimeout(async () => {
      const isDone = !isDragging() && (await runInSteps(run()));
      if (!isDone && dueRuns.has(finish)) wait();
    }, restMs);
    dueRuns.add(finish);
  };
  const finish = () => {
    if (!isDragging()) resultOf(run());
  };
  const stopWaiting = () => {
    clearTimeout(timer);
    dueRuns.delete(finish);
  };
  /**
   * Gives up when the project has changed meanwhile, or a bar is dragged, which must stay where the pointer has it. Tells
   * whether it was done.
   */
  function* run(): Steps<boolean> {
    const { schedule, scheduleDirty, status } = projectStore.getState();
    if (schedule && scheduleDirty && isWanted(schedule)) {
      for (const share of scheduleInSteps()) {
        yield share;
        if (!dueRuns.has(finish) || isDragging() || projectStore.getState().schedule !== schedule) return false;
      }
      // The run tells of itself alone, but what the edit has said is not read yet.
      if (status !== statusBefore) setStatusText(`${withoutAdvice(status)} ${projectStore.getState().status}`);
    }
    stopWaiting();
    return true;
  }
  const { schedule: open, scheduleDirty: isDirty } = projectStore.getState();
  if (open && isDirty && isWanted(open)) wait();
  const unsubscribe = projectStore.subscribe(({ schedule, scheduleDirty }, previous) => {
    if (!schedule || schedule === previous.schedule || !scheduleDirty || !isWanted(schedule)) return;
    if (!dueRuns.has(finish) && previous.schedule && wantsNoRun(previous.schedule, schedule)) return;
    statusBefore = previous.status;
    wait();
  });
  return () => {
    stopWaiting();
    unsubscribe();
  };
}

/** What an edit has said, as whole sentences. That the schedule should be run has been done by now. */
function withoutAdvice(text: string): string {
  return text.replace(/ Press F9 to (re)?schedule( it)?\.$/, '').replace(/[^.!?…]$/, '$&.');
}
