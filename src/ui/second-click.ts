/**
 * For clicks that take away what was clicked, such as a dialog or a page: the second half of a double click is not meant for
 * what comes to lie under the pointer.
 */
export function swallowSecondClick(): void {
  const listening = new AbortController();
  const swallow = (event: MouseEvent) => {
    if (event.detail < 2) return listening.abort();
    event.preventDefault();
    event.stopPropagation();
  };
  for (const type of ['mousedown', 'click', 'dblclick'] as const) {
    window.addEventListener(type, swallow, { signal: listening.signal, capture: true });
  }
}
