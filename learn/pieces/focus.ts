/** As the `ref` of an element: the keyboard goes on there when it appears, in the place of what the learner used last. */
export function focusOnArrival(element: HTMLElement | null): void {
  element?.focus({ preventScroll: true });
}

/** The same for what appears below or above the part of the page in sight. */
export function showOnArrival(element: HTMLElement | null): void {
  focusOnArrival(element);
  scrollOnArrival(element);
}

/** The same for what begins anew: who has gone back to read above it stays there, who is further down starts at the top. */
export function restartOnArrival(element: HTMLElement | null): void {
  focusOnArrival(element);
  if (element && element.getBoundingClientRect().top < 0) element.scrollIntoView();
}

/** As the `ref` of an element: the page moves no further than it takes to see all of it, or its beginning. */
export function scrollOnArrival(element: HTMLElement | null): void {
  if (!element) return;
  const isTall = element.offsetHeight > 0.8 * innerHeight;
  element.scrollIntoView({ block: isTall ? 'start' : 'nearest' });
}
