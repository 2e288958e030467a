import type PptxGenJS from 'pptxgenjs';
import { groupedBy } from '../../basics/grouping';
import { clamp, sum } from '../../basics/numbers';
import { metricLabels } from '../../core/reports/metrics/metric-labels';
import { metricValue } from '../../core/reports/metrics/metric-value';
import { bandOf, bandTexts, type Tone, toneOf } from '../../core/reports/tones';
import type { Widget, WidgetKind } from '../../core/reports/widget';
import { widgetKinds } from '../../core/reports/widget-kinds';
import { figureBasis } from '../../core/reports/widgets/basis-note';
import { figureCardsContent } from '../../core/reports/widgets/figures/figure-cards';
import type { LabelledFigure } from '../../core/reports/widgets/figures/figure-texts';
import { gaugeContent } from '../../core/reports/widgets/figures/gauge';
import { keyFiguresContent } from '../../core/reports/widgets/figures/key-figures';
import { kpiTileContent } from '../../core/reports/widgets/figures/kpi-tile';
import type { Schedule } from '../../core/schedule/schedule';
import { contentBox, deckColors, type SlideBox } from './deck-look';
import { addFittedText, filledText } from './deck-texts';
import { countLines, fittedText, lineHeight, textWidth } from './fitted-text';

/** A figure on the first slides. */
export interface DeckTile {
  label: string;
  value: string;
  tone?: Tone | undefined;
  /** Stands below the label: "Watch", "all links". */
  notes?: readonly (string | undefined)[];
  /** By what it is weighed: "By cost". */
  basis?: string;
  /** Stands over it and others. */
  heading: string;
}

/** Figures under one heading, which may be empty. */
interface TileGroup {
  heading: string;
  /** By what all of them are weighed, if that is the same. */
  basis?: string;
  /** Belongs to none of them, and stands beside them as it would be alone in its row. */
  lead?: DeckTile | undefined;
  tiles: readonly DeckTile[];
}

/** The kinds of widget whose figures stand on the first slides. */
export const deckTileKinds: ReadonlySet<WidgetKind> = new Set(['kpi', 'gauge', 'cards', 'info']);

/** The figures of a widget of one of these kinds, as it shows them on screen. */
export function deckTiles(widget: Widget, schedule: Schedule): Omit<DeckTile, 'heading'>[] {
  const { kind, title, metric = 'spi', measure, days, rows = [] } = widget;
  const tileOf = ({ label, rule, text, tone }: LabelledFigure, place: number) => ({
    label: filledText(label, schedule),
    value: text,
    tone,
    notes: [rule],
    basis: figureBasis(widget, schedule, rows[place].metric ?? ''),
  });
  if (kind === 'cards') return figureCardsContent(schedule, widget).figures.map(tileOf);
  if (kind === 'info') return keyFiguresContent(schedule, widget).rows.map(tileOf);
  const figure = metricValue(schedule, metric, { measure, days });
  const label = filledText(title || figure.label, schedule);
  const basis = figureBasis(widget, schedule, metric);
  if (kind === 'gauge') return [{ label, ...dialFigure(schedule, widget), basis }];
  const { text, tone, hint } = kpiTileContent(schedule, widget);
  // What explains a figure would fill the slides; why there is none has to be said.
  return [{ label, value: text, tone, notes: [figure.raw === null ? hint : figure.rule], basis }];
}

/** Stands for a widget of these kinds that has nothing to show, and says why. */
export function missingTile(
  { kind, title, metric = '' }: Widget,
  schedule: Schedule | null,
  missing: string,
): Omit<DeckTile, 'heading'> {
  const name = metricLabels[metric] ?? widgetKinds.find((entry) => entry.kind === kind)!.label;
  return { label: filledText(title, schedule) || name, value: noValue, notes: [missing] };
}

const noValue = '–';

/** A dial tells by its bands how its figure stands. */
function dialFigure(schedule: Schedule, widget: Widget): Pick<DeckTile, 'value' | 'tone' | 'notes'> {
  const { value, text, good, bad, hint } = gaugeContent(schedule, widget);
  const band = bandOf(value, { good, bad });
  return { value: text, tone: toneOf(value, { good, bad }), notes: [band ? bandTexts[band] : undefined, hint] };
}

/** Figures by their headings. Those without one come first: after others they would seem to belong to them. */
export function tileGroups(tiles: readonly DeckTile[]): TileGroup[] {
  const groups = [...groupedBy(tiles, ({ heading }) => heading)]
    .map(([heading, tiles]) => groupOf(heading, tiles))
    .sort((a, b) => Number(a.heading !== '') - Number(b.heading !== ''));
  const [first, second, ...others] = groups;
  const isLead = second && first.heading === '' && first.tiles.length === 1;
  return isLead ? [{ ...second, lead: first.tiles[0] }, ...others] : groups;
}

/** Under a heading, what all figures have in common is said once. */
function groupOf(heading: string, tiles: readonly DeckTile[]): TileGroup {
  const [{ basis }] = tiles;
  const isShared = heading && basis && tiles.length > 1 && tiles.every((tile) => tile.basis === basis);
  return isShared ? { heading, basis, tiles: tiles.map((tile) => ({ ...tile, basis: '' })) } : { heading, tiles };
}

const mostColumns = 4;
const mostRows = 4;

/** Groups as they come on one slide after the other. What the last slides cannot take has the first for itself. */
export function tilePages(groups: readonly TileGroup[]): TileGroup[][] {
  const pages: TileGroup[][] = [];
  let free = 0;
  for (const part of groups.flatMap(partsForSlides).reverse()) {
    const rows = rowsFor(part);
    if (rows > free) {
      pages.unshift([]);
      free = mostRows;
    }
    pages[0].unshift(part);
    free -= rows;
  }
  return pages;
}

/** A group that is too large for a slide, evenly divided. */
function partsForSlides({ lead, tiles, ...group }: TileGroup): TileGroup[] {
  const parts = Math.ceil(tiles.length / (mostColumns * mostRows));
  const size = Math.ceil(tiles.length / parts);
  return Array.from({ length: parts }, (_, place) => ({
    ...group,
    lead: place === 0 ? lead : undefined,
    tiles: tiles.slice(place * size, (place + 1) * size),
  }));
}

function rowsFor({ tiles }: TileGroup): number {
  return Math.ceil(tiles.length / mostColumns);
}

const gap = 0.15;
const margin = 0.15;
const headingHeight = 0.32;

interface PlacedTile {
  tile: DeckTile;
  box: SlideBox;
}

/** Fills a slide with the figures of a page. */
export function addTiles(slide: PptxGenJS.Slide, groups: readonly TileGroup[]): void {
  const isSmall = groups.length === 1 && !groups[0].lead && groups[0].tiles.length === 4;
  const headings = groups.filter(({ heading }) => heading).length;
  const rows = isSmall ? 2 : sum(groups.map(rowsFor));
  // A single row does not stretch over the whole slide.
  const h = (contentBox.h - headings * headingHeight + gap) / Math.max(2, rows) - gap;
  const rowsOfTiles: PlacedTile[][] = [];
  let { y } = contentBox;
  for (const group of groups) {
    const { heading, basis, lead, tiles } = group;
    const columns = isSmall ? 2 : Math.ceil(tiles.length / rowsFor(group));
    const w = (contentBox.w + gap) / (columns + Number(!!lead)) - gap;
    const x = lead ? contentBox.x + w + gap : contentBox.x;
    const first = heading ? y + headingHeight : y;
    const end = first + Math.ceil(tiles.length / columns) * (h + gap);
    if (lead) rowsOfTiles.push([{ tile: lead, box: { x: contentBox.x, y, w, h: end - gap - y } }]);
    if (heading)
      addHeading(slide, heading, basis, { x, y, w: contentBox.x + contentBox.w - x, h: headingHeight - 0.06 });
    for (let place = 0; place < tiles.length; place += columns) {
      const top = first + (place / columns) * (h + gap);
      const row = tiles.slice(place, place + columns);
      rowsOfTiles.push(row.map((tile, column) => ({ tile, box: { x: x + column * (w + gap), y: top, w, h } })));
    }
    y = end;
  }
  const look = lookFor(rowsOfTiles.flat(), h);
  for (const row of rowsOfTiles) addRow(slide, row, look);
}

function addHeading(slide: PptxGenJS.Slide, heading: string, basis: string | undefined, box: SlideBox): void {
  const right = basis ? textWidth(basis, noteSize) + 0.2 : 0;
  const { accent, muted } = deckColors;
  addFittedText(slide, heading, { ...box, w: box.w - right }, { fontSize: 14, color: accent, bold: true });
  if (!basis) return;
  const rightBox = { ...box, x: box.x + box.w - right, w: right };
  addFittedText(slide, basis, rightBox, { fontSize: noteSize, color: muted, align: 'right' });
}

const noteSize = 11;

/** The sizes of letters that all tiles of a slide share. */
interface TileLook {
  value: number;
  label: number;
  notes: number;
}

function lookFor(placed: readonly PlacedTile[], height: number): TileLook {
  const label = clamp(Math.round(7 * height), 12, 18);
  return { value: valueSize(placed, height), label, notes: Math.max(noteSize, label - 5) };
}

/** All values of a slide have one size, in which they fit their tiles. Only long texts are smaller. */
function valueSize(placed: readonly PlacedTile[], height: number): number {
  const most = Math.max(20, 17 * height);
  const fitting = placed.map(({ tile, box }) => (box.w - 2 * margin) / textWidth(tile.value, 1, true));
  return Math.floor(Math.min(most, ...fitting.filter((size) => size > 0.6 * most)));
}

/** Puts tiles that stand side by side on a slide, with their texts in line. */
function addRow(slide: PptxGenJS.Slide, placed: readonly PlacedTile[], look: TileLook): void {
  const { h } = placed[0].box;
  const room = h - lineHeight(look.value) - 0.1;
  const heights = placed.map(({ tile, box }) => textHeights(tile, { w: box.w, h: room }, look));
  const below = Math.min(room, Math.max(...heights.map(({ label, notes }) => label + notes)));
  for (const [place, { tile, box }] of placed.entries()) {
    const { notes } = heights[place];
    addTile(slide, tile, box, look, { label: below - notes, notes });
  }
}

/** What the label and the notes take of the room below a value: the notes have what the label leaves, and a line at least. */
function textHeights(tile: DeckTile, { w, h }: Pick<SlideBox, 'w' | 'h'>, look: TileLook): Omit<TileLook, 'value'> {
  const heightOf = (text: string, fontSize: number, mostLines: number) =>
    text ? Math.min(mostLines, countLines(text, w - 2 * margin, fontSize)) * lineHeight(fontSize) : 0;
  const label = heightOf(tile.label, look.label, 2);
  const linesLeft = Math.floor((h - label) / lineHeight(look.notes));
  return { label, notes: heightOf(notesOf(tile), look.notes, Math.max(1, linesLeft)) };
}

function notesOf({ notes = [], basis }: DeckTile): string {
  return [...notes, basis].filter(Boolean).join(' · ');
}

/** Of the texts, the heights say how much room they have. */
function addTile(
  slide: PptxGenJS.Slide,
  tile: DeckTile,
  { x, y, w, h }: SlideBox,
  look: TileLook,
  heights: Omit<TileLook, 'value'>,
): void {
  const { ground, line, title, label, muted } = deckColors;
  const { value, tone } = tile;
  slide.addShape('rect', { x, y, w, h, fill: { color: ground }, line: { color: line, width: 0.75 } });
  const inner = { x: x + margin, w: w - 2 * margin };
  const valueHeight = lineHeight(look.value);
  const below = heights.label + heights.notes;
  const top = y + (h - valueHeight - below) / 2;
  // What is missing is no figure to look at.
  const color = tone ? deckColors[tone] : value === noValue ? muted : title;
  const valueLook = { fontSize: look.value, color, bold: true, valign: 'bottom' } as const;
  addFittedText(slide, value, { ...inner, y: top, h: valueHeight }, valueLook);

  // As one text, since another font can need fewer lines for the label.
  const labelText = fittedText(tile.label, { ...inner, h: heights.label }, look.label);
  const notesText = fittedText(notesOf(tile), { ...inner, h: heights.notes }, look.notes);
  const texts = [
    { text: labelText.text, options: { fontSize: labelText.fontSize, color: label, breakLine: true } },
    { text: notesText.text, options: { fontSize: notesText.fontSize, color: muted } },
  ].filter(({ text }) => text);
  const box = { ...inner, y: top + valueHeight, h: below };
  if (texts.length > 0) slide.addText(texts, { ...box, margin: 0, valign: 'top' });
}
