import { type RefObject, useLayoutEffect } from 'react';

/**
 * Gives the first column of a table what the others leave of its frame, so that none of them is cut at the edge: half a
 * figure reads as another one.
 */
export function useWholeColumns(frame: RefObject<HTMLElement | null> | null): void {
  useLayoutEffect(() => {
    const scrolled = frame?.current;
    if (!scrolled) return;
    const fit = () => fitColumns(scrolled);
    const observer = new ResizeObserver(fit);
    observer.observe(scrolled);
    for (const head of scrolled.querySelectorAll('th:not(:first-child)')) observer.observe(head);
    scrolled.addEventListener('scroll', fit);
    return () => {
      observer.disconnect();
      scrolled.removeEventListener('scroll', fit);
    };
  }, [frame]);
}

function fitColumns(frame: HTMLElement): void {
  const [name, ...others] = frame.querySelectorAll('th');
  const widths = others.map((head) => head.getBoundingClientRect().width);
  const room = frame.clientWidth - leastNameWidth * Number.parseFloat(getComputedStyle(name).fontSize);
  let first = 0;
  for (let passed = 0; passed + widths[first] / 2 < frame.scrollLeft; first++) passed += widths[first];
  let end = first;
  let shown = 0;
  while (shown + widths[end] <= room) shown += widths[end++];
  const isWhole = first === 0 && end === widths.length;
  frame.style.setProperty('--name-width', isWhole ? '' : `${frame.clientWidth - shown}px`);
  frame.toggleAttribute('data-continues', end < widths.length);
}

/** In the size of its letters. */
const leastNameWidth = 8;
