import { flushSync } from 'react-dom';

/** The controls in a part of the page at which Tab stops, in their order. */
export function controlsIn(part: Element): HTMLElement[] {
  const all = part.querySelectorAll<HTMLElement>('button, input, select, textarea, summary, a[href], [tabindex]');
  return [...all].filter((control) => control.tabIndex >= 0 && !control.matches(':disabled') && isTabStop(control));
}

/** Where Tab leads from the last control of a part of the page. */
export function controlAfter(part: Element): HTMLElement | undefined {
  const around = part.closest('[role="dialog"]') ?? document.body;
  // What lies inside the part has a further flag.
  return controlsIn(around).find((one) => part.compareDocumentPosition(one) === Node.DOCUMENT_POSITION_FOLLOWING);
}

/** On a press of Tab: goes round within a part of the page, and through what is marked `data-over-all`. */
export function keepFocusIn(part: HTMLElement, event: KeyboardEvent): void {
  const overAll = document.querySelectorAll('[data-over-all]');
  const parts = [part, ...overAll].map(controlsIn).filter((controls) => controls.length > 0);
  const [entry, exit, way] = event.shiftKey ? [-1, 0, -1] : [0, -1, 1];
  const focused = document.activeElement;
  const place = parts.findIndex((controls) => focused === controls.at(exit));
  if (place < 0 && focused !== part && focused !== document.body) return;
  event.preventDefault();
  const next = place < 0 ? parts[0] : parts.at((place + way) % parts.length);
  next?.at(entry)?.focus();
}

/** Makes a change that may take away or disable the control with the focus; the nearest one left then gets it. */
export function keepingFocus(change: () => void): void {
  const focused = document.activeElement as HTMLElement;
  const controls = controlsIn(document.body);
  const place = controls.indexOf(focused);
  const around: Element[] = [];
  for (let part = focused.parentElement; part; part = part.parentElement) around.push(part);
  flushSync(change);
  const isLeft = (control: HTMLElement) => control.isConnected && !control.matches(':disabled');
  // A dialog that has closed by the change has given the focus back already.
  const isTaken = document.activeElement !== document.body && document.activeElement !== focused;
  if (place < 0 || isLeft(focused) || isTaken) return;
  const left = [...controls.slice(place), ...controls.slice(0, place).reverse()].filter(isLeft);
  const nearest = around.map((part) => left.find((control) => part.contains(control)));
  nearest.find((control) => control)?.focus();
}

/** Gives the focus to what has come into the place of the control that had it. Any other control keeps it. */
export function takeFreeFocus(part: HTMLElement | null): void {
  if (document.activeElement !== document.body) return;
  // In a window that has just opened, a frame around what nobody has touched would look like a fault.
  const isUntouched = navigator.userActivation?.hasBeenActive === false;
  part?.focus({ preventScroll: true, ...(isUntouched && { focusVisible: false }) });
}

/** Puts the focus on a control. The next key replaces the text of a field. */
export function focusToRetype(control: HTMLElement | null | undefined): void {
  control?.focus();
  if (control instanceof HTMLInputElement) control.select();
}

/** Of a group of radio buttons, Tab stops only at the chosen one. */
function isTabStop(control: HTMLElement): boolean {
  return (
    control.checkVisibility({ visibilityProperty: true }) &&
    !control.matches('[type="radio"]:not(:checked, :indeterminate)')
  );
}
