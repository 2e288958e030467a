/* A page holds a lock for as long as it lives, and lets go of it even when it ends without a word, as by a crash. */

export interface Presence {
  /** Resolves when others can tell that the page is there. */
  isHeld: Promise<void>;
  letGo: () => void;
}

/** Holds a name that no other page has. */
export function holdPresence(name: string): Presence {
  let letGo = () => {};
  const isOver = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  const isHeld = new Promise<void>((resolve) => {
    if (!navigator.locks) return resolve();
    void navigator.locks.request(name, () => {
      resolve();
      return isOver;
    });
  });
  return { isHeld, letGo };
}

/**
 * Calls back once nobody holds a name, at once if nobody does. The result stops that; null where the browser cannot tell, as
 * on pages that another machine serves over plain http.
 */
export function onceGone(name: string, callback: () => void): (() => void) | null {
  if (!navigator.locks) return null;
  const waiting = new AbortController();
  const { signal } = waiting;
  // Stopping makes the request fail.
  navigator.locks.request(name, { signal }, () => callback()).catch(() => {});
  return () => waiting.abort();
}
