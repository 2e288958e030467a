import { type KeyboardEvent, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';

interface Rows {
  count: number;
  /** Tells the rows that have no button, such as headings. */
  isPassed?: (place: number) => boolean;
  /** Has a row drawn and brings it to view. */
  reveal: (place: number) => void;
}

/**
 * The properties of an element that holds a button for each row, with the place of the row in its `data-place`: the
 * buttons are one stop for Tab, and the arrows, Home and End move through them, drawn or not.
 */
export function useRowKeys<Box extends HTMLElement>({ count, isPassed, reveal }: Rows) {
  const ref = useRef<Box>(null);
  const stop = useRef(0);
  const buttonAt = (place: number) => ref.current?.querySelector<HTMLElement>(`button[data-place="${place}"]`);
  const makeStop = () => {
    const buttons = ref.current?.querySelectorAll('button') ?? [];
    const entry = buttonAt(stop.current) ?? buttons[0];
    for (const button of buttons) button.tabIndex = button === entry ? 0 : -1;
  };
  // After every drawing, as the rows may be others by then.
  useLayoutEffect(makeStop);
  const onKeyDown = (event: KeyboardEvent) => {
    const place = stop.current;
    const move = { ArrowUp: [place - 1, -1], ArrowDown: [place + 1, 1], Home: [0, 1], End: [count - 1, -1] }[event.key];
    if (!move) return;
    event.preventDefault();
    let [next, way] = move;
    while (next >= 0 && next < count && isPassed?.(next)) next += way;
    if (next < 0 || next >= count) return;
    flushSync(() => reveal(next));
    buttonAt(next)?.focus();
  };
  const onFocus = ({ target }: { target: HTMLElement }) => {
    stop.current = Number(target.dataset.place);
    makeStop();
  };
  return { ref, onKeyDown, onFocus };
}
