import { onStoredElsewhere, readStored, writeStored } from './local-storage';

/**
 * A value that the browser keeps and all windows share. `read` is also given what this window has now, in case it keeps a
 * part of its own. `show` hears of every change, also of those that another window has made.
 */
export function kept<Value>(key: string, read: (stored: unknown, own?: Value) => Value, show: (value: Value) => void) {
  let value = read(readStored(key, null));
  // What the browser has refused lasts as long as the page, on top of whatever other windows have stored since.
  let refused: ((value: Value) => Value)[] = [];
  const latest = () => refused.reduce((before, change) => change(before), read(readStored(key, null), value));
  const take = (next: Value) => {
    value = next;
    show(next);
  };
  onStoredElsewhere(key, () => take(latest()));
  return {
    initial: value,
    /**
     * Starts from what is kept now, which another window may have written; a change that returns the same value does
     * nothing. Tells whether the browser has kept the result. If not, the change is made again whenever the value is read.
     */
    change: (change: (value: Value) => Value): boolean => {
      const before = latest();
      const next = change(before);
      if (next !== before) {
        refused = writeStored(key, next) ? [] : [...refused, change];
        take(next);
      }
      return refused.length === 0;
    },
  };
}
