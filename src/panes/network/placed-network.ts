import { firstIndex } from '../../basics/numbers';
import type { LineWeb, Stretch } from '../../core/layouts/line-web';
import type { NetworkBox, NetworkLayout } from '../../core/layouts/network';
import type { NetworkWays } from '../../core/layouts/network-ways';
import type { Area, Point } from '../gantt/link-routes';

/** The lengths of a network of boxes, in pixels. */
export interface NetworkForm {
  boxWidth: number;
  boxHeight: number;
  /** Both grow where many lines pass. */
  columnGap: number;
  rowGap: number;
  /** To the left of the first boxes and above them. */
  margin: number;
}

/** A network with the place of everything in it, in pixels. */
export interface PlacedNetwork {
  layout: NetworkLayout;
  ways: NetworkWays;
  form: NetworkForm;
  /** The left edges of the columns, and where a further one would stand. */
  lefts: readonly number[];
  /** The same of the upper edges of the rows. */
  tops: readonly number[];
  /** By the marks of the lines. */
  xs: readonly number[];
  ys: readonly number[];
}

/** From one line to the next, while there are not hundreds of them. */
const usualSpacing = 6;
const leastSpacing = 3;
const pleasantWidth = 600;
/** Beside the boxes, for arrowheads and so that lines can be told from frames. */
const clearance = 11;
/** How much higher than the middle of a box lines arrive beside one that leaves the box before it. */
const upperHeight = 10;
/** How wide a line turns. */
export const bendRadius = 4;

export function placeNetwork(layout: NetworkLayout, ways: NetworkWays, form: NetworkForm): PlacedNetwork {
  const { tracks, lanes } = ways.marks;
  const { boxWidth, boxHeight, columnGap, rowGap, margin } = form;
  const xs: number[] = [];
  const ys: number[] = [];
  const lefts: number[] = [];
  const tops: number[] = [];
  let x = margin;
  tracks.forEach((count, col) => {
    const isBetween = col > 0 && col < layout.cols;
    const gap = gapFor(count, isBetween ? columnGap : 0, clearance);
    addSpread(xs, count, x + gap / 2);
    x += gap;
    lefts.push(x);
    if (col === layout.cols) return;
    xs.push(x, x + boxWidth);
    x += boxWidth;
  });
  let y = margin;
  lanes.forEach((count, row) => {
    tops.push(y);
    y += boxHeight;
    ys.push(y - boxHeight / 2 - upperHeight, y - boxHeight / 2);
    const gap = gapFor(count, row < layout.rows - 1 ? rowGap : 0, usualSpacing);
    addSpread(ys, count, y + gap / 2);
    y += gap;
  });
  tops.push(y);
  return { layout, ways, form, lefts, tops, xs, ys };
}

const spacingOf = (count: number) => Math.max(leastSpacing, Math.min(usualSpacing, pleasantWidth / count));

function gapFor(count: number, least: number, clear: number): number {
  return count === 0 ? least : Math.max(least, Math.ceil(2 * clear + (count - 1) * spacingOf(count)));
}

/** Adds the places of some lines side by side. */
function addSpread(places: number[], count: number, middle: number): void {
  const spacing = spacingOf(count);
  for (let line = 0; line < count; line++) places.push(middle + (line - (count - 1) / 2) * spacing);
}

/** The upper left corner of a box. */
export function cornerOf({ lefts, tops }: PlacedNetwork, { col, row }: Pick<NetworkBox, 'col' | 'row'>): Point {
  return { x: lefts[col], y: tops[row] };
}

export function boxAt({ layout, form, lefts, tops }: PlacedNetwork, { x, y }: Point): NetworkBox | undefined {
  const col = firstIndex(lefts, (left) => left > x) - 1;
  const row = firstIndex(tops, (top) => top > y) - 1;
  const box = layout.columns[col]?.[row];
  return box && x <= lefts[col] + form.boxWidth && y <= tops[row] + form.boxHeight ? box : undefined;
}

/** The boxes that reach into an area. */
export function boxesIn({ layout, form, lefts, tops }: PlacedNetwork, area: Area): NetworkBox[] {
  const reached = (starts: readonly number[], size: number, from: number, length: number) =>
    [
      firstIndex(starts, (start) => start + size > from),
      firstIndex(starts, (start) => start >= from + length),
    ] as const;
  const rows = reached(tops, form.boxHeight, area.top, area.height);
  return layout.columns
    .slice(...reached(lefts, form.boxWidth, area.left, area.width))
    .flatMap((column) => column.slice(...rows));
}

/** What draws the pieces of lines. */
export interface LinePen {
  line: (fromX: number, fromY: number, toX: number, toY: number) => void;
  /** Around a corner, from a line at one side of it to one above or below. */
  bend: (x: number, y: number, toSide: number, toLine: number) => void;
  /** The end of a line, at the left edge of a box. */
  tip?: (x: number, y: number) => void;
}

/** Draws the lines within an area, cut a little outside of it. */
export function drawLines({ xs, ys, ways }: PlacedNetwork, web: LineWeb, area: Area, pen: LinePen): void {
  const { left, top, width, height } = area;
  const columns = { from: left - outside, to: left + width + outside };
  const rows = { from: top - outside, to: top + height + outside };
  const edges = new Set(ways.marks.columns.flatMap((mark) => [mark, mark + 1]));
  for (const mark of marksIn(ys, rows)) {
    for (const { from, to } of stretchesIn(web.across[mark], xs, columns)) {
      const [isFromBox, isToBox] = [edges.has(from), edges.has(to)];
      const start = xs[from] + (isFromBox ? 0 : bendRadius);
      const end = xs[to] - (isToBox ? 0 : bendRadius);
      pen.line(Math.max(columns.from, start), ys[mark], Math.min(columns.to, end), ys[mark]);
      if (isToBox) pen.tip?.(xs[to], ys[mark]);
    }
  }
  for (const mark of marksIn(xs, columns)) {
    for (const { from, to } of stretchesIn(web.down[mark], ys, rows)) {
      const [start, end] = [ys[from] + bendRadius, ys[to] - bendRadius];
      pen.line(xs[mark], Math.max(rows.from, start), xs[mark], Math.min(rows.to, end));
    }
    const bends = web.bends[mark];
    for (let place = firstIndex(bends, ({ at }) => ys[at] >= rows.from); place < bends.length; place++) {
      const { at, isToRight, isDownwards } = bends[place];
      if (ys[at] > rows.to) break;
      pen.bend(xs[mark], ys[at], isToRight ? bendRadius : -bendRadius, isDownwards ? bendRadius : -bendRadius);
    }
  }
}

/** Enough to hide an arrowhead, in pixels. */
const outside = 10;

interface Range {
  from: number;
  to: number;
}

function* marksIn(places: readonly number[], { from, to }: Range): Iterable<number> {
  for (let mark = firstIndex(places, (place) => place >= from); places[mark] <= to; mark++) yield mark;
}

function stretchesIn(strand: readonly Stretch[], places: readonly number[], { from, to }: Range): readonly Stretch[] {
  const first = firstIndex(strand, (stretch) => places[stretch.to] >= from);
  return strand.slice(
    first,
    firstIndex(strand, (stretch) => places[stretch.from] > to),
  );
}
