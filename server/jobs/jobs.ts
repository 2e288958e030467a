import { setTimeout as delay } from 'node:timers/promises';
import { logFailure } from '../log';

/**
 * Something that a server looks after by itself. Several servers may do so at the same time, so what is to be done once is
 * claimed in the database before, as a due report is.
 */
export interface Job {
  name: string;
  everyMs: number;
  /** The signal asks it to come to an end, because the server does. */
  work: (stopping: AbortSignal) => Promise<void>;
}

const patienceMs = 8000;

/** Does each job now, and again some time after it has ended. What comes back stops them, and waits a little for the rest. */
export function startJobs(jobs: readonly Job[]): () => Promise<void> {
  const stopping = new AbortController();
  const running = jobs.map(async ({ name, everyMs, work }) => {
    while (!stopping.signal.aborted) {
      await work(stopping.signal).catch((error) => logFailure(`${name} failed`, error));
      await delay(everyMs, undefined, { signal: stopping.signal }).catch(() => {});
    }
  });
  return async () => {
    stopping.abort();
    await Promise.race([Promise.all(running), delay(patienceMs, undefined, { ref: false })]);
  };
}
