import { groupedBy } from '../../basics/grouping';
import type { LineWeb } from '../../core/layouts/line-web';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { Area, Point } from '../../panes/gantt/link-routes';
import { boxesIn, cornerOf, drawLines, type PlacedNetwork } from '../../panes/network/placed-network';
import type { Size } from '../../ui/use-size';
import type { BoxTexts } from './box-texts';
import { areaInView, type NetworkView, networkBoxHeight } from './network-view';

/** All that a picture of a network depends on, beside the theme. */
export interface NetworkPicture {
  network: PlacedNetwork;
  activities: readonly Activity[];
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
  const { network, view, size, newLink } = picture;
  const ratio = devicePixelRatio;
  // This clears it, too.
  element.width = Math.round(size.width * ratio);
  element.height = Math.round(size.height * ratio);
  const style = getComputedStyle(element);
  const pen = { canvas, ratio, colorOf: (name: string) => style.getPropertyValue(name), font: style.fontFamily };
  const area = areaInView(view, size);
  drawWeb(pen, network.ways.others, '--logic-link', area, picture);
  drawWeb(pen, network.ways.critical, '--network-critical', area, picture);
  drawBoxes(pen, area, picture);
  if (newLink) drawNewLink(pen, newLink);
}

function drawWeb(
  { canvas, ratio, colorOf }: Pen,
  web: LineWeb,
  color: string,
  area: Area,
  { view, network }: NetworkPicture,
): void {
  canvas.lineWidth = (ratio * view.zoom) / Math.max(0.5, view.zoom);
  canvas.lineCap = 'square';
  canvas.strokeStyle = colorOf(color);
  // A line of one pixel is sharp only in the middle of that pixel.
  const middle = Math.round(canvas.lineWidth) % 2 === 0 ? 0 : 0.5;
  const scale = ratio * view.zoom;
  const onScreenX = (x: number) => Math.round(ratio * view.x + scale * x) + middle;
  const onScreenY = (y: number) => Math.round(ratio * view.y + scale * y) + middle;
  canvas.beginPath();
  drawLines(network, web, area, {
    line: (fromX, fromY, toX, toY) => {
      canvas.moveTo(onScreenX(fromX), onScreenY(fromY));
      canvas.lineTo(onScreenX(toX), onScreenY(toY));
    },
    bend: (cornerX, cornerY, toSide, toLine) => {
      const [x, y] = [onScreenX(cornerX), onScreenY(cornerY)];
      canvas.moveTo(x + scale * toSide, y);
      canvas.quadraticCurveTo(x, y, x, y + scale * toLine);
    },
  });
  canvas.stroke();
}

/** Below this zoom nobody could read a text. */
const leastForTexts = 0.35;

function drawBoxes(pen: Pen, area: Area, picture: NetworkPicture): void {
  const { canvas, ratio, colorOf } = pen;
  const { network, selected, bright, view } = picture;
  const scale = ratio * view.zoom;
  canvas.setTransform(scale, 0, 0, scale, ratio * view.x, ratio * view.y);
  const drawn = drawnBoxes(picture, area);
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
  canvas.roundRect(chosen.x, chosen.y, network.form.boxWidth, networkBoxHeight, cornerRadius);
  canvas.stroke();
}

interface DrawnBox extends Point {
  activity: Activity;
}

/** The boxes that reach into an area. */
export function drawnBoxes(
  { network, activities }: Pick<NetworkPicture, 'network' | 'activities'>,
  area: Area,
): DrawnBox[] {
  return boxesIn(network, area).flatMap((box): DrawnBox | [] => {
    const activity = findActivity(activities, box.id);
    return activity ? { ...cornerOf(network, box), activity } : [];
  });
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
  { network, view }: NetworkPicture,
  color: string,
): void {
  const { boxWidth } = network.form;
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
  const { textsOf, network } = picture;
  const room = network.form.boxWidth - 2 * textMargin;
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
