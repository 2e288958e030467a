import { useState, useSyncExternalStore } from 'react';
import { takesText } from './keys';

/** A value as it was before something is being typed: what is arranged by it would else move with every key. */
export function useSettled<Value>(value: Value): Value {
  const isTyping = useSyncExternalStore(subscribe, () => takesText(document.activeElement));
  const [settled, setSettled] = useState(value);
  if (isTyping || settled === value) return settled;
  setSettled(value);
  return value;
}

function subscribe(listener: () => void): () => void {
  for (const event of focusEvents) document.addEventListener(event, listener);
  return () => {
    for (const event of focusEvents) document.removeEventListener(event, listener);
  };
}

const focusEvents = ['focusin', 'focusout'];
