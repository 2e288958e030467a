/** The value that the browser keeps under a key; the fallback when there is none or it cannot be read. */
export function readStored<Value>(key: string, fallback: Value): Value {
  try {
    const text = readStoredText(key);
    return text === null ? fallback : (JSON.parse(text) as Value);
  } catch {
    return fallback;
  }
}

/** Settings as they were stored, over the given ones; fields of another type than those are passed over. */
export function storedOver<Settings extends object>(settings: Settings, stored: unknown): Settings {
  const isKnown = ([field, value]: [string, unknown]) =>
    Object.hasOwn(settings, field) && typeof value === typeof settings[field as keyof Settings];
  return { ...settings, ...Object.fromEntries(Object.entries(stored ?? {}).filter(isKnown)) };
}

/** Keeps a value in the browser, and tells whether it did. A browser that refuses goes on without it. */
export function writeStored(key: string, value: unknown): boolean {
  return writeStoredText(key, JSON.stringify(value));
}

/** The bare text under a key; null when there is none or the browser refuses. */
export function readStoredText(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

/** Keeps a bare text, and tells whether it did. */
export function writeStoredText(key: string, text: string): boolean {
  try {
    localStorage.setItem(key, text);
    return true;
  } catch {
    // Storage may be full or switched off; the setting then lasts as long as the page.
    return false;
  }
}

/** Calls back whenever another window has changed what is kept under a key; the result stops that. */
export function onStoredElsewhere(key: string, callback: () => void): () => void {
  const listen = (event: StorageEvent) => {
    // Without a key, all has been cleared.
    if (event.key === key || event.key === null) callback();
  };
  globalThis.addEventListener?.('storage', listen);
  return () => globalThis.removeEventListener('storage', listen);
}

/** Has the browser forget what it keeps under some keys. */
export function removeStored(isMeant: (key: string) => boolean): void {
  try {
    for (const key of Object.keys(localStorage).filter(isMeant)) localStorage.removeItem(key);
  } catch {
    // A browser that keeps nothing has nothing to forget.
  }
}
