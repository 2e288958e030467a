import type { AsyncSteps, Steps } from '../basics/steps';

export function delayMs(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Resolves when the screen shows what has been drawn so far. */
export function afterNextPaint(): Promise<void> {
  // A page that nobody sees is not painted.
  if (document.hidden) return Promise.resolve();
  return new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(() => resolve())));
}

/** Resolves when the page has nothing else to do, or has been busy for a second. */
export function whenIdle(): Promise<void> {
  // Not every browser can tell.
  if (!('requestIdleCallback' in globalThis)) return Promise.resolve();
  return new Promise((resolve) => requestIdleCallback(() => resolve(), { timeout: 1000 }));
}

/** How long work may go on before the page is drawn and takes input again. */
const sliceMs = 30;

/** Does work that comes in short steps, and between them tells what share is done. The steps may wait for something. */
export async function runInSteps<Result>(
  steps: Steps<Result> | AsyncSteps<Result>,
  onProgress?: (share: number) => void,
): Promise<Result> {
  let pausedAt = performance.now();
  for (;;) {
    const next = steps.next();
    const step = next instanceof Promise ? await next : next;
    if (step.done) return step.value;
    // A page that nobody sees would be woken only once a second.
    if (performance.now() - pausedAt < sliceMs || globalThis.document?.hidden) continue;
    onProgress?.(step.value);
    await delayMs(0);
    pausedAt = performance.now();
  }
}
