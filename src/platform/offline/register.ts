import { isNativeShell } from '../device';

/** The layout and the 3D view arrive after the load event, and should have the line to themselves. */
const startPauseMs = 2000;

/** Has the browser keep the application for use without a network; only over HTTPS, and never in the phone shell. */
export function registerOfflineCache(): void {
  if (location.protocol !== 'https:' || !('serviceWorker' in navigator) || isNativeShell()) return;
  window.addEventListener('load', async () => {
    try {
      // The worker takes over on the first visit and with each release. Later visits make up for files that failed.
      navigator.serviceWorker.addEventListener('controllerchange', askToKeepSoon);
      await navigator.serviceWorker.register('./offline-worker.js');
      if (navigator.serviceWorker.controller) askToKeepSoon();
    } catch {
      // The application then needs its network, and works as ever.
    }
  });
}

/** Only the page knows which fonts it fetched before the worker ran, so it names what it has used. */
function askToKeepSoon(): void {
  setTimeout(() => {
    const used = performance.getEntriesByType('resource').map(({ name }) => name);
    navigator.serviceWorker.controller?.postMessage(used);
  }, startPauseMs);
}
