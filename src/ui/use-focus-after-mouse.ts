import { type MouseEvent, type SyntheticEvent, useRef } from 'react';

/** The properties of a bar that takes the focus from what the mouse has used in it, which would else take Space too. */
export function useFocusAfterMouse<Bar extends HTMLElement = HTMLElement>() {
  const ref = useRef<Bar>(null);
  const isByMouse = useRef(false);
  const takeFocus = () => ref.current?.focus({ preventScroll: true });
  return {
    ref,
    tabIndex: -1,
    onMouseDown: (event: MouseEvent) => {
      isByMouse.current = true;
      if (!(event.target as Element).closest('button')) return;
      event.preventDefault();
      takeFocus();
    },
    onKeyDown: () => {
      isByMouse.current = false;
    },
    onChange: ({ target }: SyntheticEvent) => {
      if (isByMouse.current && (target as Element).matches('select, [type="checkbox"]')) takeFocus();
    },
  };
}
