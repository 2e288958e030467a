import type { DBSchema } from 'idb';
import { isRecord, type Shape } from '../basics/shapes';
import { storedCopies } from '../interchange/stored-copies';
import { browserDatabase } from './browser-database';
import { type Autosave, aSession, type Session } from './session-record';

/*
 * All tabs of earlier builds share one record, which counts as a session whose page has gone. It stays where it is until it
 * is answered, and one of their tabs may go on writing there.
 */

interface Stores extends DBSchema {
  autosave: { key: string; value: unknown };
}

const inDatabase = browserDatabase<Stores>('vantrel', ['autosave']);
const recordKey = 'current';

export const isEarlier = ({ page }: Session) => page === recordKey;

/** The session that an earlier build has autosaved; null when there is none that this application can read. */
export function loadEarlierSession(): Promise<Autosave | null> {
  return inDatabase(async (database) => {
    const { store } = database.transaction('autosave');
    const record = await store.get(recordKey);
    const session = aSession(asSession(record));
    const body = isRecord(record) && someBytes(record.body);
    if (!session || !body) return null;
    const { tablesId } = session;
    if (tablesId === null) return { ...session, packed: { body, tables: null } };
    const bytes = someBytes(await store.get(tablesId));
    return bytes ? { ...session, packed: { body, tables: { id: tablesId, bytes } } } : null;
  }).catch(() => null);
}

/** Deletes it, unless a tab of an earlier build has put newer work in its place. */
export function forgetEarlierSession({ id }: Session): Promise<void> {
  return inDatabase(async (database) => {
    const { store, done } = database.transaction('autosave', 'readwrite');
    const record = await store.get(recordKey);
    await Promise.all([isRecord(record) && record.id === id && store.clear(), done]);
  }).catch(() => {});
}

/** It names one stored copy at most, or null where there is none. Some did not say. */
function asSession(record: unknown): unknown {
  if (!isRecord(record)) return undefined;
  const copies = storedCopies([record.copy])!;
  const isKnown = copies.length > 0 || record.copy === null;
  return { ...record, copies: isKnown ? copies : undefined, page: recordKey, project: 0 };
}

const someBytes: Shape<ArrayBuffer> = (value) => (value instanceof ArrayBuffer ? value : undefined);
