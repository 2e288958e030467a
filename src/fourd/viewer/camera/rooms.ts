import type { Vector2 } from 'three';

export interface Size {
  width: number;
  height: number;
}

/** A part of the view, in shares of its width and height. */
export interface Room extends Size {
  left: number;
  top: number;
}

export const wholeView: Room = { left: 0, top: 0, width: 1, height: 1 };

/** A part of the view that is free but for its lower right corner. */
export interface FreePart extends Room {
  covered: Size;
}

/** The model and what covers the corner are kept apart by a line through the tip of that. It can have so many slopes. */
const slopes = 13;

/** Half the width that a mere line is taken to have. */
const leastHalf = 1e-6;

/**
 * The room in a part of the view, in which things with this silhouette are seen largest. Its points lie around the silhouette's
 * own middle, to the right and downwards; `aspect` is the width of the view for a height of 1. `scale` tells how large.
 */
export function roomIn(part: FreePart, silhouette: readonly Vector2[], aspect: number): { room: Room; scale: number } {
  const [left, top, width, height] = [part.left * aspect, part.top, part.width * aspect, part.height];
  const free = { x: width - part.covered.width * aspect, y: height - part.covered.height };
  const half = { x: leastHalf, y: leastHalf };
  for (const { x, y } of silhouette) {
    half.x = Math.max(half.x, Math.abs(x));
    half.y = Math.max(half.y, Math.abs(y));
  }
  const most = Math.min(width / half.x, height / half.y) / 2;
  let best = { scale: 0, x: 0, y: 0, shift: 0 };
  for (let step = 0; step < slopes; step++) {
    // None is quite upright or level, which would leave the other direction open.
    const angle = ((Math.PI / 2) * (step + 0.5)) / slopes;
    const [right, down] = [Math.cos(angle), Math.sin(angle)];
    const reach = silhouette.reduce((farthest, { x, y }) => Math.max(farthest, right * x + down * y), 0);
    const tip = right * free.x + down * free.y;
    const scale = Math.min(most, tip / (right * half.x + down * half.y + reach));
    // From the middle of the part, it gives way to the line, but no further than to the edges.
    const [left, top, line] = [scale * half.x, scale * half.y, tip - scale * reach];
    const excess = Math.max(0, (right * width + down * height) / 2 - line);
    let [x, y] = [width / 2 - excess * right, height / 2 - excess * down];
    if (x < left) [x, y] = [left, (line - right * left) / down];
    else if (y < top) [x, y] = [(line - down * top) / right, top];
    const shift = Math.hypot(x - width / 2, y - height / 2);
    const gain = scale - best.scale;
    if (gain > 0 || (gain === 0 && shift < best.shift)) best = { scale, x, y, shift };
  }
  const [x, y] = [best.scale * half.x, best.scale * half.y];
  return {
    room: { left: (left + best.x - x) / aspect, top: top + best.y - y, width: (2 * x) / aspect, height: 2 * y },
    scale: best.scale,
  };
}
