import { useLayoutEffect } from 'react';
import { prefsStore } from '../../state/prefs-store';

/** Tells the theme which of the two looks the user wants, for as long as the layout is shown. */
export function useP6Look(): void {
  const look = prefsStore.useValue(({ p6Look }) => p6Look);
  useLayoutEffect(() => {
    const { dataset } = document.documentElement;
    dataset.p6look = look;
    return () => {
      delete dataset.p6look;
    };
  }, [look]);
}
