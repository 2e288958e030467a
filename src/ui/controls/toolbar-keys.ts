import { type FocusEvent, type KeyboardEvent, type MouseEvent, useLayoutEffect, useRef } from 'react';
import { isField } from '../keys';

const arrows = { horizontal: ['ArrowLeft', 'ArrowRight'], vertical: ['ArrowUp', 'ArrowDown'] };
const chosenRadio = '[role="radio"][aria-checked="true"]';

/**
 * The properties that make an element a bar of buttons: one stop for Tab, with the arrows moving along it. Of choices,
 * that is at first the chosen one. A press with the mouse calls `focusWork` and takes no focus itself. Disabled buttons
 * are to say so by `aria-disabled`, so that they can be passed. Fields among them are stops of their own and keep their keys.
 */
export function useToolbarKeys<Bar extends HTMLElement>(
  orientation: 'horizontal' | 'vertical',
  focusWork?: () => void,
) {
  const ref = useRef<Bar>(null);
  const stop = useRef<HTMLElement>(undefined);
  const buttons = (): HTMLElement[] => [...ref.current!.querySelectorAll('button')];
  const makeStop = (wanted: EventTarget | undefined) => {
    const all = buttons();
    stop.current =
      all.find((button) => button === wanted) ?? all.find((button) => button.matches(chosenRadio)) ?? all[0];
    for (const button of all) button.tabIndex = button === stop.current ? 0 : -1;
  };
  // After every drawing, as the buttons may be others by then.
  useLayoutEffect(() => makeStop(stop.current));

  const onKeyDown = (event: KeyboardEvent) => {
    if (isField(event.target) || event.altKey || event.ctrlKey || event.metaKey) return;
    const all = buttons();
    const place = all.indexOf(event.target as HTMLElement);
    const [back, forward] = arrows[orientation];
    const next = { [back]: place - 1, [forward]: (place + 1) % all.length, Home: 0, End: -1 }[event.key];
    if (next === undefined) return;
    event.preventDefault();
    event.stopPropagation();
    all.at(next)?.focus();
  };
  return {
    ref,
    role: 'toolbar',
    'aria-orientation': orientation,
    onKeyDown,
    onFocus: ({ target }: FocusEvent) => makeStop(target),
    onMouseDown: (event: MouseEvent) => {
      if (isField(event.target)) return;
      event.preventDefault();
      focusWork?.();
    },
  };
}
