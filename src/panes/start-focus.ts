import { type RefObject, useEffect, useRef } from 'react';
import { configStore } from '../state/config-store';
import { takeFreeFocus } from '../ui/focus';

/** Leads the keys to the ways to a project once the setup wizard, or the layout before, has gone. */
export function useStartFocus(): RefObject<HTMLDivElement | null> {
  const page = useRef<HTMLDivElement>(null);
  const isConfigured = configStore.useValue(({ config }) => config.configured);
  useEffect(() => {
    if (isConfigured && navigator.userActivation?.hasBeenActive) takeFreeFocus(page.current);
  }, [isConfigured]);
  return page;
}
