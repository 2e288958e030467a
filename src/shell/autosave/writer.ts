import { sameJson } from '../../basics/unchanged';
import { sessionsBeingSaved } from '../../commands/files/pending-saves';
import type { Schedule } from '../../core/schedule/schedule';
import { haveSameParts, makeProjectFile, projectParts } from '../../interchange/project-file';
import { autosaveStore } from '../../state/autosave-store';
import { failedSavesStore } from '../../state/failed-saves';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { unsavedWork } from '../../state/unsaved-work';
import type { StorageTies } from '../../storage/session-record';
import { forgetSession, retieSession, saveSession } from '../../storage/sessions';
import { whenIdle } from '../../ui/timing';
import { ownSession } from '../session';
import { mayBeKept } from './signed-out';

/** How long the project is left alone before it is written. */
const quietMs = 2000;
/** How long a change waits at most for such a pause. */
const longestMs = 10_000;

interface Written {
  /** The id of the record. */
  id: string;
  ties: StorageTies;
  /** How many changes there had been when the project was read for it. */
  changes: number;
}

/**
 * Copies the open project into the browser's database after every change, and tells when each write was made and what it
 * holds. One write follows the other. Work and playback put them off, but no change waits long. The result stops it.
 */
export function startAutosave(onWritten: (time: number, schedule: Schedule) => void): () => void {
  const { name: page, held } = ownSession();
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** By when the oldest change that is not written has waited long enough. */
  let dueAt = Infinity;
  let allWritten = Promise.resolve();
  /** Calls off the writes that are due, or under way and not yet with the database. */
  let writes = new AbortController();
  /** Counts the changes of all projects that have been open. */
  let changes = 0;
  /** The newest record of each project that has been open. */
  const written = new Map<number, Written>();
  const isWritten = () => written.get(projectStore.getState().session)?.changes === changes;

  const write = async (signal: AbortSignal) => {
    await whenIdle();
    const project = projectStore.getState();
    const { schedule, session } = project;
    if (signal.aborted || !schedule || isWritten()) return;
    const ties = tiesOf(project);
    if (!mayBeKept(ties)) return forget(session);
    const [isUrgent, wasDueAt] = [isDue(), dueAt];
    // What changes from here on is for the next write.
    dueAt = Date.now() + longestMs;
    try {
      await writeRecord(project, { ties, changes }, () => isUrgent || signal.throwIfAborted());
    } catch {
      // Nobody asked for this write, so nobody is told. The time that is shown stays that of the last one.
      dueAt = signal.aborted ? wasDueAt : Infinity;
      return;
    }
    if (isWritten()) dueAt = Infinity;
    onWritten(Date.now(), schedule);
    await writeTies();
  };

  const writeRecord = async (project: ProjectStoreState, record: Omit<Written, 'id'>, onProgress?: () => void) => {
    const { session } = project;
    const file = makeProjectFile(projectParts(project));
    // Others must be able to tell that the page is there.
    await held();
    const id = await saveSession(file, { page, project: session }, record.ties, isStillNeeded, onProgress);
    written.set(session, { ...record, id });
  };

  /** Writes the last edits of a project that is closed while they are still on their way to a place, or were refused there. */
  const writeClosed = (project: ProjectStoreState) => {
    const { session } = project;
    const record = { ties: tiesOf(project), changes };
    if (!record.ties.isUnsaved || !isStillNeeded(session)) return;
    const write = async () => {
      await whenIdle();
      if (isStillNeeded(session) && written.get(session)?.changes !== record.changes)
        await writeRecord(project, record);
    };
    allWritten = allWritten.then(write).catch(() => {});
  };

  /**
   * Has a save known in the record, whose project it leaves as it is. Edits that are not written yet may have been saved
   * too, and older work must never pass for that version: then the ties go with the next write.
   */
  const writeTies = async () => {
    const project = projectStore.getState();
    if (isWritten()) await retie(project.session, tiesOf(project));
  };

  const retie = async (session: number, ties: StorageTies) => {
    const record = written.get(session);
    if (record && !mayBeKept(ties)) return forget(session);
    if (!record || sameJson(ties, record.ties)) return;
    record.ties = ties;
    const isThere = await retieSession(record.id, ties).catch(() => true);
    // Without unsaved work, it had made room for that of another page.
    if (isThere) return;
    written.delete(session);
    writeLater();
  };

  const forget = async (session: number) => {
    written.delete(session);
    await forgetSession({ page, project: session }).catch(() => {});
  };

  const followSave = (session: number) => {
    const changesThen = changes;
    const follow = async () => {
      const project = projectStore.getState();
      const isOpen = project.session === session;
      if (isOpen && isWritten()) return writeTies();
      if ((written.get(session)?.changes ?? 0) > changesThen) {
        // It holds work that has been done since, on top of what is stored now.
        if (isOpen) await retie(session, { ...tiesOf(project), isUnsaved: true });
        return;
      }
      // What the place has not taken goes into a new record at once.
      if (isOpen && unsavedWork(project).length > 0) await write(writes.signal);
      else await forget(session);
    };
    return () => {
      allWritten = allWritten.then(follow);
      return allWritten;
    };
  };

  /** Whether the next write can be put off no more. */
  const isDue = () => Date.now() + quietMs > dueAt;

  const writeLater = () => {
    if (timer !== undefined && isDue()) return;
    dueAt = Math.min(dueAt, Date.now() + longestMs);
    clearTimeout(timer);
    timer = setTimeout(() => {
      timer = undefined;
      const { signal } = writes;
      allWritten = allWritten.then(() => write(signal));
    }, quietMs);
  };

  const unsubscribe = projectStore.subscribe((state, previous) => {
    const hasChanged = !haveSameParts(state, previous);
    if (state.session !== previous.session) {
      writeClosed(previous);
      dueAt = Infinity;
    }
    if (hasChanged) changes++;
    // `playing` alone tells too little: it stays set in a hidden tab, where the date stands still.
    const isPlayedOn = state.playing && state.time !== previous.time;
    if (isPlayedOn && !isWritten() && !isDue()) {
      writes.abort();
      writes = new AbortController();
      writeLater();
    } else if (state.schedule && hasChanged) {
      writeLater();
    } else if (state.copies !== previous.copies) {
      allWritten = allWritten.then(writeTies);
    }
  });
  autosaveStore.setState({ followSave });
  // Whoever reloads or closes the page right after an edit is asked, as the browser gives no time for a last write. So is
  // who does that in the middle of a save, which would never arrive.
  const ask = (event: Event) => {
    const project = projectStore.getState();
    if (sessionsBeingSaved().size > 0 || (!isWritten() && unsavedWork(project).length > 0)) event.preventDefault();
  };
  const listening = new AbortController();
  const { signal } = listening;
  globalThis.addEventListener?.('beforeunload', ask, { signal });
  const writeAnew = ({ persisted }: PageTransitionEvent) => {
    if (!persisted) return;
    // Somebody may have answered for a page that the browser brings back.
    written.delete(projectStore.getState().session);
    writeLater();
  };
  globalThis.addEventListener?.('pageshow', writeAnew, { signal });
  // The desktop host may have delivered a file already.
  writeLater();

  return () => {
    unsubscribe();
    listening.abort();
    clearTimeout(timer);
    writes.abort();
  };
}

function tiesOf(project: ProjectStoreState): StorageTies {
  const { copies, schedule } = project;
  // The copy in the place that is in use comes first.
  const places = [project, ...(schedule?.projects ?? [])].flatMap((stored) => stored.copies[0]?.place ?? []);
  const unsaved = unsavedWork(project);
  const isModelKept = unsaved.length > 0 && unsaved.every(({ kind }) => kind !== '4D work');
  return { copies, places, isUnsaved: unsaved.length > 0, ...(isModelKept && { isModelKept }) };
}

/** Whether the work on a project that has been closed may be nowhere else. */
function isStillNeeded(session: number): boolean {
  const hasFailed = failedSavesStore.getState().failures.some((failure) => failure.session === session);
  return hasFailed || sessionsBeingSaved().has(session);
}
