import type { Steps } from '../basics/steps';

export function delayMs(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Resolves when the screen shows what has been drawn so far. */
export function afterNextPaint(): Promise<void> {
  // A page that nobody sees is not painted.
  if (document.hidden) return Promise.resolve();
  return new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(() => resolve())));
}

/** How long work may go on before the page is drawn and takes input again. */
const sliceMs = 30;

/** Does work that comes in short steps, and between them tells what share is done. */
export async function runInSteps<Result>(steps: Steps<Result>, onProgress?: (share: number) => void): Promise<Result> {
  let pausedAt = performance.now();
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
    // A page that nobody sees would be woken only once a second.
    if (performance.now() - pausedAt < sliceMs || globalThis.document?.hidden) continue;
    onProgress?.(step.value);
    await delayMs(0);
    pausedAt = performance.now();
  }
}
