import type { Area, Point } from '../../panes/gantt/link-routes';

/** Lines of one colour as SVG paths within an area. */
export interface LinePaths {
  lines: string;
  arrowheads: string;
}

/**
 * Draws lines into an area, run by run. Many links end in one task or only pass by, so what lies outside is left out and
 * what lies on the very same pixels is drawn once: a path never gets longer than the area has room for.
 */
export function linePen({ left, top, width, height }: Area) {
  const runs = new Set<string>();
  const tips = new Set<string>();
  // The middle of a pixel, so that a thin line fills it.
  const pixel = (offset: number) => Math.floor(offset) + 0.5;
  const runAcross = (from: number, to: number, y: number) => {
    const start = Math.max(-1, Math.min(from, to));
    const end = Math.min(width + 1, Math.max(from, to));
    if (start <= end && y > -1 && y < height + 1) runs.add(`M${start} ${y}H${end}`);
  };
  const runDown = (from: number, to: number, x: number) => {
    const start = Math.max(-1, Math.min(from, to));
    const end = Math.min(height + 1, Math.max(from, to));
    if (start <= end && x > -1 && x < width + 1) runs.add(`M${x} ${start}V${end}`);
  };
  return {
    draw: (from: Point, turns: readonly number[]) => {
      let x = pixel(from.x - left);
      let y = pixel(from.y - top);
      let direction = '';
      for (let turn = 0; turn < turns.length; turn++) {
        if (turn % 2 === 0) {
          const next = pixel(turns[turn] - left);
          runAcross(x, next, y);
          direction = next > x ? arrowhead.right : arrowhead.left;
          x = next;
        } else {
          const next = pixel(turns[turn] - top);
          runDown(y, next, x);
          direction = next > y ? arrowhead.down : arrowhead.up;
          y = next;
        }
      }
      if (x > -9 && x < width + 9 && y > -9 && y < height + 9) tips.add(`M${x} ${y}${direction}`);
    },
    paths: (): LinePaths => ({ lines: [...runs].join(''), arrowheads: [...tips].join('') }),
  };
}

/** By the way that it points, drawn from the tip back to it. */
const arrowhead = { right: 'l-5 -3.5v7z', left: 'l5 -3.5v7z', down: 'l-3.5 -5h7z', up: 'l-3.5 5h7z' };
