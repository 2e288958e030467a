/** As the `ref` of an element: the keyboard goes on there when it appears, in the place of what the learner used last. */
export function focusOnArrival(element: HTMLElement | null): void {
  element?.focus({ preventScroll: true });
}

/** The same for what appears below or above the part of the page in sight, which moves no further than it must. */
export function showOnArrival(element: HTMLElement | null): void {
  focusOnArrival(element);
  element?.scrollIntoView({ block: 'nearest' });
}
