import { useEffect, useRef } from 'react';

/** Does something later, unless the view has been left by then. Only what was asked for last is done. */
export function useAfter(): (milliseconds: number, act: () => void) => void {
  const timer = useRef(0);
  useEffect(() => () => clearTimeout(timer.current), []);
  return (milliseconds, act) => {
    clearTimeout(timer.current);
    timer.current = window.setTimeout(act, milliseconds);
  };
}
