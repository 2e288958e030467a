import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { watchSize } from '../../ui/watch-size';
import { type Box, placeCard } from './placement';

/** What stays free above and below a card that is as high as the window. */
const edges = 24;

/** Puts the card beside a box after every drawing, and when it has grown, as with a font that arrives later. */
export function usePlacement(box: Box | null, isMinimized: boolean) {
  const card = useRef<HTMLElement>(null);
  const place = useRef({ left: 0, top: 0 });
  const put = useEffectEvent(() => {
    const element = card.current;
    if (!element) return;
    const text = element.querySelector('.lesson-text')!;
    // As high as it would be by itself. It is measured without letting go of the height, which would scroll the text back.
    const wanted = element.offsetHeight + text.scrollHeight - text.clientHeight;
    const size = { width: element.offsetWidth, height: Math.min(wanted, innerHeight - edges) };
    const { left, top, height } = placeCard({ width: innerWidth, height: innerHeight }, size, box);
    element.style.maxHeight = `${height}px`;
    const hasMoved = Math.abs(left - place.current.left) >= 1 || Math.abs(top - place.current.top) >= 1;
    if (hasMoved) place.current = { left, top };
    element.style.left = `${place.current.left}px`;
    element.style.top = `${place.current.top}px`;
    if (element.dataset.glides !== undefined) return;
    // A card that has just appeared stands there at once; the browser has to hear of that before it may glide.
    element.getBoundingClientRect();
    element.dataset.glides = '';
  });
  useLayoutEffect(() => put());
  useLayoutEffect(() => (isMinimized ? undefined : watchSize(card.current!, put)), [isMinimized]);
  return card;
}
