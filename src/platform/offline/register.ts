import { isNativeShell } from '../device';

/** The layout and the 3D view arrive after the load event, and should have the line to themselves. */
const startPauseMs = 2000;

/**
 * Has the browser keep the application, whose folder is `home`, for use without a network; only over HTTPS, and never in
 * the phone shell.
 */
export function registerOfflineCache(home = './'): void {
  if (location.protocol !== 'https:' || !('serviceWorker' in navigator) || isNativeShell()) return;
  window.addEventListener('load', async () => {
    try {
      const registration = await navigator.serviceWorker.register(`${home}offline-worker.js`);
      setTimeout(() => askToKeep(registration), startPauseMs);
    } catch {
      // The application then needs its network, and works as ever.
    }
  });
}

/**
 * Has the newest worker keep its release; at each visit, which makes up for files that failed before. It need not have
 * taken over yet: a browser lets it wait for minutes while the old worker is busy, and both use the same cache.
 */
async function askToKeep(registration: ServiceWorkerRegistration): Promise<void> {
  // Where the host cannot be asked for a newer worker, the present one is the newest.
  await registration.update().catch(() => {});
  const newest = registration.installing ?? registration.waiting ?? registration.active;
  // Only the page knows which fonts it fetched before the worker ran, so it names what it has used.
  newest?.postMessage(performance.getEntriesByType('resource').map(({ name }) => name));
}
