import { clamp } from '../basics/numbers';
import { applyDisplayPrefs, type DisplayPrefs, defaultDisplayPrefs } from '../core/fields/display';
import { kept } from '../platform/kept';
import { storedOver } from '../platform/local-storage';
import { createStore } from '../ui/create-store';

interface PrefsState extends DisplayPrefs {
  /** Changes some preferences, at once for everything that is shown. */
  set: (change: Partial<DisplayPrefs>) => void;
}

/** How this browser shows dates, durations and money. */
export const prefsStore = createStore<PrefsState>((setState) => {
  const prefs = kept('vantrel.p6.prefs.v1', readDisplayPrefs, (changed) => {
    // The formatters must know before the screens are drawn again.
    applyDisplayPrefs(changed);
    setState(changed);
  });
  applyDisplayPrefs(prefs.initial);
  return {
    ...prefs.initial,
    set: (change) => void prefs.change((before) => ({ ...before, ...change })),
  };
});

/** Preferences as they were stored; those that cannot be read are the usual ones. */
function readDisplayPrefs(stored: unknown): DisplayPrefs {
  const prefs = storedOver(defaultDisplayPrefs, stored);
  const decimals = clamp(Math.trunc(prefs.decimals), 0, 6);
  const currencyDecimals = clamp(Math.trunc(prefs.currencyDecimals), 0, 6);
  return { ...prefs, decimals, currencyDecimals };
}
