import { C } from '../../pieces/colors';
import { type Align, bar, monoFont, type Point, startOf, tx } from './drawing';

/** Where a text may stand, as `tx` takes it. */
type Place = [x: number, y: number, align?: Align];

interface Box {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

interface Labels {
  /** Keeps the labels that follow off a line. */
  avoid: (...points: Point[]) => void;
  /**
   * Writes the first of some texts at the first of some places where it fits into the chart and touches nothing. Longer
   * texts come first. Without a fit it writes none, and says so.
   */
  put: (texts: string | string[], places: Place[], col?: string, font?: string) => boolean;
}

/** The labels of a chart whose values can bring anything anywhere. The most important are put first. */
export function labelsOf(g: CanvasRenderingContext2D, w: number, ht: number): Labels {
  const taken: Box[] = [];
  const isFree = (box: Box) =>
    box.right <= w - 2 && box.top >= 2 && box.bottom <= ht - 1 && !taken.some((one) => meet(one, box));

  return {
    avoid(...points) {
      for (let end = 1; end < points.length; end++) taken.push(...beads(points[end - 1], points[end]));
    },
    put(texts, places, col = C.ink, font = monoFont(11)) {
      for (const text of [texts].flat()) {
        for (const place of places) {
          const box = boxOf(g, text, place, font);
          if (!isFree(box)) continue;
          taken.push(box);
          tx(g, text, place[0], place[1], col, font, place[2]);
          return true;
        }
      }
      return false;
    },
  };
}

interface LegendEntry {
  text: string;
  col: string;
}

/** Explains colours from left to right, in as many rows as that takes. */
export function legend(
  g: CanvasRenderingContext2D,
  entries: LegendEntry[],
  { left, right, y }: { left: number; right: number; y: number },
): void {
  const rowHeight = 14;
  let x = left;
  let row = 0;
  g.font = monoFont(11);
  for (const { text, col } of entries) {
    const width = 13 + g.measureText(text).width;
    if (x > left && x + width > right) {
      x = left;
      row++;
    }
    bar(g, x, y + row * rowHeight - 8, 9, 9, col);
    tx(g, text, x + 13, y + row * rowHeight, C.ink);
    x += width + 14;
  }
}

function boxOf(g: CanvasRenderingContext2D, text: string, [x, y, align = 'left']: Place, font: string): Box {
  g.font = font;
  const { width, actualBoundingBoxAscent: ascent, actualBoundingBoxDescent: descent } = g.measureText(text);
  const left = startOf(g, text, x, align);
  return { left: left - 2, right: left + width + 2, top: y - ascent - 1, bottom: y + descent + 1 };
}

/** A line as small boxes along it. */
function beads([x1, y1]: Point, [x2, y2]: Point): Box[] {
  const steps = Math.ceil(Math.hypot(x2 - x1, y2 - y1) / 4) || 1;
  return Array.from({ length: steps + 1 }, (_, step) => {
    const x = x1 + ((x2 - x1) * step) / steps;
    const y = y1 + ((y2 - y1) * step) / steps;
    return { left: x - 1, right: x + 1, top: y - 1, bottom: y + 1 };
  });
}

function meet(one: Box, other: Box): boolean {
  return one.left < other.right && other.left < one.right && one.top < other.bottom && other.top < one.bottom;
}
