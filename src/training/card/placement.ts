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
/** A card whose text scrolls can be read down to this height. */
const leastHeight = 190;

/**
 * Where the card stands beside its target without covering it; without a target, at the lower right. Where no side has room
 * for all of it, it gets lower, and only where that is not enough it covers as little as it can.
 */
export function placeCard(window: Size, card: Size, target: Box | null): Box {
  const { width } = card;
  const atCorner = (left: number, top: number): Box => ({ ...card, left, top });
  const near = Math.min(cornerMargin, (window.width - width) / 2);
  const far = window.width - width - near;
  const low = window.height - card.height - cornerMargin;
  if (!target) return atCorner(far, low);
  const right = target.left + target.width;
  const bottom = target.top + target.height;
  const besideTop = clamp(target.top, margin, window.height - card.height - margin);
  const alignedLeft = clamp(target.left, margin, window.width - width - margin);
  const places: Box[] = [
    { ...card, left: right + gap, top: besideTop },
    { ...card, left: target.left - width - gap, top: besideTop },
    { ...card, left: alignedLeft, top: bottom + gap },
    { ...card, left: alignedLeft, top: target.top - card.height - gap },
  ];
  const fits = ({ left, top, height }: Box) =>
    left >= margin && top >= margin && left + width <= window.width - margin && top + height <= window.height - margin;
  const place = places.find(fits);
  if (place) return place;
  const above = target.top - gap - margin;
  const below = window.height - margin - bottom - gap;
  const height = Math.max(above, below);
  if (height >= leastHeight) return { left: alignedLeft, top: below >= above ? bottom + gap : margin, width, height };
  // In dialogs, the buttons are at the right.
  const corners = [atCorner(near, low), atCorner(far, low), atCorner(near, near), atCorner(far, near)];
  return corners.reduce((best, corner) => (covered(corner, target) < covered(best, target) ? corner : best));
}

/** The area that two boxes have in common. */
function covered(one: Box, other: Box): number {
  const common = (start: number, length: number, otherStart: number, otherLength: number) =>
    Math.max(0, Math.min(start + length, otherStart + otherLength) - Math.max(start, otherStart));
  return common(one.left, one.width, other.left, other.width) * common(one.top, one.height, other.top, other.height);
}
