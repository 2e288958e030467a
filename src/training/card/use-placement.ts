import { useLayoutEffect, useRef } from 'react';
import { type Box, placeCard } from './placement';

/** Puts the card beside a box after every drawing. */
export function usePlacement(box: Box | null) {
  const card = useRef<HTMLElement>(null);
  const place = useRef({ left: 0, top: 0 });
  useLayoutEffect(() => {
    const element = card.current;
    if (!element) return;
    const size = { width: element.offsetWidth, height: element.offsetHeight };
    const { left, top } = placeCard({ width: innerWidth, height: innerHeight }, size, box);
    if (Math.abs(left - place.current.left) >= 1 || Math.abs(top - place.current.top) >= 1)
      place.current = { left, top };
    element.style.left = `${place.current.left}px`;
    element.style.top = `${place.current.top}px`;
    if (element.dataset.glides !== undefined) return;
    // A card that has just appeared stands there at once; the browser has to hear of that before it may glide.
    element.getBoundingClientRect();
    element.dataset.glides = '';
  });
  return card;
}
