/*
 * Paints a caption over a picture in two boxes: title and date at the top left, legend at the
 * bottom left. The entry point derives one scale and one margin from the height and hands them to
 * both painters, so the layout grows with the picture. Each painter measures its texts first,
 * fills a box that fits them, then writes on top of it.
 */
import type { LegendItem } from './playback/legend';

export interface FrameCaption {
  title: string | null;
  date: string | null;
  items: readonly LegendItem[] | null;
}

type Pen = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

/** Paints the title, the date and the legend onto a picture of the model. */
export function drawFrameCaption(pen: Pen, width: number, height: number, { title, date, items }: FrameCaption): void {
  // All lengths are those of a picture 1080 pixels high.
  const s = height / 1080;
  const frame = { pen, width, height, s, margin: 28 * s };
  pen.save();
  pen.textBaseline = 'middle';
  pen.textAlign = 'left';
  // A title is painted only above a date; without a date this box is left out.
  if (date) drawDate(frame, title ? [title, date] : [date]);
  if (items?.length) drawLegend(frame, items);
  pen.restore();
}

interface Frame {
  pen: Pen;
  width: number;
  height: number;
  s: number;
  margin: number;
}

/** The last line is the date. */
function drawDate({ pen, width, s, margin }: Frame, lines: readonly string[]): void {
  const room = width - 2 * margin - 36 * s;
  const textWidth = Math.min(room, widest(pen, font(600, 30 * s), lines));
  drawBox(pen, 'rgba(11,37,69,0.86)', margin, margin, textWidth + 36 * s, lines.length * 42 * s + 16 * s, 10 * s);
  pen.fillStyle = '#ffffff';
  lines.forEach((line, i) => {
    pen.font = i === lines.length - 1 ? font(700, 30 * s) : font(500, 22 * s);
    // At scale 1 a box of two lines spans 28 to 128, with the middles of the lines at 57 and 99,
    // so 29 remain above and below. The last argument squeezes a line that is wider than the room.
    pen.fillText(line, margin + 18 * s, margin + 29 * s + i * 42 * s, room);
  });
}

function drawLegend({ pen, width, height, s, margin }: Frame, items: readonly LegendItem[]): void {
  const rowHeight = 34 * s;
  const boxHeight = items.length * rowHeight + 20 * s;
  const top = height - margin - boxHeight;
  // The 74 are 16 before the swatch, 26 for it, 12 up to the label and 20 after it.
  const room = width - 2 * margin - 74 * s;
  const labels = items.map(({ label }) => label);
  const textWidth = Math.min(room, widest(pen, font(500, 22 * s), labels));
  drawBox(pen, 'rgba(255,255,255,0.92)', margin, top, textWidth + 74 * s, boxHeight, 10 * s);
  items.forEach(({ label, color }, i) => {
    const middle = top + 10 * s + i * rowHeight + rowHeight / 2;
    pen.fillStyle = color;
    pen.fillRect(margin + 16 * s, middle - 9 * s, 26 * s, 18 * s);
    pen.fillStyle = '#1d2733';
    // The font is still the one that `widest` set, as neither the box nor the swatch changes it.
    pen.fillText(label, margin + 54 * s, middle, room);
  });
}

function drawBox(pen: Pen, color: string, x: number, y: number, width: number, height: number, radius: number): void {
  pen.fillStyle = color;
  pen.beginPath();
  pen.roundRect(x, y, width, height, radius);
  pen.fill();
}

/** The width of the widest text; the pen keeps the font. */
function widest(pen: Pen, textFont: string, texts: readonly string[]): number {
  pen.font = textFont;
  return texts.reduce((width, text) => Math.max(width, pen.measureText(text).width), 0);
}

const font = (weight: number, size: number) => `${weight} ${size}px Inter, Arial, sans-serif`;
