import { clamp } from '../basics/numbers';
import { applyDisplayPrefs, type DisplayPrefs, defaultDisplayPrefs } from '../core/fields/display';
import { onStoredElsewhere, readSettings, writeStored } from '../platform/local-storage';
import { createStore } from '../ui/create-store';

const prefsKey = 'vantrel.p6.prefs.v1';

interface PrefsState extends DisplayPrefs {
  /** Changes some preferences, at once for everything that is shown. */
  set: (change: Partial<DisplayPrefs>) => void;
}

/** The kept preferences over the given ones. */
export function loadDisplayPrefs(current: DisplayPrefs = defaultDisplayPrefs): DisplayPrefs {
  const prefs = readSettings(prefsKey, current);
  const decimals = clamp(Math.trunc(prefs.decimals), 0, 6);
  const currencyDecimals = clamp(Math.trunc(prefs.currencyDecimals), 0, 6);
  return { ...prefs, decimals, currencyDecimals };
}

/** How this browser shows dates, durations and money. Windows share what is kept, so a change starts from there. */
export const prefsStore = createStore<PrefsState>((setState, getState) => {
  const initial = loadDisplayPrefs();
  applyDisplayPrefs(initial);
  const latest = () => {
    const { set, ...current } = getState();
    return loadDisplayPrefs(current);
  };
  const show = (prefs: DisplayPrefs) => {
    // The formatters must know before the screens are drawn again.
    applyDisplayPrefs(prefs);
    setState(prefs);
  };
  onStoredElsewhere(prefsKey, () => show(latest()));
  return {
    ...initial,
    set: (change) => {
      const prefs = { ...latest(), ...change };
      writeStored(prefsKey, prefs);
      show(prefs);
    },
  };
});
