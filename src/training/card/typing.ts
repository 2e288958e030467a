import { useEffect } from 'react';
import { isField, takesText } from '../../ui/keys';

/** How long what is in a field has to stay the same before it counts while the field has the focus. */
const restMs = 1500;

let lastEdit = -Infinity;

/**
 * The field into which the user is typing, or in which he chooses by keys. What a lesson waits for may then be there for a
 * moment only.
 */
export function fieldInUse(): Element | null {
  const focused = document.activeElement;
  return isField(focused) && performance.now() - lastEdit < restMs ? focused : null;
}

/** Follows what the user types, for as long as a lesson runs. */
export function useWatchedTyping(): void {
  useEffect(() => {
    const listening = new AbortController();
    const options = { capture: true, passive: true, signal: listening.signal };
    const edit = () => {
      lastEdit = performance.now();
    };
    const finish = () => {
      lastEdit = -Infinity;
    };
    window.addEventListener('keydown', ({ key }) => (key === 'Enter' ? finish() : edit()), options);
    // The arrows of a number field are pressed by the pointer. A list that was chosen from in that way is done with.
    window.addEventListener('input', ({ target }) => takesText(target) && edit(), options);
    window.addEventListener('focusin', finish, options);
    return () => listening.abort();
  }, []);
}
