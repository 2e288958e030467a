import { makeId } from '../basics/ids';
import { readStored, writeStored } from '../platform/local-storage';
import { holdPresence } from '../platform/presence';

/** Browsers hand it on to the windows that a page opens, and keep it when a page is loaded again. */
const sessionKey = 'vantrel.displays.session';

/** Remembers in this window which main window it is or belongs to. */
export function rememberSession(session: string): void {
  try {
    sessionStorage.setItem(sessionKey, session);
  } catch {
    // The window then turns to any main window when it is loaded again.
  }
}

export function rememberedSession(): string | undefined {
  try {
    return sessionStorage.getItem(sessionKey) ?? undefined;
  } catch {
    return undefined;
  }
}

/** A main window that has been left, and when. */
export interface LeftWindow {
  name: string;
  at: number;
}

const leftKey = 'vantrel.sessions.left';

/** The main window that was left last in this browser, unless that has crashed. */
export function lastLeft(): LeftWindow {
  return readStored(leftKey, { name: '', at: 0 });
}

interface OwnSession {
  /** The name of this page as a main window, for its display windows and for what it autosaves. */
  name: string;
  /** The main window that was in this tab before, or that has opened it. */
  before: string | undefined;
  /** Resolves when others can tell that the page is there. */
  held: () => Promise<unknown>;
}

let own: OwnSession | undefined;

/** The session of this page, which begins when it is first asked for. */
export function ownSession(): OwnSession {
  own ??= beginSession();
  return own;
}

function beginSession(): OwnSession {
  const name = makeId('main');
  const before = rememberedSession();
  rememberSession(name);
  let presence = holdPresence(name);
  // A page that is left has gone for all others, though the browser may bring it back as it was.
  globalThis.addEventListener?.('pagehide', () => {
    writeStored(leftKey, { name, at: Date.now() } satisfies LeftWindow);
    void presence.then((letGo) => letGo());
  });
  globalThis.addEventListener?.('pageshow', ({ persisted }) => {
    if (!persisted) return;
    rememberSession(name);
    presence = holdPresence(name);
  });
  return { name, before, held: () => presence };
}
