import type { DisplayPlacement, DisplaySetup } from '../../state/displays-store';
import { displayLayout } from '../../state/p6-layout-store';
import { delayMs } from '../../ui/timing';
import { getDisplaySync } from './sync/display-sync';

/** How long display windows have to say where they are. One that is busy with a large project takes a while. */
const answerMs = 10_000;
const pauseMs = 100;

/** The display windows that are open now, as a setup. */
export async function captureDisplaySetup(name: string): Promise<DisplaySetup> {
  const sync = getDisplaySync();
  if (!sync) return { name, windows: [] };
  const windows = new Map<string, DisplayPlacement>();
  const stopListening = sync.on((message) => {
    if (message.t !== 'bounds') return;
    const { from, view, choices, x, y, w, h } = message;
    windows.set(from, { view, choices, layout: displayLayout(from), x, y, w, h });
  });
  const isMissing = (id: string) => !windows.has(id);
  for (let waited = 0; waited < answerMs && [...sync.peers.keys()].some(isMissing); waited += pauseMs) {
    // Again and again: the question may have been lost, or a window may have opened since.
    sync.post({ t: 'bounds?' });
    await delayMs(pauseMs);
  }
  stopListening();
  // Their ids begin with the time, so that the one that was opened last also comes last, over the others.
  return { name, windows: [...windows.keys()].sort().map((id) => windows.get(id)!) };
}
