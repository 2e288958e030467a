import type PptxGenJS from 'pptxgenjs';
import { groupedBy } from '../../basics/grouping';
import { sum } from '../../basics/numbers';
import { metricValue } from '../../core/reports/metrics/metric-value';
import { type Tone, toneOf } from '../../core/reports/tones';
import type { Widget, WidgetKind } from '../../core/reports/widget';
import { figureBasis } from '../../core/reports/widgets/basis-note';
import { figureCardsContent } from '../../core/reports/widgets/figures/figure-cards';
import type { LabelledFigure, ShownFigure } from '../../core/reports/widgets/figures/figure-texts';
import { gaugeContent } from '../../core/reports/widgets/figures/gauge';
import { keyFiguresContent } from '../../core/reports/widgets/figures/key-figures';
import { kpiTileContent } from '../../core/reports/widgets/figures/kpi-tile';
import type { Schedule } from '../../core/schedule/schedule';
import { contentBox, deckColors, type SlideBox } from './deck-look';
import { addFittedText, filledText } from './deck-texts';
import { textWidth } from './fitted-text';

/** A figure on the first slides. */
export interface DeckTile {
  label: string;
  value: string;
  tone?: Tone | undefined;
  /** By what it is weighed: "By cost". */
  basis?: string;
  /** Stands over it and others. */
  heading: string;
}

/** Figures under one heading, which may be empty. */
export interface TileGroup {
  heading: string;
  tiles: readonly DeckTile[];
}

/** The kinds of widget whose figures stand on the first slides. */
export const deckTileKinds: ReadonlySet<WidgetKind> = new Set(['kpi', 'gauge', 'cards', 'info']);

/** The figures of a widget of one of these kinds, as it shows them on screen. */
export function deckTiles(widget: Widget, schedule: Schedule, isBlocked: boolean): Omit<DeckTile, 'heading'>[] {
  const { kind, title, metric = 'spi', measure, days, rows = [] } = widget;
  const labelled = (label: string, rule?: string) => [filledText(label, schedule), rule].filter(Boolean).join(', ');
  const tileOf = ({ label, rule, text, tone }: LabelledFigure, place: number) => ({
    label: labelled(label, rule),
    value: text,
    tone,
    basis: figureBasis(widget, schedule, rows[place].metric ?? ''),
  });
  if (kind === 'cards') return figureCardsContent(schedule, widget).figures.map(tileOf);
  if (kind === 'info') return keyFiguresContent(schedule, widget).rows.map(tileOf);
  const figure = metricValue(schedule, metric, { measure, days });
  const label = labelled(title || figure.label, figure.rule);
  if (isBlocked) return [{ label, value: 'needs baseline' }];
  const { text, tone } = kind === 'gauge' ? dialFigure(schedule, widget) : kpiTileContent(schedule, widget);
  return [{ label, value: text, tone, basis: figureBasis(widget, schedule, metric) }];
}

/** A dial tells by its bands how its figure stands. */
function dialFigure(schedule: Schedule, widget: Widget): ShownFigure {
  const { value, text, good, bad } = gaugeContent(schedule, widget);
  return { text, tone: toneOf(value, { good, bad }) };
}

/** Figures by their headings. Those without one come first: after others they would seem to belong to them. */
export function tileGroups(tiles: readonly DeckTile[]): TileGroup[] {
  return [...groupedBy(tiles, ({ heading }) => heading)]
    .map(([heading, tiles]) => ({ heading, tiles }))
    .sort((a, b) => Number(a.heading !== '') - Number(b.heading !== ''));
}

const mostColumns = 4;
const mostRows = 4;

/** Groups as they come on one slide after the other. One that is too large for a slide is divided evenly. */
export function tilePages(groups: readonly TileGroup[]): TileGroup[][] {
  const pages: TileGroup[][] = [];
  let free = 0;
  for (const { heading, tiles } of groups) {
    const parts = Math.ceil(tiles.length / (mostColumns * mostRows));
    const size = Math.ceil(tiles.length / parts);
    for (let first = 0; first < tiles.length; first += size) {
      const part = { heading, tiles: tiles.slice(first, first + size) };
      const rows = rowsFor(part);
      if (rows > free) {
        pages.push([]);
        free = mostRows;
      }
      pages[pages.length - 1].push(part);
      free -= rows;
    }
  }
  return pages;
}

const gap = 0.15;
const margin = 0.15;
const headingHeight = 0.32;

/** Fills a slide with the figures of a page. */
export function addTiles(slide: PptxGenJS.Slide, groups: readonly TileGroup[]): void {
  const isSmall = groups.length === 1 && groups[0].tiles.length === 4;
  const headings = groups.filter(({ heading }) => heading).length;
  const rows = isSmall ? 2 : sum(groups.map(rowsFor));
  // A single row does not stretch over the whole slide.
  const h = (contentBox.h - headings * headingHeight + gap) / Math.max(2, rows) - gap;
  const placed: { tile: DeckTile; box: SlideBox }[] = [];
  let { y } = contentBox;
  for (const group of groups) {
    const { heading, tiles } = group;
    if (heading) {
      const box = { ...contentBox, y, h: headingHeight - 0.06 };
      addFittedText(slide, heading, box, { fontSize: 13, color: deckColors.accent, bold: true });
      y += headingHeight;
    }
    const columns = isSmall ? 2 : Math.ceil(tiles.length / rowsFor(group));
    const w = (contentBox.w + gap) / columns - gap;
    for (const [place, tile] of tiles.entries()) {
      if (place > 0 && place % columns === 0) y += h + gap;
      placed.push({ tile, box: { x: contentBox.x + (place % columns) * (w + gap), y, w, h } });
    }
    y += h + gap;
  }
  const fontSize = valueSize(placed, h);
  for (const { tile, box } of placed) addTile(slide, tile, box, fontSize);
}

/** All values of a slide have one size, in which they fit their tiles. Only long texts are smaller. */
function valueSize(placed: readonly { tile: DeckTile; box: SlideBox }[], height: number): number {
  const most = Math.max(20, 17 * height);
  const fitting = placed.map(({ tile, box }) => (box.w - 2 * margin) / textWidth(tile.value, 1, true));
  return Math.floor(Math.min(most, ...fitting.filter((size) => size > 0.6 * most)));
}

function rowsFor({ tiles }: TileGroup): number {
  return Math.ceil(tiles.length / mostColumns);
}

function addTile(
  slide: PptxGenJS.Slide,
  { label, value, tone, basis }: DeckTile,
  { x, y, w, h }: SlideBox,
  fontSize: number,
): void {
  const { ground, line, title, muted } = deckColors;
  slide.addShape('rect', { x, y, w, h, fill: { color: ground }, line: { color: line, width: 0.75 } });
  const inner = { x: x + margin, w: w - 2 * margin };
  const valueBox = { ...inner, y: y + 0.16 * h, h: 0.45 * h };
  addFittedText(slide, value, valueBox, { fontSize, color: tone ? deckColors[tone] : title, bold: true });
  const labelBox = { ...inner, y: y + 0.62 * h, h: 0.33 * h };
  const labelSize = Math.round(Math.max(11, 7 * h));
  addFittedText(slide, label, labelBox, { fontSize: labelSize, color: deckColors.label, valign: 'top' });
  const basisBox = { ...inner, y: y + 0.05, h: 0.17 };
  if (basis) addFittedText(slide, basis, basisBox, { fontSize: 9, color: muted, align: 'right' });
}
