/*
 * Paints the live panel on a canvas and puts the same record into words for those who cannot see
 * it. The height follows from the number of rows, and the pen is scaled so that all positions
 * below are in pixels of the page, whatever the ratio. Painting starts from a cleared sheet, then
 * goes from the card to the texts and bars on top of it. The fixed baselines in the drawing and
 * the sums in the height have to change together.
 */
import { clamp } from '../../basics/numbers';
import { wholePercent } from '../../basics/texts';
import type { Time } from '../../basics/time';
import { type LivePanelRecord, mostActiveRows } from '../../core/model/playback/live-panel';
import { livePanelWidth } from '../viewport/live-panel-canvas';

/* The same in both themes, as the panel is a part of the film. */
const ink = '#0b2545';
const muted = '#5d6b7a';
const critical = '#e10600';
const track = '#e6eaef';

const textFont = 'Inter, system-ui, sans-serif';
const left = 16;
const right = livePanelWidth - left;
/**
 * Has to stand above the greatest height, which is worked out while the module loads and reads
 * this constant through heightFor.
 */
const rowHeight = 34;
const longestText = 42;

/** As high as it becomes, with the most activities that it names and the number of others. */
export const mostPanelHeight = heightFor(mostActiveRows, true);

/** Paints the live panel, and makes the canvas as high as it needs. It has so many pixels for each of the page's. */
export function drawLivePanel(canvas: HTMLCanvasElement, panel: LivePanelRecord, ratio: number): void {
  const { active, activeCount, planned, earned } = panel;
  // The record names only some of the activities but counts them all: 4 named of 5 leaves 1 for
  // the last line.
  const hidden = activeCount - active.length;
  const height = heightFor(active.length, hidden > 0);
  const pen = penFor(canvas, height, ratio);
  drawCard(pen, height);

  const write = writer(pen);
  write(shortened(panel.mode).toUpperCase(), 22, { size: 11, weight: 600 });
  write(formatPanelDate(panel.date), 50, { size: 22, weight: 700, color: ink, font: `Montserrat, ${textFont}` });
  write(`Day ${panel.day} of ${panel.days}`, 70, { size: 13 });

  // The text sits on the baseline y, its bar starts 6 below. Label and percentage share the line,
  // set from opposite edges.
  const drawShare = (label: string, share: number, y: number, color: string) => {
    write(label, y);
    write(preciseShare(share), y, { weight: 600, color: ink, align: 'right' });
    drawBar(pen, y + 6, { width: right - left, height: 6, share, color });
  };
  drawShare(`Planned by duration${panel.hasBaseline ? ' (baseline)' : ''}`, planned, 96, '#9aa5b1');
  // Half a percentage point behind still counts as on plan: with 0.4 earned, 0.404 planned stays
  // green and 0.406 turns amber.
  drawShare('Earned by duration', earned, 126, earned + 0.005 < planned ? '#d97706' : '#31752f');
  write(`Elements in place: ${panel.placed} of ${panel.total}`, 160);

  write(activeCount > 0 ? `Under way (${activeCount})` : 'No work under way', 184, { weight: 600, color: ink });
  // Baselines are 204, 238, 272 and so on. The bar is 250 wide, not the full 288, which leaves
  // room for the percentage at its right.
  for (const [place, row] of active.entries()) {
    const y = 204 + place * rowHeight;
    write(shortened(`${row.code}  ${row.name}`), y, { weight: 600, color: row.critical ? critical : ink });
    const color = row.critical ? critical : '#355b7d';
    drawBar(pen, y + 7, { width: 250, height: 5, share: row.progress, color });
    write(wholePercent(row.progress), y + 13, { size: 11, align: 'right' });
  }
  // Measured from the bottom, into the 18 that heightFor added for it: with four rows the height
  // is 350 and the baseline 340, below the last bar, which ends at 318.
  if (hidden > 0) write(`+${hidden} more`, height - 10, { size: 11 });
}

/**
 * With four rows and the line for the others: 196 + 4 * 34 + 18 = 350.
 */
function heightFor(rows: number, hasMore: boolean): number {
  return 196 + rows * rowHeight + (hasMore ? 18 : 0);
}

/** What the panel shows, in words. */
export function describeLivePanel(panel: LivePanelRecord): string {
  // Names are given in full here, as no width limits them. The count can be larger than the list,
  // since it includes activities that are not named.
  const { mode, date, day, days, planned, earned, placed, total, active, activeCount } = panel;
  const names = active.map(({ code, name, progress }) => `${code} ${name} ${wholePercent(progress)}`);
  return [
    `${mode}: ${formatPanelDate(date)}, day ${day} of ${days}`,
    `Planned ${preciseShare(planned)}, earned ${preciseShare(earned)} by duration`,
    `Elements in place: ${placed} of ${total}`,
    activeCount > 0 ? `Under way (${activeCount}): ${names.join(', ')}` : 'No work under way',
  ].join('. ');
}

/** An empty sheet on which a unit is a pixel of the page. Setting a canvas's size takes time, even to the same one. */
function penFor(canvas: HTMLCanvasElement, height: number, ratio: number): CanvasRenderingContext2D {
  // A canvas has whole pixels, so a fractional ratio has to be rounded.
  const size = { width: Math.round(livePanelWidth * ratio), height: Math.round(height * ratio) };
  if (canvas.width !== size.width) canvas.width = size.width;
  if (canvas.height !== size.height) canvas.height = size.height;
  const pen = canvas.getContext('2d')!;
  // Replaces the transform instead of multiplying it, so that repeated painting on the same canvas
  // does not scale it further.
  pen.setTransform(ratio, 0, 0, ratio, 0, 0);
  // When the size stays the same nothing else wipes the last picture, and it would shine through
  // the translucent card.
  pen.clearRect(0, 0, livePanelWidth, height);
  return pen;
}

function drawCard(pen: CanvasRenderingContext2D, height: number): void {
  pen.beginPath();
  // A line one unit wide is centred on its path, so the inset of a half keeps it inside the canvas
  // and, at a ratio of 1, on whole pixels.
  pen.roundRect(0.5, 0.5, livePanelWidth - 1, height - 1, 10);
  pen.fillStyle = 'rgba(255,255,255,0.93)';
  pen.fill();
  pen.strokeStyle = 'rgba(11,37,69,0.18)';
  pen.lineWidth = 1;
  pen.stroke();
}

interface TextLook {
  size?: number;
  weight?: number;
  color?: string;
  font?: string;
  align?: 'left' | 'right';
}

function writer(pen: CanvasRenderingContext2D) {
  return (text: string, y: number, look: TextLook = {}) => {
    const { size = 12, weight = 400, color = muted, font = textFont, align = 'left' } = look;
    pen.font = `${weight} ${size}px ${font}`;
    pen.fillStyle = color;
    pen.textAlign = align;
    // Many capitals are wider than the panel: they are set closer.
    pen.fillText(text, align === 'left' ? left : right, y, right - left);
  };
}

interface Bar {
  width: number;
  height: number;
  share: number;
  color: string;
}

/**
 * The track goes first, as the fill covers a part of it. A share of 1.2 fills the track and goes
 * no further, one below 0 draws nothing.
 */
function drawBar(pen: CanvasRenderingContext2D, y: number, { width, height, share, color }: Bar): void {
  pen.fillStyle = track;
  pen.fillRect(left, y, width, height);
  pen.fillStyle = color;
  pen.fillRect(left, y, width * clamp(share, 0, 1), height);
}

function preciseShare(share: number): string {
  return `${(share * 100).toFixed(1)}%`;
}

/**
 * The ellipsis counts as one of the 42: a text of 43 keeps its first 41 characters.
 */
function shortened(text: string): string {
  return text.length > longestText ? `${text.slice(0, longestText - 1)}…` : text;
}

/** "05 Mar 2026", with the British "Sept" */
function formatPanelDate(time: Time): string {
  return panelDate.format(time);
}

/**
 * Times are read as UTC, so that the day does not shift with the time zone of the browser.
 */
const panelDate = new Intl.DateTimeFormat('en-GB', {
  day: '2-digit',
  month: 'short',
  year: 'numeric',
  timeZone: 'UTC',
});
