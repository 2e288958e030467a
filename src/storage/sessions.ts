import type { DBSchema } from 'idb';
import { makeId } from '../basics/ids';
import type { ProjectFile } from '../interchange/project-file';
import { hasGone } from '../platform/presence';
import type { OnProgress } from './backend';
import { browserDatabase } from './browser-database';
import { forgetEarlierSession, isEarlier, loadEarlierSession } from './earlier-session';
import { type PackedProject, packProject } from './packed-project';
import {
  type Autosave,
  aSession,
  hasUnsavedWork,
  type Session,
  type SessionOwner,
  type StorageTies,
} from './session-record';

/*
 * What is autosaved lies here, in a record for each page. With work that no place has stored, a record goes only when
 * somebody discards it, or when a page that has restored it makes it its own. Of the others, the newest alone stays, until
 * the browser is signed out of the server that it came from.
 */

interface Stores extends DBSchema {
  sessions: { key: string; value: Session };
  packed: { key: string; value: ArrayBuffer };
}

/** In the one of earlier builds, their tabs delete all but what is theirs. */
const inDatabase = browserDatabase<Stores>('vantrel-sessions', ['sessions', 'packed']);

/** So many sessions with unsaved work are kept. */
const mostKept = 10;

/**
 * Autosaves a project in the place of what its page has autosaved before, but for closed projects that are still needed.
 * The result is the id of the record.
 */
export async function saveSession(
  project: ProjectFile,
  owner: SessionOwner,
  ties: StorageTies,
  isNeeded: (project: number) => boolean,
  onProgress?: OnProgress,
): Promise<string> {
  const packed = await packProject(project, onProgress);
  const session: Session = { ...headingOf(project), ...ties, ...owner, tablesId: packed.tables?.id ?? null };
  const isReplaced = (other: Session) =>
    isOf(other, owner) || (other.page === owner.page && other.project < owner.project && !isNeeded(other.project));
  const all = await changeSessions(
    (before) => [...before.filter((other) => !isReplaced(other)), session],
    bytesOf(session, packed),
  );
  await forgetOldest(all);
  return session.id;
}

/** Gives an autosaved project other ties without packing it again. False when its record is no longer there. */
export async function retieSession(id: string, ties: StorageTies): Promise<boolean> {
  const savedAt = new Date().toISOString();
  const all = await changeSessions((before) =>
    before.map((session) => (session.id === id ? { ...session, ...ties, savedAt } : session)),
  );
  return all.some((session) => session.id === id);
}

/** Forgets what a page has autosaved of one of its projects. */
export async function forgetSession(owner: SessionOwner): Promise<void> {
  await changeSessions((before) => before.filter((session) => !isOf(session, owner)));
}

/** Forgets the sessions that must not stay, also those of pages that are still there. */
export async function forgetSessions(mayStay: (session: Session) => boolean): Promise<void> {
  await changeSessions((before) => before.filter(mayStay));
  const earlier = await loadEarlierSession();
  if (earlier && !mayStay(earlier)) await forgetEarlierSession(earlier);
}

/** The sessions whose pages have gone: first those with unsaved work, and the newest first. */
export async function sessionsLeft(): Promise<Session[]> {
  const kept = await inDatabase((database) => database.getAll('sessions')).catch(() => []);
  const sessions = [await loadEarlierSession(), ...kept].map(aSession).filter((session) => session !== undefined);
  const areGone = await Promise.all(sessions.map(({ page }) => hasGone(page)));
  const left = withoutOutdated(sessions.filter((_, place) => areGone[place])).sort(newestFirst);
  return [...left.filter(hasUnsavedWork), ...left.filter((session) => !hasUnsavedWork(session))];
}

/** A session with its project, still packed; null when it is no longer there. */
export async function loadSession(session: Session): Promise<Autosave | null> {
  if (isEarlier(session)) return loadEarlierSession();
  const { id, tablesId } = session;
  return inDatabase(async (database) => {
    const transaction = database.transaction(['sessions', 'packed']);
    const packed = transaction.objectStore('packed');
    const [record, body] = await Promise.all([transaction.objectStore('sessions').get(id), packed.get(id)]);
    if (!body || !record || !isSame(session, record)) return null;
    if (tablesId === null) return { ...session, packed: { body, tables: null } };
    const bytes = await packed.get(tablesId);
    return bytes ? { ...session, packed: { body, tables: { id: tablesId, bytes } } } : null;
  }).catch(() => null);
}

/**
 * Makes a session that has been left that of another page, as a whole or not at all. False when it has been answered
 * elsewhere, or its page is there again.
 */
export async function takeSession(autosave: Autosave, owner: SessionOwner): Promise<boolean> {
  const { packed, ...session } = autosave;
  const taken = { ...session, ...owner };
  try {
    if (isEarlier(session)) {
      if (!(await loadEarlierSession())) return false;
      await changeSessions((before) => [...before, taken], bytesOf(taken, packed));
      await forgetEarlierSession(session);
      return true;
    }
    if (!(await hasGone(session.page))) return false;
    const all = await changeSessions((before) => before.map((other) => (isSame(session, other) ? taken : other)));
    // Without unsaved work, it has made room for a newer one.
    return all.includes(taken) || !hasUnsavedWork(session);
  } catch {
    // A browser without room leaves it where it is. That must keep nobody from the work.
    return true;
  }
}

/** Forgets a session that has been left, unless its page is there again. */
export async function discardSession(session: Session): Promise<void> {
  if (isEarlier(session)) await forgetEarlierSession(session);
  else if (await hasGone(session.page)) {
    await changeSessions((before) => before.filter((other) => !isSame(session, other)));
  }
}

/**
 * Changes the list of sessions, as a whole or not at all, and tells the new one. Of the bytes that they name, those that
 * are missing are written. What no session names any more goes.
 */
function changeSessions(
  change: (before: Session[]) => Session[],
  added: readonly [id: string, bytes: ArrayBuffer][] = [],
): Promise<Session[]> {
  return inDatabase(async (database) => {
    const transaction = database.transaction(['sessions', 'packed'], 'readwrite', { durability: 'strict' });
    const sessions = transaction.objectStore('sessions');
    const packed = transaction.objectStore('packed');
    const [before, idsThere] = await Promise.all([sessions.getAll(), packed.getAllKeys()]);
    const after = withoutOutdated(change(before));
    const ids = new Set(after.map(({ id }) => id));
    const named = new Set(after.flatMap(({ id, tablesId }) => [id, tablesId]));
    const missing = added.filter(([id]) => named.has(id) && !idsThere.includes(id));
    await Promise.all([
      ...after.filter((session) => !before.includes(session)).map((session) => sessions.put(session, session.id)),
      ...before.filter(({ id }) => !ids.has(id)).map(({ id }) => sessions.delete(id)),
      ...missing.map(([id, bytes]) => packed.put(bytes, id)),
      ...idsThere.filter((id) => !named.has(id)).map((id) => packed.delete(id)),
      transaction.done,
    ]);
    return after;
  });
}

function bytesOf({ id }: Session, { body, tables }: PackedProject): [string, ArrayBuffer][] {
  return tables
    ? [
        [id, body],
        [tables.id, tables.bytes],
      ]
    : [[id, body]];
}

/** Of sessions without unsaved work, the newest alone stays. */
function withoutOutdated(sessions: Session[]): Session[] {
  const [newest] = sessions
    .filter((session) => !hasUnsavedWork(session))
    .reverse()
    .sort(newestFirst);
  return sessions.filter((session) => session === newest || hasUnsavedWork(session));
}

/** Forgets the oldest of too many sessions, but none whose page is still there. */
async function forgetOldest(sessions: Session[]): Promise<void> {
  const unsaved = sessions.filter(hasUnsavedWork).sort(newestFirst);
  let surplus = unsaved.length - mostKept;
  while (surplus > 0 && unsaved.length > 0) {
    const oldest = unsaved.pop()!;
    if (!(await hasGone(oldest.page))) continue;
    await discardSession(oldest);
    surplus--;
  }
}

const newestFirst = (one: Session, other: Session) =>
  Number(one.savedAt < other.savedAt) - Number(one.savedAt > other.savedAt);
/** The id alone stays when another page takes a session. */
const isSame = (one: Session, other: Session) => one.id === other.id && one.page === other.page;
const isOf = (session: Session, { page, project }: SessionOwner) =>
  session.page === page && session.project === project;

function headingOf({ format, version, savedAt, modelFileName, schedule, links }: ProjectFile) {
  const projectCode = schedule?.projectCode ?? '';
  return { id: makeId('autosave'), format, version, savedAt, modelFileName, projectCode, linkCount: links.length };
}
