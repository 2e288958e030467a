import { createContext, useContext, useSyncExternalStore } from 'react';
import { flushSync } from 'react-dom';
import { measureAll } from './watch-size';

/** Whether a part of the page is there for paper alone, even on the screen. Then nothing in it can be pressed. */
export const OnPaper = createContext(false);

/** Whether the page is being put on paper, where nothing can be scrolled into view. */
export function usePrinting(): boolean {
  const isOnPaper = useContext(OnPaper);
  const isBeingPrinted = useSyncExternalStore(subscribe, () => isPrinting);
  return isOnPaper || isBeingPrinted;
}

let isPrinting = false;
const listeners = new Set<() => void>();

function subscribe(listener: () => void): () => void {
  if (listeners.size === 0) {
    window.addEventListener('beforeprint', begin);
    window.addEventListener('afterprint', end);
  }
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    window.removeEventListener('beforeprint', begin);
    window.removeEventListener('afterprint', end);
  };
}

const begin = () => turn(true);
const end = () => turn(false);

/** The browser takes the page as it is when the event has been handled. */
function turn(printing: boolean): void {
  isPrinting = printing;
  flushSync(() => {
    for (const listener of listeners) listener();
  });
  measureAll();
}
