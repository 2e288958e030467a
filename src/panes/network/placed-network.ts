import { firstIndex, firstPlace } from '../../basics/numbers';
import { bendOf, type LineWeb } from '../../core/layouts/line-web';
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
  /** The marks at which a line meets a box. */
  edges: ReadonlySet<number>;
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
const bendRadius = 4;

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
  const edges = new Set(ways.marks.columns.flatMap((mark) => [mark, mark + 1]));
  return { layout, ways, form, lefts, tops, xs, ys, edges };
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
interface LinePen {
  line: (fromX: number, fromY: number, toX: number, toY: number) => void;
  /** Around a corner, from a line at one side of it to one above or below. */
  bend: (x: number, y: number, toSide: number, toLine: number) => void;
  /** The end of a line, at the left edge of a box. */
  tip?: (x: number, y: number) => void;
}

/** Draws the lines within an area, cut a little outside of it. */
export function drawLines({ xs, ys, edges }: PlacedNetwork, web: LineWeb, area: Area, pen: LinePen): void {
  const { left, top, width, height } = area;
  const columns = { from: left - outside, to: left + width + outside };
  const rows = { from: top - outside, to: top + height + outside };
  eachMark(ys, rows, (y, height) => {
    eachStretch(web.across(height), xs, columns, (from, to) => {
      const start = xs[from] + (edges.has(from) ? 0 : bendRadius);
      const end = xs[to] - (edges.has(to) ? 0 : bendRadius);
      pen.line(Math.max(columns.from, start), y, Math.min(columns.to, end), y);
      if (edges.has(to)) pen.tip?.(xs[to], y);
    });
  });
  eachMark(xs, columns, (x, track) => {
    eachStretch(web.down(track), ys, rows, (from, to) => {
      pen.line(x, Math.max(rows.from, ys[from] + bendRadius), x, Math.min(rows.to, ys[to] - bendRadius));
    });
    const bends = web.bends(track);
    for (let place = firstPlace(bends.length, (at) => ys[bendOf(bends[at]).height] >= rows.from); ; place++) {
      const { height, isToRight, isDownwards } = bendOf(bends[place]);
      if (!(ys[height] <= rows.to)) break;
      pen.bend(x, ys[height], isToRight ? bendRadius : -bendRadius, isDownwards ? bendRadius : -bendRadius);
    }
  });
}

/** Enough to hide an arrowhead, in pixels. */
const outside = 10;

interface Range {
  from: number;
  to: number;
}

function eachMark(places: readonly number[], { from, to }: Range, visit: (place: number, mark: number) => void): void {
  for (let mark = firstIndex(places, (place) => place >= from); places[mark] <= to; mark++) visit(places[mark], mark);
}

/** The stretches of a strand that reach into a range. */
function eachStretch(
  strand: readonly number[],
  places: readonly number[],
  { from, to }: Range,
  visit: (from: number, to: number) => void,
): void {
  const first = firstPlace(strand.length / 2, (stretch) => places[strand[2 * stretch + 1]] >= from);
  for (let at = 2 * first; places[strand[at]] <= to; at += 2) visit(strand[at], strand[at + 1]);
}
