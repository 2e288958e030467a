import type { Steps } from '../basics/steps';
import { projectStore } from '../state/project-store';
import { afterNextPaint, runInSteps } from '../ui/timing';

/** Does work that comes in steps, and shows in the status line how far it is. */
export type RunSteps = <Result>(steps: Steps<Result>) => Promise<Result>;

/** Says in the status line what is about to be done, and resolves when that can be seen. */
export async function announceWork(text: string): Promise<RunSteps> {
  const { setStatus } = projectStore.getState();
  setStatus(text, true);
  await afterNextPaint();
  return (steps) => runInSteps(steps, (share) => setStatus(`${text} ${Math.floor(share * 100)}%`, true));
}
