import { sameJson } from '../../basics/unchanged';
import type { Schedule } from '../../core/schedule/schedule';
import { haveSameParts, makeProjectFile, projectParts } from '../../interchange/project-file';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { hasUnsavedWork } from '../../state/unsaved-work';
import { retieAutosave, type StorageTies, saveAutosave } from '../../storage/autosave-record';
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
  /** The record that holds the newest work. */
  let written: { id: string; ties: StorageTies } | null = null;

  const write = async (signal: AbortSignal) => {
    await whenIdle();
    if (signal.aborted || !isUnwritten) return;
    const project = projectStore.getState();
    const parts = projectParts(project);
    try {
      if (parts.schedule) {
        const ties = tiesOf(project);
        written = { id: await saveAutosave(makeProjectFile(parts), ties, () => signal.throwIfAborted()), ties };
        onWritten(Date.now(), parts.schedule);
      }
    } catch {
      // Nobody asked for this write, so nobody is told. The time that is shown stays that of the last one.
      if (signal.aborted) return;
      written = null;
    }
    isUnwritten = !haveSameParts(parts, projectStore.getState());
    await writeTies();
  };

  /**
   * Has a save known in the record, whose project it leaves as it is. Edits that are not written yet may have been saved
   * too, and older work must never pass for that version: then the ties go with the next write.
   */
  const writeTies = async () => {
    const project = projectStore.getState();
    const ties = tiesOf(project);
    if (isUnwritten || !written || !project.schedule || sameJson(ties, written.ties)) return;
    written = { ...written, ties };
    await retieAutosave(written.id, ties).catch(() => {});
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
    } else if (state.copies !== previous.copies) {
      allWritten = allWritten.then(writeTies);
    }
  });
  // Whoever reloads or closes the page right after an edit is asked, as the browser gives no time for a last write.
  const ask = (event: Event) => {
    if ((isUnwritten || !written) && hasUnsavedWork(projectStore.getState())) event.preventDefault();
  };
  globalThis.addEventListener?.('beforeunload', ask);
  // The desktop host may have delivered a file already.
  if (projectStore.getState().schedule) writeLater();

  return () => {
    unsubscribe();
    globalThis.removeEventListener?.('beforeunload', ask);
    clearTimeout(timer);
    writes.abort();
  };
}

function tiesOf(project: ProjectStoreState): StorageTies {
  return { copies: project.copies, isUnsaved: hasUnsavedWork(project) };
}
