import { type MouseEvent, useEffect, useLayoutEffect } from 'react';
import { takeFreeFocus } from '../../ui/focus';

/** Whether a lesson has the focus. One that takes the place of another inherits it. */
let hasFocus = false;

/**
 * Leads the keyboard through a lesson: a button that goes leaves the focus to the one that leads on, and the last one to
 * the button that opens the lessons. A click gives the keys back to the application, where Space may be the next thing
 * to press.
 */
export function useKeptFocus(isMinimized: boolean) {
  useLayoutEffect(() => {
    if (hasFocus) takeFreeFocus(wayOn());
  });
  useEffect(() => {
    // Whoever has called it by a key goes on with keys.
    if (!isMinimized && document.activeElement?.matches('button:focus-visible')) wayOn()?.focus();
  }, [isMinimized]);
  useEffect(
    () => () => {
      if (hasFocus && !document.querySelector('.lesson-card')) {
        hasFocus = false;
        takeFreeFocus(document.querySelector<HTMLElement>('.training-btn'));
      }
    },
    [],
  );
  // Neither of the first two is called for what is taken away.
  return {
    onFocus: () => {
      hasFocus = true;
    },
    onBlur: () => {
      hasFocus = false;
    },
    onClickCapture: ({ detail, currentTarget }: MouseEvent<HTMLElement>) => {
      const focused = document.activeElement as HTMLElement;
      if (detail > 0 && currentTarget.contains(focused)) focused.blur();
    },
  };
}

function wayOn(): HTMLElement | null {
  return document.querySelector('.lesson-card footer .primary, .lesson-pill');
}
