import { deleteDB, openDB } from 'idb';

/*
 * A page holds its name for as long as it lives, and lets go of it even when it ends without a word, as by a crash. Locks are
 * made for this, but pages that another machine serves over plain http have none. There an open database does: it can be
 * deleted only when nobody has it open.
 */
const prefix = 'vantrel-page-';

/** Resolves when others can tell that the page is there, with what lets go of its name. */
export async function holdPresence(page: string): Promise<() => void> {
  if (navigator.locks) {
    return new Promise((resolve) => {
      void navigator.locks.request(prefix + page, () => new Promise<void>((letGo) => resolve(letGo)));
    });
  }
  try {
    const database = await openDB(prefix + page);
    void deleteThoseLeft();
    return () => database.close();
  } catch {
    // In a browser that keeps nothing, the page has to say itself that it ends.
    return () => {};
  }
}

/** The databases of pages that are still there outlast this. */
async function deleteThoseLeft(): Promise<void> {
  for (const { name } of (await indexedDB.databases?.()) ?? []) if (name?.startsWith(prefix)) void deleteDB(name);
}

/** Resolves once a page has gone, at once if it is not there. */
export async function whenGone(page: string): Promise<void> {
  if (navigator.locks) await navigator.locks.request(prefix + page, () => {});
  else await deleteDB(prefix + page).catch(() => new Promise(() => {}));
}
