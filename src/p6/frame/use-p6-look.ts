import { useLayoutEffect } from 'react';
import { prefsStore } from '../../state/prefs-store';

/** Tells the theme which of the two looks the user wants, for as long as the layout is shown. */
export function useP6Look(): void {
  // The forms of dates and numbers are among the preferences, and all screens of the layout show some.
  const { p6Look: look } = prefsStore.useValue((prefs) => prefs);
  useLayoutEffect(() => {
    const { dataset } = document.documentElement;
    dataset.p6look = look;
    return () => {
      delete dataset.p6look;
    };
  }, [look]);
}
