import { useCallback, useEffect, useRef } from 'react';

/** Where a drag stands. */
export interface DragStep {
  /** In the window. */
  x: number;
  y: number;
  /** Since the press. */
  dx: number;
  dy: number;
  shiftKey: boolean;
}

/** A drag ends in exactly one way: by `onDrop` or by `onCancel`. */
export interface DragHandlers {
  /** What the pointer looks like meanwhile, wherever it is. */
  cursor: string;
  onMove: (step: DragStep) => void;
  onDrop?: (step: DragStep) => void;
  /** On Escape, when the pointer or the window's focus is lost, and when the screen goes away. */
  onCancel: () => void;
}

type Press = Pick<PointerEvent, 'button' | 'pointerId' | 'clientX' | 'clientY'>;

/**
 * Gives the function that follows a press of the main button as a drag. It listens to the window, so the pressed
 * element may be drawn anew or scroll away meanwhile.
 */
export function useDrag(): (press: Press, handlers: DragHandlers) => void {
  const cancel = useRef<() => void>(null);
  useEffect(() => () => cancel.current?.(), []);
  return useCallback((press, handlers) => {
    cancel.current?.();
    if (press.button === 0) cancel.current = follow(press, handlers);
  }, []);
}

/** A hand that clicks moves this far, in pixels. */
const tremble = 3;

function follow(press: Press, { cursor, onMove, onDrop, onCancel }: DragHandlers): () => void {
  const listening = new AbortController();
  const options = { signal: listening.signal, capture: true };
  const { dataset, style } = document.documentElement;
  let last: DragStep | null = null;

  const end = (answer: () => void) => {
    if (listening.signal.aborted) return;
    listening.abort();
    delete dataset.dragging;
    if (last) swallowClick();
    answer();
  };
  const cancel = () => end(onCancel);
  const stepOf = ({ clientX: x, clientY: y, shiftKey }: PointerEvent): DragStep => {
    return { x, y, dx: x - press.clientX, dy: y - press.clientY, shiftKey };
  };
  const move = (event: PointerEvent) => {
    if (event.pointerId !== press.pointerId) return;
    // The button was let go where the page could not hear it.
    if (event.buttons === 0) return cancel();
    const step = stepOf(event);
    if (!last && Math.hypot(step.dx, step.dy) < tremble) return;
    last = step;
    dataset.dragging = '';
    onMove(step);
  };
  const release = (event: PointerEvent) => {
    if (event.pointerId === press.pointerId) end(last ? () => onDrop?.(stepOf(event)) : onCancel);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    event.stopPropagation();
    cancel();
  };

  style.setProperty('--drag-cursor', cursor);
  window.addEventListener('pointermove', move, options);
  window.addEventListener('pointerup', release, options);
  window.addEventListener('pointercancel', cancel, options);
  window.addEventListener('keydown', onKeyDown, options);
  window.addEventListener('blur', cancel, { signal: listening.signal });
  return cancel;
}

/** The release that ends a drag also makes a click, which is not meant for what lies under the pointer. */
function swallowClick(): void {
  const listening = new AbortController();
  const options = { signal: listening.signal, capture: true };
  const swallow = (event: MouseEvent) => {
    // A click without a count comes from a key or a script.
    if (event.detail > 0) event.stopPropagation();
    listening.abort();
  };
  window.addEventListener('click', swallow, options);
  window.addEventListener('pointerdown', () => listening.abort(), options);
}
