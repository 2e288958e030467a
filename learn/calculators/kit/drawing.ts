import { clamp } from '../../../src/basics/numbers';
import { C, pageProperty } from '../../pieces/colors';

/** The margins around the plot of a chart. */
interface Pad {
  l: number;
  r: number;
  t: number;
  b: number;
}

type Context = CanvasRenderingContext2D;
export type Point = [x: number, y: number];
export type Align = 'left' | 'center' | 'right';

export const monoFont = (size: number, weight: 'bold' | 'normal' = 'normal') =>
  `${weight} ${size}px ${pageProperty('mono')}`;
export const displayFont = (size: number, weight: 'bold' | 'normal' = 'bold') =>
  `${weight} ${size}px ${pageProperty('display')}`;
export const bodyFont = (size: number) => `${size}px ${pageProperty('body')}`;

/** Turns values from `from` to `to` into places from `start` to `end`. */
export function scale(from: number, to: number, start: number, end: number): (value: number) => number {
  return (value) => start + ((value - from) / (to - from)) * (end - start);
}

/** The left and the lower edge of the plot, with what lies along it. */
export function axes(g: Context, w: number, ht: number, pad: Pad, xl = ''): void {
  poly(
    g,
    [
      [pad.l, pad.t],
      [pad.l, ht - pad.b],
      [w - pad.r, ht - pad.b],
    ],
    C.rule,
    1,
  );
  if (xl) tx(g, xl, (pad.l + w - pad.r) / 2, ht - 4, C.mute, monoFont(11), 'center');
}

/** So many horizontal lines, the last along the lower edge of the plot. */
export function gridY(g: Context, w: number, ht: number, pad: Pad, n: number): void {
  for (let place = 1; place <= n; place++) {
    const y = pad.t + ((ht - pad.t - pad.b) * place) / n;
    line(g, [pad.l, y], [w - pad.r, y], '#EDF1F5', 1);
  }
}

/** A line through some points, and what it encloses. */
export function poly(g: Context, pts: Point[], col: string | null, wd = 2, fill?: string): void {
  if (pts.length === 0) return;
  g.beginPath();
  for (const [x, y] of pts) g.lineTo(x, y);
  if (fill) {
    g.fillStyle = fill;
    g.fill();
  }
  if (!col) return;
  g.strokeStyle = col;
  g.lineWidth = wd;
  g.stroke();
}

export function line(g: Context, from: Point, to: Point, col: string, wd = 2): void {
  poly(g, [from, to], col, wd);
}

export function dashedLine(g: Context, from: Point, to: Point, col: string, wd = 1.5, dashes = [5, 4]): void {
  g.setLineDash(dashes);
  line(g, from, to, col, wd);
  g.setLineDash([]);
}

/** A filled bar; one that would have no width or height is left out. */
export function bar(g: Context, x: number, y: number, width: number, height: number, fill: string): void {
  if (width <= 0 || height <= 0) return;
  g.fillStyle = fill;
  g.fillRect(x, y, width, height);
}

export function dot(g: Context, x: number, y: number, r: number, col: string): void {
  g.beginPath();
  g.arc(x, y, r, 0, 2 * Math.PI);
  g.fillStyle = col;
  g.fill();
}

/** A text with its baseline at `y`, moved sideways as far as it must be to lie on the canvas. */
export function tx(
  g: Context,
  s: string,
  x: number,
  y: number,
  col: string,
  font = monoFont(11),
  align: Align = 'left',
): void {
  g.font = font;
  g.fillStyle = col;
  g.fillText(s, startOf(g, s, x, align), y);
}

/** Where `tx` begins to write a text in the font that is set. */
export function startOf(g: Context, s: string, x: number, align: Align): number {
  const { width } = g.measureText(s);
  const wished = x - width * { left: 0, center: 0.5, right: 1 }[align];
  const canvasWidth = g.canvas.width / g.getTransform().a;
  return Math.max(4, Math.min(wished, canvasWidth - 4 - width));
}

/** The first of some texts that has room in a width, around the middle of it. Returns false where none has. */
export function txFitting(
  g: Context,
  texts: string[],
  x: number,
  y: number,
  width: number,
  col: string,
  font = monoFont(11),
): boolean {
  g.font = font;
  const fitting = texts.find((text) => g.measureText(text).width <= width);
  if (fitting) tx(g, fitting, x, y, col, font, 'center');
  return fitting !== undefined;
}

interface Track {
  left: number;
  right: number;
  /** Of its upper edge. */
  y: number;
  height: number;
}

interface TrackValue {
  label: string;
  /** How much of the track it fills, from 0 to 1. */
  share: number;
  /** The value as it is written, to the right of the track. */
  text: string;
  col: string;
  /** Of the text, where that of the bar is too pale to read. */
  textCol?: string;
  /** Writes the value where the bar ends. */
  isTextAtBar?: boolean;
}

/** A bar on a light track with its label to the left. */
export function trackBar(
  g: Context,
  { left, right, y, height }: Track,
  { label, share, text, col, textCol = col, isTextAtBar = false }: TrackValue,
): void {
  const end = left + (right - left) * clamp(share, 0, 1);
  const baseline = y + height / 2 + 4;
  bar(g, left, y, right - left, height, '#E9EEF3');
  bar(g, left, y, end - left, height, col);
  tx(g, label, left - 8, baseline, C.ink, monoFont(11), 'right');
  tx(g, text, (isTextAtBar ? end : right) + 6, baseline, textCol, monoFont(11, 'bold'));
}
