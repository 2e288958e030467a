const isForced = globalThis.matchMedia?.('(forced-colors: active)');
const isDark = globalThis.matchMedia?.('(prefers-color-scheme: dark)');

/** Whether a contrast theme of the system is light or dark; null while there is none. */
export function contrastTheme(): 'light' | 'dark' | null {
  if (!isForced?.matches) return null;
  return isDark?.matches ? 'dark' : 'light';
}

/** Calls back when the system goes to another contrast theme, or leaves it. */
export function onContrastTheme(callback: () => void): void {
  isForced?.addEventListener('change', callback);
  isDark?.addEventListener('change', () => isForced?.matches && callback());
}
