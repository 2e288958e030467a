import { type RefObject, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { controlsIn, focusToRetype } from '../focus';

interface WizardPage {
  /** The place of the open page among all. */
  place: number;
  /** For the element that the pages stand in. */
  page: RefObject<HTMLElement | null>;
  turnTo: (place: number) => void;
}

/** The pages of a dialog that asks for one thing after the other. The first control of each gets the focus. */
export function useWizardPage(first = 0): WizardPage {
  const [place, setPlace] = useState(first);
  const page = useRef<HTMLElement>(null);
  const turnTo = (next: number) => {
    flushSync(() => setPlace(next));
    const dialog = page.current!.closest('[role="dialog"]')!;
    focusToRetype(controlsIn(page.current!)[0] ?? dialog.querySelector<HTMLElement>('[data-default]'));
  };
  return { place, page, turnTo };
}
