import { type FocusEvent, useState } from 'react';
import { flushSync } from 'react-dom';

/** Tells a field whether its figure rests, and may stand there with grouped digits; while it has the focus, they are in the way. */
export function useRestingFigure() {
  const [hasFocus, setHasFocus] = useState(false);
  const onFocus = ({ target }: FocusEvent<HTMLInputElement>) =>
    // Whatever brings the focus may select the text only after this event.
    queueMicrotask(() => {
      const isSelected = target.selectionStart === 0 && target.selectionEnd === target.value.length;
      flushSync(() => setHasFocus(target === document.activeElement));
      // The other text takes the selection away, and what is typed next would be added to the old figure.
      if (isSelected) target.select();
    });
  return { isResting: !hasFocus, onFocus, onBlur: () => setHasFocus(false) };
}
