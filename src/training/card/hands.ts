import { useEffect } from 'react';
import { isField, takesText } from '../../ui/keys';

/** How long what is in a field has to stay the same before it counts while the field has the focus. */
const restMs = 1500;

let isHolding = false;
let lastEdit = -Infinity;

/**
 * Whether the user is in the middle of something: typing, choosing by keys, or holding what the pointer has pressed. What a
 * lesson waits for may then be there for a moment only.
 */
export function areHandsBusy(): boolean {
  return isHolding || (isField(document.activeElement) && performance.now() - lastEdit < restMs);
}

/** Follows what the user does, for as long as a lesson runs. */
export function useWatchedHands(): void {
  useEffect(() => {
    const listening = new AbortController();
    const options = { capture: true, passive: true, signal: listening.signal };
    const edit = () => {
      lastEdit = performance.now();
    };
    const followPointer = ({ buttons }: PointerEvent) => {
      isHolding = buttons > 0;
    };
    window.addEventListener('keydown', edit, options);
    // The arrows of a number field are pressed by the pointer. A list that was chosen from in that way is done with.
    window.addEventListener('input', ({ target }) => takesText(target) && edit(), options);
    window.addEventListener('focusin', () => (lastEdit = -Infinity), options);
    for (const type of ['pointerdown', 'pointermove', 'pointerup', 'pointercancel'] as const) {
      window.addEventListener(type, followPointer, options);
    }
    return () => listening.abort();
  }, []);
}
