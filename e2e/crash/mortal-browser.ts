import { join } from 'node:path';
import { chromium, expect, type Page } from '@playwright/test';
import { quickBrowserOptions } from '../../scripts/chromium.mjs';

export interface MortalBrowser {
  page: Page;
  /** Notes which processes the browser has now. The result ends them all at a stroke, with no chance to tidy up. */
  aim: () => Promise<() => Promise<void>>;
  close: () => Promise<void>;
}

/** Starts a browser of its own, which keeps all its files in a folder and finds them there at the next start. */
export async function startBrowser(folder: string): Promise<MortalBrowser> {
  const context = await chromium.launchPersistentContext(join(folder, 'profile'), {
    // Without an address bar, and a process for drawing, it starts with half the work.
    ...quickBrowserOptions('--disable-gpu', '--in-process-gpu', '--app=data:,'),
    // A killed browser leaves its temporary files behind.
    env: { ...process.env, TMPDIR: folder },
    serviceWorkers: 'block',
  });
  const aim = async () => {
    const session = await context.browser()!.newBrowserCDPSession();
    const { processInfo } = await session.send('SystemInfo.getProcessInfo');
    const main = processInfo.find(({ type }) => type === 'browser')!.id;
    return async () => {
      // Where there are process groups, the first signal reaches all. On Windows they go one by one.
      for (const id of [-main, main, ...processInfo.map(({ id }) => id)]) send(id, 'SIGKILL');
      await expect.poll(() => send(main, 0), { message: 'the browser has ended', intervals: [20] }).toBe(false);
    };
  };
  return { page: context.pages()[0], aim, close: () => context.close() };
}

/** Whether there was a process to take the signal. */
function send(processId: number, signal: 'SIGKILL' | 0): boolean {
  try {
    return process.kill(processId, signal);
  } catch {
    return false;
  }
}
