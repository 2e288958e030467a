import { type FocusEvent, type KeyboardEvent, type RefObject, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { clamp } from '../../basics/numbers';
import { rowStepsOfKey } from '../keys';
import { placeAfterMove } from './row-selection';

export interface RowKeys {
  /** Holds the drawn rows, each with its place in `data-i`. */
  box: RefObject<HTMLElement | null>;
  count: number;
  /** The row that is chosen, to which Tab leads; -1 for none. */
  current?: number;
  /** Has a row drawn and brings it to view. */
  reveal: (place: number) => void;
  /** Called when the keys have gone to a row. Coming to the rows chooses none. */
  choose?: (place: number, event: KeyboardEvent) => void;
  /** Tells the rows that a key passes over, such as headings. */
  isPassed?: (place: number, event: KeyboardEvent) => boolean;
  /** Without it, the Page keys only scroll. */
  rowsPerPage?: () => number;
  /** Makes a row the one stop for Tab among those that are drawn, and gives what has the focus for it: else the row itself. */
  makeStop?: (row: HTMLElement | undefined, drawn: readonly HTMLElement[]) => HTMLElement | undefined;
  /** Called when the focus has left the rows, or what had it has gone. Between two fields, it is nowhere for a moment. */
  onLeave?: () => void;
}

/**
 * Makes the rows of an element one stop for Tab: the arrows, Home and End move through them, drawn or not, and the focus stays
 * among them when its row has gone. An element around the rows gets the `handlers`.
 */
export function useRowKeys(keys: RowKeys) {
  const { box, count, current = -1, reveal, choose, isPassed, rowsPerPage, makeStop, onLeave } = keys;
  const place = useRef(0);
  const hasFocus = useRef(false);
  const stopAt = (next: number) => {
    place.current = next;
    const drawn = [...(box.current?.querySelectorAll<HTMLElement>('[data-i]') ?? [])];
    return (makeStop ?? makeRowStop)(drawn.find((row) => placeOf(row) === next) ?? drawn[0], drawn);
  };
  // After every drawing, as the rows may be others by then.
  useLayoutEffect(() => {
    // Its row may have been sorted elsewhere.
    const focused = box.current?.querySelector<HTMLElement>('[data-i]:focus-within');
    const next = focused ? placeOf(focused) : current < 0 ? place.current : current;
    const isLost = hasFocus.current && document.activeElement === document.body;
    if (isLost) onLeave?.();
    const stop = stopAt(clamp(next, 0, Math.max(0, count - 1)));
    if (isLost) stop?.focus({ preventScroll: true });
  });

  const goTo = (next: number) => {
    flushSync(() => reveal(next));
    const stop = stopAt(next);
    // The browser shows a button with what is around it. In a grid, that would move the columns too far.
    stop?.focus({ preventScroll: !!makeStop });
    if (makeStop) stop?.closest('td, th')?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  };
  const handlers = {
    onFocus: ({ target }: FocusEvent) => {
      hasFocus.current = true;
      const row = target.closest<HTMLElement>('[data-i]');
      if (row) stopAt(placeOf(row));
    },
    onBlur: ({ target, relatedTarget }: FocusEvent) => {
      // The planner may only have turned to another window.
      if (target === document.activeElement) return;
      hasFocus.current = false;
      if (box.current?.contains(relatedTarget)) return;
      onLeave?.();
      stopAt(place.current);
    },
    onKeyDown: (event: KeyboardEvent) => {
      const steps = rowStepsOfKey(event.key, rowsPerPage?.() ?? 0);
      if (!steps) return;
      event.preventDefault();
      const next = placeAfterMove(count, place.current, steps, (row) => !isPassed?.(row, event));
      if (next === undefined) return;
      goTo(next);
      choose?.(next, event);
    },
  };
  return { place, stopAt, goTo, handlers };
}

function placeOf(row: HTMLElement): number {
  return Number(row.dataset.i);
}

function makeRowStop(stop: HTMLElement | undefined, drawn: readonly HTMLElement[]): HTMLElement | undefined {
  for (const row of drawn) row.tabIndex = row === stop ? 0 : -1;
  return stop;
}
