import { clamp } from '../../basics/numbers';

export interface Size {
  width: number;
  height: number;
}

export interface Place {
  left: number;
  top: number;
}

/** Where something lies in the window. */
export type Box = Size & Place;

/** What stays free between the card and the edge of the window. */
const margin = 8;
/** What stays free between the card and its target. */
const gap = 14;
const cornerMargin = 20;

/** Where the card stands beside its target without covering it; without a target, at the lower right. */
export function placeCard(window: Size, card: Size, target: Box | null): Place {
  const corner = {
    left: window.width - card.width - cornerMargin,
    top: window.height - card.height - cornerMargin,
  };
  if (!target) return corner;
  const right = target.left + target.width;
  const besideTop = clamp(target.top, margin, window.height - card.height - margin);
  const alignedLeft = clamp(target.left, margin, window.width - card.width - margin);
  const places = [
    { left: right + gap, top: besideTop },
    { left: target.left - card.width - gap, top: besideTop },
    { left: alignedLeft, top: target.top + target.height + gap },
    { left: alignedLeft, top: target.top - card.height - gap },
  ];
  const fits = ({ left, top }: Place) =>
    left >= margin &&
    top >= margin &&
    left + card.width <= window.width - margin &&
    top + card.height <= window.height - margin;
  const isTargetAtRight = target.left + target.width / 2 > window.width / 2;
  return places.find(fits) ?? (isTargetAtRight ? { ...corner, left: cornerMargin } : corner);
}
