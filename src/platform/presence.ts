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
    if (navigator.locks) await navigator.locks.request(prefix + page, () => {});
    else await deleteDB(prefix + page);
  } catch {
    await new Promise(() => {});
  }
}
