import { deleteDB, openDB } from 'idb';

/*
 * A page holds its name for as long as it lives, and lets go of it even when it ends without a word, as by a crash. Locks
 * are made for this, but pages that another machine serves over plain http have none. There an open database does: it can
 * be deleted only when nobody has it open.
 */
const prefix = 'vantrel-page-';

/** Resolves when others can tell that the page is there, with what lets go of its name. */
export async function holdPresence(page: string): Promise<() => void> {
  try {
    return await (navigator.locks ? holdLock(prefix + page) : holdDatabase(prefix + page));
  } catch {
    // In a browser that keeps nothing, the page has to say itself that it ends.
    return () => {};
  }
}

function holdLock(name: string): Promise<() => void> {
  return new Promise((resolve, reject) => {
    navigator.locks.request(name, () => new Promise<void>((letGo) => resolve(letGo))).catch(reject);
  });
}

async function holdDatabase(name: string): Promise<() => void> {
  const database = await openDB(name);
  deleteThoseLeft().catch(() => {});
  return () => database.close();
}

/** Deletes the databases of pages that have gone. Those of pages that are still there outlast this. */
async function deleteThoseLeft(): Promise<void> {
  const databases = (await indexedDB.databases?.()) ?? [];
  await Promise.all(databases.map(({ name }) => name?.startsWith(prefix) && deleteDB(name)));
}

/** Resolves once a page has gone, at once if it is not there; never in a browser that cannot tell. */
export async function whenGone(page: string): Promise<void> {
  try {
    // Shared, so that nobody who looks takes the page of another who does for the one that is looked for.
    if (navigator.locks) await navigator.locks.request(prefix + page, { mode: 'shared' }, () => {});
    else await deleteDB(prefix + page);
  } catch {
    await new Promise(() => {});
  }
}

/** Whether a page has gone by now. In a browser that cannot tell, it counts as gone. */
export async function hasGone(page: string): Promise<boolean> {
  try {
    if (!navigator.locks) return await isDeleted(prefix + page);
    const ifFree = { mode: 'shared', ifAvailable: true } as const;
    return await navigator.locks.request(prefix + page, ifFree, (lock) => lock !== null);
  } catch {
    return true;
  }
}

/** How long it takes at most, on a busy machine too, to delete a database that nobody has open. */
const deletionMs = 2000;

function isDeleted(name: string): Promise<boolean> {
  return new Promise((resolve, reject) => {
    deleteDB(name, { blocked: () => resolve(false) }).then(() => resolve(true), reject);
    // Whoever asks after another one hears nothing at all for as long as the page is there.
    setTimeout(() => resolve(false), deletionMs);
  });
}
