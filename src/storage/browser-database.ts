import { type DBSchema, type IDBPDatabase, openDB, type StoreNames } from 'idb';

/** Opens the database for one piece of work, and closes it after that. */
type InDatabase<Stores extends DBSchema> = <Result>(
  work: (database: IDBPDatabase<Stores>) => Promise<Result>,
) => Promise<Result>;

/** The way into a database of this browser, which is made with its stores when first used. */
export function browserDatabase<Stores extends DBSchema>(
  name: string,
  stores: readonly StoreNames<Stores>[],
): InDatabase<Stores> {
  return async (work) => {
    const database = await openDB<Stores>(name, 1, {
      upgrade: (created) => {
        for (const store of stores) created.createObjectStore(store);
      },
    });
    try {
      return await work(database);
    } catch (cause) {
      // The browser's own message for this is often empty.
      if (!(cause instanceof DOMException && cause.name === 'QuotaExceededError')) throw cause;
      throw new Error('This browser has no room left. Delete a stored project, or free some disk space.', { cause });
    } finally {
      database.close();
    }
  };
}

let hasAsked = false;

/**
 * Asks the browser not to clear the databases away when the disk runs short. Some browsers put the question to the
 * user, so it is asked once, and nothing waits for the answer.
 */
export function askToKeepStorage(): void {
  if (hasAsked) return;
  hasAsked = true;
  // A page that another machine serves over plain http has no `storage`.
  globalThis.navigator?.storage?.persist?.().catch(() => {});
}
