import { onStoredElsewhere, readStored, writeStored } from '../platform/local-storage';

/**
 * A list that the browser keeps and all windows share. `show` hears of every change, also of those that another window
 * has made.
 */
export function keptList<Item>(key: string, read: (stored: unknown) => Item[], show: (list: Item[]) => void) {
  let list = read(readStored(key, []));
  let isKept = true;
  // After the browser has refused a write, what it holds is older than what this window has.
  const latest = () => (isKept ? read(readStored(key, [])) : list);
  const take = (next: Item[]) => {
    list = next;
    show(list);
  };
  onStoredElsewhere(key, () => take(latest()));
  return {
    initial: list,
    /**
     * Starts from what is kept now, which another window may have written. Tells whether the browser has kept the result;
     * one that it has refused lasts until the page is closed.
     */
    change: (change: (list: Item[]) => Item[]): boolean => {
      const next = change(latest());
      isKept = writeStored(key, next);
      take(next);
      return isKept;
    },
  };
}
