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
