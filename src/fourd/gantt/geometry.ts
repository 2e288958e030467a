import { clamp } from '../../basics/numbers';
import { dayMs, monthAbbrev, monthStart, monthStartPlus, shortYear, type Time } from '../../basics/time';
import { treeRows } from '../../basics/tree';
import { wbsTree } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { shortMonthNames } from '../../panes/gantt/tiers';
import { offsetOf, type Stretch, type Timescale } from '../../panes/gantt/timescale';

export const rowHeight = 24;
export const headerHeight = 24;

export type ColumnKey = 'code' | 'name' | 'start' | 'finish' | 'pct' | 'tf' | 'links';

const baseWidths: readonly (readonly [ColumnKey, number])[] = [
  ['code', 86],
  ['name', 160],
  // As wide as days are written.
  ['start', 0],
  ['finish', 0],
  ['pct', 38],
  ['tf', 50],
  ['links', 40],
];

const widestCodeColumn = 190;
/** Of the capitals and figures that Activity IDs and dates are made of. */
const characterWidth = 8;

const fontWidths: Partial<Record<string, number>> = { mono: 1.18, montserrat: 1.06, nunito: 1.04, plex: 1.04 };

/** How wide texts run in a font, against the standard one at its standard size. */
export function textScaleOf(fontSize: number, font: string): number {
  return ((fontSize - 1) / 12) * (fontWidths[font] ?? 1);
}

/** The columns that give way in a narrow pane, in this order, until the bars have some room. */
const dispensable: readonly (readonly ColumnKey[])[] = [
  ['pct', 'tf'],
  ['start', 'finish'],
];
const leastBarsWidth = 150;
/** Before the bars get less than this, the names give up to half of their room. */
const lastBarsWidth = 110;

/** The columns that the pane has room for, as wide as the font, the dates and, within limits, the Activity IDs need them. */
export function columnWidths(
  textScale: number,
  codeWidth: number,
  dateForm: string,
  paneWidth: number,
): Map<ColumnKey, number> {
  const widths = new Map(baseWidths.map(([key, width]) => [key, Math.round(width * textScale)]));
  widths.set('code', Math.round(clamp(codeWidth, widths.get('code')!, widestCodeColumn * textScale)));
  const dateWidth = Math.round((6 + dateForm.length * characterWidth) * textScale);
  widths.set('start', dateWidth).set('finish', dateWidth);
  for (const keys of dispensable) {
    if (paneWidth - tableWidthOf(widths) < leastBarsWidth) for (const key of keys) widths.delete(key);
  }
  const name = widths.get('name')!;
  const spare = paneWidth - tableWidthOf(widths) - lastBarsWidth;
  widths.set('name', Math.round(clamp(name + spare, name / 2, name)));
  return widths;
}

export function tableWidthOf(columns: ReadonlyMap<ColumnKey, number>): number {
  return [...columns.values()].reduce((sum, column) => sum + column, 0);
}

/** About the width that shows every Activity ID whole behind its indent. */
export function neededCodeWidth({ activities, wbs }: Schedule, textScale: number): number {
  const depths = new Map<string | null, number>(treeRows(wbsTree(wbs)).map(({ node, depth }) => [node.id, depth + 1]));
  return activities.reduce(
    (widest, { code, wbsId }) =>
      Math.max(widest, indent(depths.get(wbsId) ?? 0) + code.length * characterWidth * textScale),
    0,
  );
}

export function indent(depth: number): number {
  return 6 + 12 * depth;
}

/** In pixels. A project may begin with one. */
const halfMilestone = 10;

/** Where times stand beside the table. */
export function makeTimescale(span: { start: Time; finish: Time }, viewWidth: number, zoom: number): Timescale {
  const early = span.start - Math.max(14 * dayMs, ((span.finish - span.start) * halfMilestone) / (viewWidth || 1));
  const nextMonth = monthStartPlus(early, 1);
  // The last days of a month would have no room for its name.
  const origin = nextMonth - early < 9 * dayMs ? nextMonth : early;
  const days = Math.ceil((span.finish - origin) / dayMs) + 28;
  const pxPerDay = Math.max(0.1, (viewWidth - 16) / Math.max(1, days)) * zoom;
  return { origin, days, pxPerDay, width: days * pxPerDay };
}

/** The widest name of a month in the standard font, with the room on both sides. */
const standardLabelWidth = 56;
const shortestMonthDays = 28;
const mostLabels = 500;

interface MonthLabel extends Stretch {
  /** The longest first. */
  names: readonly string[];
}

/** The first month and those after it that have room for a label, each as wide as the stretch up to the next one. */
export function months(scale: Timescale, textScale: number): MonthLabel[] {
  const room = Math.ceil((standardLabelWidth * textScale) / (scale.pxPerDay * shortestMonthDays));
  // A mistyped year may stretch the scale over millennia.
  const step = Math.max(1, room, Math.ceil(scale.days / 30 / mostLabels));
  const end = scale.origin + scale.days * dayMs;
  const labels: MonthLabel[] = [];
  for (let time = monthStart(scale.origin), next: Time; time < end; time = next) {
    next = monthStartPlus(time, step);
    const date = new Date(time);
    const left = Math.max(0, offsetOf(scale, time));
    const width = Math.min(scale.width, offsetOf(scale, next)) - left;
    labels.push({ names: [`${monthAbbrev(date)} ${shortYear(date)}`, ...shortMonthNames(date)], left, width });
  }
  return labels;
}
