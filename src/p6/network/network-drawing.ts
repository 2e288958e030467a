import { groupedBy } from '../../basics/grouping';
import { firstIndex } from '../../basics/numbers';
import type { NetworkLayout } from '../../core/layouts/network';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { Point } from '../../panes/gantt/link-routes';
import type { Size } from '../../ui/use-size';
import type { BoxTexts } from './box-texts';
import { type LineWeb, leftEdgeOf, type NetworkLines, type Stretch, turnOf } from './network-lines';
import {
  type CellsInView,
  cellsInView,
  columnPitch,
  cornerOf,
  type NetworkView,
  networkBoxHeight,
  networkColumnGap,
  rowPitch,
} from './network-view';

/** All that a picture of a network depends on, beside the theme. */
export interface NetworkPicture {
  layout: NetworkLayout;
  lines: NetworkLines;
  activities: readonly Activity[];
  boxWidth: number;
  textsOf: (activity: Activity) => BoxTexts;
  selected: string | null;
  /** The activities that are not dimmed; null for all. */
  bright: ReadonlySet<string> | null;
  view: NetworkView;
  size: Size;
  /** The line that is being drawn from one box to another, in the pane. */
  newLink: { from: Point; to: Point } | null;
}

/** What is drawn with: a canvas in the pixels of the screen, and the colours of the theme. */
interface Pen {
  canvas: CanvasRenderingContext2D;
  ratio: number;
  colorOf: (property: string) => string;
  font: string;
}

/** Draws what is in view of a network. */
export function drawNetwork(element: HTMLCanvasElement, picture: NetworkPicture): void {
  const canvas = element.getContext('2d');
  if (!canvas) return;
  const { view, size, boxWidth, lines, newLink } = picture;
  const ratio = devicePixelRatio;
  // This clears it, too.
  element.width = Math.round(size.width * ratio);
  element.height = Math.round(size.height * ratio);
  const style = getComputedStyle(element);
  const pen = { canvas, ratio, colorOf: (name: string) => style.getPropertyValue(name), font: style.fontFamily };
  const cells = cellsInView(boxWidth, view, size);
  drawLines(pen, lines.others, '--logic-link', cells, picture);
  drawLines(pen, lines.critical, '--network-critical', cells, picture);
  drawBoxes(pen, cells, picture);
  if (newLink) drawNewLink(pen, newLink);
}

function drawLines(
  { canvas, ratio, colorOf }: Pen,
  web: LineWeb,
  color: string,
  cells: CellsInView,
  { view, boxWidth }: NetworkPicture,
): void {
  canvas.lineWidth = (ratio * view.zoom) / Math.max(0.5, view.zoom);
  canvas.lineCap = 'square';
  canvas.strokeStyle = colorOf(color);
  // A line of one pixel is sharp only in the middle of that pixel.
  const middle = Math.round(canvas.lineWidth) % 2 === 0 ? 0 : 0.5;
  const onScreen = (offset: number, length: number) => Math.round(ratio * (offset + length * view.zoom)) + middle;
  canvas.beginPath();
  eachLine(web, cells, boxWidth, (fromX, fromY, toX, toY) => {
    canvas.moveTo(onScreen(view.x, fromX), onScreen(view.y, fromY));
    canvas.lineTo(onScreen(view.x, toX), onScreen(view.y, toY));
  });
  canvas.stroke();
}

/** Draws the lines within some cells, at a zoom of 1. */
export function eachLine(
  { alongRows, alongGaps }: LineWeb,
  { firstCol, lastCol, firstRow, lastRow }: CellsInView,
  boxWidth: number,
  draw: (fromX: number, fromY: number, toX: number, toY: number) => void,
): void {
  const markX = (mark: number) => {
    const inColumn = [0, boxWidth, boxWidth + networkColumnGap / 2][mark % 3];
    return Math.floor(mark / 3) * columnPitch(boxWidth) + inColumn;
  };
  const rowY = (row: number) => row * rowPitch + networkBoxHeight / 2;
  alongRows.slice(firstRow, lastRow + 1).forEach((strand, place) => {
    const y = rowY(firstRow + place);
    for (const { from, to } of within(strand, leftEdgeOf(firstCol), turnOf(lastCol)))
      draw(markX(from), y, markX(to), y);
  });
  alongGaps.slice(firstCol, lastCol + 1).forEach((strand, place) => {
    const x = markX(turnOf(firstCol + place));
    for (const { from, to } of within(strand, firstRow, lastRow)) draw(x, rowY(from), x, rowY(to));
  });
}

/** The stretches that reach into a part of their strand, cut to a little more than that part. */
function within(strand: readonly Stretch[], first: number, last: number): Stretch[] {
  const start = firstIndex(strand, ({ to }) => to >= first);
  const end = firstIndex(strand, ({ from }) => from > last);
  return strand
    .slice(start, end)
    .map(({ from, to }) => ({ from: Math.max(from, first - 3), to: Math.min(to, last + 3) }));
}

/** Below this zoom nobody could read a text. */
const leastForTexts = 0.35;

function drawBoxes(pen: Pen, cells: CellsInView, picture: NetworkPicture): void {
  const { canvas, ratio, colorOf } = pen;
  const { boxWidth, selected, bright, view } = picture;
  const scale = ratio * view.zoom;
  canvas.setTransform(scale, 0, 0, scale, ratio * view.x, ratio * view.y);
  const drawn = boxesIn(picture, cells);
  for (const [isDim, boxes] of groupedBy(drawn, ({ activity }) => bright?.has(activity.id) === false)) {
    canvas.globalAlpha = isDim ? 0.35 : 1;
    for (const [color, alike] of groupedBy(boxes, ({ activity }) => colorOfStatus(activity)))
      drawFrames(pen, alike, picture, colorOf(color));
    if (view.zoom > leastForTexts) drawTexts(pen, boxes, picture);
  }
  canvas.globalAlpha = 1;
  const chosen = drawn.find(({ activity }) => activity.id === selected);
  if (!chosen) return;
  canvas.strokeStyle = colorOf('--network-selected');
  canvas.lineWidth = Math.max(3, 2 / view.zoom);
  canvas.beginPath();
  canvas.roundRect(chosen.x, chosen.y, boxWidth, networkBoxHeight, cornerRadius);
  canvas.stroke();
}

interface DrawnBox extends Point {
  activity: Activity;
}

/** The boxes of some cells, at a zoom of 1. */
export function boxesIn(
  { layout, activities, boxWidth }: Pick<NetworkPicture, 'layout' | 'activities' | 'boxWidth'>,
  { firstCol, lastCol, firstRow, lastRow }: CellsInView,
): DrawnBox[] {
  return layout.columns.slice(firstCol, lastCol + 1).flatMap((column) =>
    column.slice(firstRow, lastRow + 1).flatMap((box): DrawnBox | [] => {
      const activity = findActivity(activities, box.id);
      return activity ? { ...cornerOf(box, boxWidth), activity } : [];
    }),
  );
}

export function colorOfStatus({ status, critical }: Activity): string {
  if (status === 'complete') return '--network-done';
  return critical ? '--network-critical' : '--network-open';
}

export const cornerRadius = 4;

/** Boxes of one colour, as one path. */
function drawFrames(
  { canvas, colorOf }: Pen,
  boxes: readonly DrawnBox[],
  { boxWidth, view }: NetworkPicture,
  color: string,
): void {
  canvas.beginPath();
  for (const { x, y } of boxes) canvas.roundRect(x, y, boxWidth, networkBoxHeight, cornerRadius);
  canvas.fillStyle = colorOf('--surface');
  canvas.fill();
  canvas.strokeStyle = color;
  // However small the boxes are, the colours of their frames can be told apart.
  canvas.lineWidth = Math.max(1.5, 1 / view.zoom);
  canvas.stroke();
  canvas.beginPath();
  for (const { x, y } of boxes) canvas.roundRect(x, y, boxWidth, 4, [cornerRadius, cornerRadius, 0, 0]);
  canvas.fillStyle = color;
  canvas.fill();
}

/** The baselines of the three lines, from the top of a box. */
export const baselines = [17, 31, 46];
export const textMargin = 6;
/** A text that does not fit is squeezed, but its letters never take less than this on average, in pixels. */
const narrowestLetter = 4.2;

function drawTexts({ canvas, colorOf, font }: Pen, boxes: readonly DrawnBox[], picture: NetworkPicture): void {
  const { textsOf, boxWidth } = picture;
  const room = boxWidth - 2 * textMargin;
  baselines.forEach((baseline, line) => {
    canvas.font = `${line === 0 ? '600 ' : ''}11px ${font}`;
    canvas.fillStyle = colorOf(line === 2 ? '--muted' : '--ink');
    for (const { x, y, activity } of boxes) {
      canvas.fillText(textWithin(room, textsOf(activity)[line]), x + textMargin, y + baseline, room);
    }
  });
}

/** As much of a text as can be read when it is squeezed into some room. */
export function textWithin(room: number, text: string): string {
  const mostLetters = Math.floor(room / narrowestLetter);
  return text.length > mostLetters ? `${text.slice(0, mostLetters - 1)}…` : text;
}

function drawNewLink({ canvas, ratio, colorOf }: Pen, { from, to }: { from: Point; to: Point }): void {
  canvas.setTransform(ratio, 0, 0, ratio, 0, 0);
  canvas.strokeStyle = colorOf('--accent');
  canvas.lineWidth = 2;
  canvas.setLineDash([5, 4]);
  canvas.beginPath();
  canvas.moveTo(from.x, from.y);
  canvas.lineTo(to.x, to.y);
  canvas.stroke();
}
