import { type RefObject, useLayoutEffect } from 'react';
import { sum } from '../../basics/numbers';
import { pixelsWithText } from '../text-size';

/**
 * Gives the first columns of a table, which stay, what the others leave of its frame, so that none of these is cut at the
 * edge: half a figure reads as another one. Their least widths are in pixels at the standard text size; without any, it is
 * the first column alone that stays.
 */
export function useWholeColumns(frame: RefObject<HTMLElement | null> | null, leastWidths: readonly number[]): void {
  const staying = leastWidths.length || 1;
  const leastWidth = sum(leastWidths) || leastNameWidth;
  useLayoutEffect(() => {
    const scrolled = frame?.current;
    if (!scrolled) return;
    const heads = () => [...scrolled.querySelectorAll('th')].slice(staying);
    const fit = () => fitColumns(scrolled, heads(), pixelsWithText(leastWidth, scrolled));
    const observer = new ResizeObserver(fit);
    observer.observe(scrolled);
    for (const head of heads()) observer.observe(head);
    scrolled.addEventListener('scroll', fit);
    return () => {
      observer.disconnect();
      scrolled.removeEventListener('scroll', fit);
    };
  }, [frame, staying, leastWidth]);
}

function fitColumns(frame: HTMLElement, heads: readonly HTMLElement[], leastWidth: number): void {
  const widths = heads.map((head) => head.getBoundingClientRect().width);
  const room = frame.clientWidth - leastWidth;
  let first = 0;
  for (let passed = 0; passed + widths[first] / 2 < frame.scrollLeft; first++) passed += widths[first];
  let end = first;
  let shown = 0;
  while (shown + widths[end] <= room) shown += widths[end++];
  const isWhole = first === 0 && end === widths.length;
  frame.style.setProperty('--name-width', isWhole ? '' : `${frame.clientWidth - shown}px`);
  frame.toggleAttribute('data-continues', end < widths.length);
}

const leastNameWidth = 104;
