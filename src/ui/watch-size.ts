import { flushSync } from 'react-dom';

/** What is measured, each with the function that does it. */
const watched = new Map<Element, () => void>();

/** Measures an element now and whenever it has another size, until the result is called. */
export function watchSize(element: Element, measure: () => void): () => void {
  measure();
  const observer = new ResizeObserver(measure);
  observer.observe(element);
  watched.set(element, measure);
  return () => {
    observer.disconnect();
    watched.delete(element);
  };
}

/** Measures all again at once, for when nobody waits until the browser does: before a print. */
export function measureAll(): void {
  // What lies within another gets its place from it.
  const outermostFirst = [...watched].sort(([one], [other]) =>
    one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1,
  );
  for (const [, measure] of outermostFirst) flushSync(measure);
}
