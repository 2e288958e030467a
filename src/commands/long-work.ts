import { messageOf } from '../basics/errors';
import type { AsyncSteps, Steps } from '../basics/steps';
import { withProgress } from '../basics/texts';
import { takingTurns } from '../basics/turns';
import { projectStore } from '../state/project-store';
import type { OnSaving } from '../storage/backend';
import { afterNextPaint, runInSteps } from '../ui/timing';

/** Does work that comes in steps, and shows in the status line how far it is. */
export type RunSteps = <Result>(steps: Steps<Result> | AsyncSteps<Result>) => Promise<Result>;

/** For the status line, when the project has changed while a file of it was being written. */
export const laterChangesNote = 'Changes made meanwhile are not in the file.';

const inTurn = takingTurns();

/**
 * Says in the status line what is about to be done, and does it when that can be seen. The planner can go on meanwhile. So a
 * writer takes the project as it was when asked, a reader asks `mayReplace` at its end, and what else is asked for follows in
 * its turn. Work that words its own progress hands it to `show`.
 */
export function announceWork(
  text: string,
  work: (run: RunSteps, show: (progress: string) => void) => Promise<void>,
): Promise<void> {
  const show = progressLine();
  return inTurn(async () => {
    show(text);
    await afterNextPaint();
    await work((steps) => runInSteps(steps, (share) => show(withProgress(text, share))), show);
  });
}

/** Says in the status line what has begun, for work that waits for no other. The result is told how far it is. */
export function showProgress(text: string): OnSaving {
  const show = progressLine();
  show(text);
  return (share) => show(share === 'sending' ? 'Sending…' : withProgress(text, share));
}

/** Has a part of a work tell how far the whole is, of which it goes from one share to another. */
export function partOf(onProgress: OnSaving, from: number, to: number): OnSaving {
  return (share) => onProgress(share === 'sending' ? share : from + share * (to - from));
}

/** Says in the status line what is being done, and then what has come of it, good or bad, which the caller gets too. */
export async function tellOutcome(text: string, work: (onProgress: OnSaving) => Promise<string>): Promise<string> {
  const onProgress = showProgress(text);
  const { setStatus } = projectStore.getState();
  try {
    const outcome = await work(onProgress);
    setStatus(outcome);
    return outcome;
  } catch (error) {
    setStatus(messageOf(error));
    throw error;
  }
}

/** Shows progress in the status line. What another command reports there from now on stays in view behind it. */
function progressLine(): (progress: string) => void {
  let known = projectStore.getState().status;
  let news = '';
  return (progress) => {
    const { status, busy, setStatus } = projectStore.getState();
    if (!busy && status !== known) news = ` · ${status}`;
    known = progress + news;
    setStatus(known, true);
  };
}
