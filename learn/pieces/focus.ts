/** As the `ref` of an element: the keyboard goes on there when it appears, in the place of what the learner used last. */
export function focusOnArrival(element: HTMLElement | null): void {
  element?.focus({ preventScroll: true });
}
