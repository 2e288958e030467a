import type { Schedule } from '../../core/schedule/schedule';
import { haveSameParts, makeProjectFile, projectParts } from '../../interchange/project-file';
import { projectStore } from '../../state/project-store';
import { saveAutosave } from '../../storage/autosave-record';
import { whenIdle } from '../../ui/timing';

/** How long the project is left alone before it is written. */
const quietMs = 2000;

/**
 * Copies the open project into the browser's database after every change, and tells when each write was made and what it
 * holds. One write follows the other, and none goes on during playback. The result stops it.
 */
export function startAutosave(onWritten: (time: number, schedule: Schedule) => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let allWritten = Promise.resolve();
  /** Calls off the writes that are due, or under way and not yet with the database. */
  let writes = new AbortController();
  let isUnwritten = false;

  const write = async (signal: AbortSignal) => {
    await whenIdle();
    if (signal.aborted || !isUnwritten) return;
    const parts = projectParts(projectStore.getState());
    try {
      if (parts.schedule) {
        await saveAutosave(makeProjectFile(parts), () => signal.throwIfAborted());
        onWritten(Date.now(), parts.schedule);
      }
    } catch {
      // Nobody asked for this write, so nobody is told. The time that is shown stays that of the last one.
      if (signal.aborted) return;
    }
    isUnwritten = !haveSameParts(parts, projectStore.getState());
  };

  const writeLater = () => {
    isUnwritten = true;
    clearTimeout(timer);
    timer = setTimeout(() => {
      const { signal } = writes;
      allWritten = allWritten.then(() => write(signal));
    }, quietMs);
  };

  const unsubscribe = projectStore.subscribe((state, previous) => {
    // `playing` alone tells too little: it stays set in a hidden tab, where the date stands still.
    const isPlayedOn = state.playing && state.time !== previous.time;
    if (isPlayedOn && isUnwritten) {
      writes.abort();
      writes = new AbortController();
      writeLater();
    } else if (state.schedule && !haveSameParts(state, previous)) {
      writeLater();
    }
  });
  // The desktop host may have delivered a file already.
  if (projectStore.getState().schedule) writeLater();

  return () => {
    unsubscribe();
    clearTimeout(timer);
    writes.abort();
  };
}
