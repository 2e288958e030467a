/*
 * Paints the certificate from top to bottom on a canvas context: background and frames, the name,
 * the deed, three boxes of figures and the closing lines. Sizes are given for a sheet 800 wide and
 * multiplied by one scale factor. Texts of unknown length first go through fitting, which picks a
 * font size for them. What is certified follows from the saved progress, so the wording and the
 * boxes agree.
 */
import type { Time } from '../../src/basics/time';
import { bodyFont, displayFont, line, monoFont, tx } from '../calculators/kit/drawing';
import { LESSONS } from '../content/lessons';
import { BOSSES } from '../content/reviews';
import { questionCount } from '../final/final-results';
import { C } from '../pieces/colors';
import type { CourseSave } from '../state/course-save';
import { progressOf } from '../state/progress';

type Context = CanvasRenderingContext2D;

/** Below this width the frames shrink with the text, which they would cross otherwise. */
const narrow = 680;

/** Draws the certificate over a whole canvas. All but its two frames grows with the width. */
export function drawCertificate(g: Context, w: number, h: number, S: CourseSave): void {
  // At a width of 800 this is 1; at 400 it is 0.5, and a 40 pixel name starts at 20.
  const u = w / 800;
  const middle = w / 2;
  const write = (text: string, y: number, color: string, font: string) => tx(g, text, middle, y, color, font, 'center');
  // Unlike write, which takes a y that is already scaled, rule multiplies y and half by u itself.
  // Passing it 92 * u would scale the height twice.
  const rule = (y: number, half: number, color: string, width: number) =>
    line(g, [middle - half * u, y * u], [middle + half * u, y * u], color, width);

  // The white ground covers any earlier drawing and keeps a saved PNG from being transparent.
  g.fillStyle = '#fff';
  g.fillRect(0, 0, w, h);
  // From 680 upwards the factor stays 1. At 340 it is 0.5, which puts the outer frame 8 pixels
  // from the edge instead of 16.
  const frame = Math.min(1, w / narrow);
  outline(g, w, h, 16 * frame, C.navy, 6 * frame);
  outline(g, w, h, 28 * frame, C.amb, 1.5 * frame);

  write('V A N T R E L   4 D   ·   L E A R N', 78 * u, C.navy, displayFont(13 * u));
  rule(92, 150, C.rule, 1);
  write('This certifies that', 140 * u, C.ink, bodyFont(15 * u));
  // An empty name becomes Planner, and a long one is cut after 48 characters before it is
  // measured.
  const name = (S.name || 'Planner').slice(0, 48);
  write(
    name,
    196 * u,
    C.navy,
    fitting(g, name, displayFont, { size: 40 * u, least: 14 * u, step: 1, width: w - 140 * u }),
  );
  rule(212, 200, C.amb, 2);
  const { read, reviews } = progressOf(S);
  // Both counts must be full for the stronger wording; one review short, and only the final
  // assessment is certified.
  const isComplete = read === LESSONS.length && reviews === BOSSES.length;
  const deed = isComplete ? 'completed the full programme of study' : 'passed the final assessment';
  write(`has ${deed} in`, 246 * u, C.ink, bodyFont(15 * u));
  write('PROJECT PLANNING AND CONTROLS', 280 * u, C.teal, displayFont(21 * u));
  write(
    `${LESSONS.length} lessons · ${BOSSES.length} level reviews · ${questionCount}-question final assessment`,
    306 * u,
    C.mute,
    bodyFont(13 * u),
  );

  const figures = [
    ['LESSONS', `${read} of ${LESSONS.length}`],
    ['LEVEL REVIEWS', `${reviews} of ${BOSSES.length}`],
    ['FINAL SCORE', `${S.master.best} / ${questionCount}`],
  ];
  figures.forEach(([label, value], place) => {
    // Three boxes 150 wide and 164 apart span 2 × 164 + 150 = 478, and half of that is 239. On a
    // sheet 800 wide they start at 161, 325 and 489, which centres the row.
    drawFigure(g, middle + (164 * place - 239) * u, 336 * u, u, label, value);
  });

  const { passedAt } = S.master;
  // A pass saved without its time gets no award line, rather than an invented date.
  if (passedAt !== undefined) write(`Awarded ${longDay(passedAt)}`, h - 78 * u, C.ink, bodyFont(13 * u));
  write(
    'Vantrel 4D Planning & Controls course — a self-study programme. A record of study, not an accredited qualification.',
    h - 50 * u,
    C.mute,
    monoFont(10.5 * u),
  );
}

/**
 * The day is fixed in UTC, so the same certificate shows the same date wherever it is opened.
 */
function longDay(time: Time): string {
  return new Date(time).toLocaleDateString('en-GB', {
    day: 'numeric',
    month: 'long',
    year: 'numeric',
    timeZone: 'UTC',
  });
}

function outline(g: Context, w: number, h: number, inset: number, color: string, width: number): void {
  g.strokeStyle = color;
  g.lineWidth = width;
  // The inset is taken off on both sides, hence twice from width and height.
  g.strokeRect(inset, inset, w - 2 * inset, h - 2 * inset);
}

function drawFigure(g: Context, x: number, y: number, u: number, label: string, value: string): void {
  g.fillStyle = C.lt;
  g.fillRect(x, y, 150 * u, 62 * u);
  g.strokeStyle = C.rule;
  g.lineWidth = 1;
  g.strokeRect(x, y, 150 * u, 62 * u);
  tx(g, label, x + 75 * u, y + 20 * u, C.mute, displayFont(9.5 * u), 'center');
  const font = fitting(g, value, (size) => monoFont(size, 'bold'), {
    size: 14 * u,
    least: 8 * u,
    step: 0.5,
    width: 136 * u,
  });
  tx(g, value, x + 75 * u, y + 44 * u, C.navy, font, 'center');
}

interface Fit {
  size: number;
  /** Once it is no larger than this, the text may be too wide. */
  least: number;
  step: number;
  width: number;
}

/** The largest font in which a text is no wider than it may be. */
function fitting(g: Context, text: string, fontOf: (size: number) => string, fit: Fit): string {
  // Measuring changes g.font and leaves it at the last size tried, so callers must draw with the
  // font that fitting returns.
  const widthAt = (size: number) => {
    g.font = fontOf(size);
    return g.measureText(text).width;
  };
  let { size } = fit;
  // The last step may land just below least: on a sheet 500 wide, a long name goes from 25 down by
  // 1 to 9 and then to 8, although least is 8.75. The loop ends there without measuring again.
  while (size > fit.least && widthAt(size) > fit.width) size -= fit.step;
  return fontOf(size);
}
