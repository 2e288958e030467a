import { onStoredElsewhere, readStored, writeStored } from './local-storage';

/**
 * A value that the browser keeps and all windows share. `read` is also given what this window has now, in case it keeps a
 * part of its own. `show` hears of every change, also of those that another window has made.
 */
export function kept<Value>(key: string, read: (stored: unknown, own?: Value) => Value, show: (value: Value) => void) {
  let value = read(readStored(key, null));
  let isKept = true;
  // After the browser has refused a write, what it holds is older than what this window has.
  const latest = () => (isKept ? read(readStored(key, null), value) : value);
  const take = (next: Value) => {
    value = next;
    show(next);
  };
  onStoredElsewhere(key, () => take(latest()));
  return {
    initial: value,
    /**
     * Starts from what is kept now, which another window may have written; a change that returns the same value does
     * nothing. Tells whether the browser has kept the result: one that it has refused lasts until the page is closed.
     */
    change: (change: (value: Value) => Value): boolean => {
      const before = latest();
      const next = change(before);
      if (next === before) return isKept;
      isKept = writeStored(key, next);
      take(next);
      return isKept;
    },
  };
}
