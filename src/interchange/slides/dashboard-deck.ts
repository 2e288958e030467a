import type PptxGenJS from 'pptxgenjs';
import type { AsyncSteps } from '../../basics/steps';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { pageFacts, pageFactsText, unnamedProject } from '../../core/reports/dashboard/dashboard-texts';
import { textToReplace } from '../../core/reports/dashboard/templates/control-summary';
import type { PortfolioRow } from '../../core/reports/metrics/portfolio-row';
import type { WidgetScope } from '../../core/reports/progress/slices';
import type { Widget } from '../../core/reports/widget';
import { noteToReplace } from '../../core/reports/widget-kinds';
import { type CardState, cardState, pageState } from '../../core/reports/widgets/card-state';
import type { WidgetContent } from '../../core/reports/widgets/widget-content';
import type { Schedule } from '../../core/schedule/schedule';
import { type DeckChart, deckChart } from './chart-data';
import { addDeckChart } from './deck-charts';
import { contentBox, deckColors } from './deck-look';
import { addHeadingSlide, addTitledSlide, isForHeadingSlide, prepareDeck } from './deck-master';
import { addDeckPicture, deckPicture } from './deck-pictures';
import { type DeckTable, deckTable, portfolioTable } from './deck-tables';
import { addFittedText, filledText } from './deck-texts';
import { addTiles, type DeckTile, deckTileKinds, deckTiles, missingTile, tileGroups, tilePages } from './deck-tiles';
import { mendedDeck } from './mended-deck';
import { addDeckTable } from './table-slide';

export interface DeckSource {
  dashboard: Dashboard;
  /** The whole of its own project, under its baseline. */
  project: Schedule | null;
  /** What a widget shows of its project; null when there is none. */
  scheduleFor: (widget: WidgetScope) => Schedule | null;
  /** A line for every stored project; null when no widget asks for them. */
  portfolio: readonly PortfolioRow[] | null;
}

/** Makes a dashboard into slides with charts and tables that can be edited: its figures first, then a slide for each card. */
export async function* dashboardToPptx(source: DeckSource): AsyncSteps<Uint8Array<ArrayBuffer>> {
  const { dashboard, project } = source;
  const { default: Presentation } = await import('pptxgenjs');
  const deck = new Presentation();
  prepareDeck(deck, dashboard, project, await deckPicture({ image: dashboard.page?.logo ?? '' }));

  const cards = headedCards(source);
  let done = 0;
  const share = () => done++ / (cards.length + 1);

  const tiles: DeckTile[] = [];
  for (const card of cards.filter(({ widget }) => deckTileKinds.has(widget.kind))) {
    yield share();
    tiles.push(...tilesOf(card));
  }
  addFigures(deck, dashboard, project, tiles);

  for (const card of cards.filter(({ widget }) => !deckTileKinds.has(widget.kind))) {
    yield share();
    await addCard(deck, card, source);
  }
  yield share();
  return mendedDeck((await deck.write({ outputType: 'uint8array' })) as Uint8Array);
}

/** A widget with what it shows of its project, and what the banner above it says. */
interface HeadedCard {
  widget: Widget;
  schedule: Schedule | null;
  state: CardState;
  heading: string;
}

/** The cards of a dashboard with their headings. A banner that stands over none is a card itself. */
function headedCards({ dashboard, project, scheduleFor }: DeckSource): HeadedCard[] {
  const page = pageState(dashboard, project);
  const cardOf = (widget: Widget, heading: string) => {
    const schedule = scheduleFor(widget);
    return { widget, schedule, state: cardState(widget, schedule, page), heading };
  };
  const widgets = dashboard.widgets.filter(({ kind }) => kind !== 'slicer');
  const isHeading = (widget: Widget | undefined) => widget?.kind === 'banner' && !widget.text;
  const cards: HeadedCard[] = [];
  let heading = '';
  for (const [place, widget] of widgets.entries()) {
    const next = widgets[place + 1];
    if (isHeading(widget)) heading = filledText(widget.title, scheduleFor(widget));
    if (!isHeading(widget)) cards.push(cardOf(widget, heading));
    else if (!next || isHeading(next)) cards.push(cardOf(widget, ''));
  }
  return cards;
}

function tilesOf({ widget, schedule, state, heading }: HeadedCard): DeckTile[] {
  const { scope, dates } = state.notes;
  const withScope = (text: string) => (scope ? `${text} (${scope})` : text);
  const isList = (widget.kind === 'cards' || widget.kind === 'info') && state.missing === null;
  const ownHeading = isList ? filledText(widget.title, schedule) : '';
  const tiles = state.missing === null ? deckTiles(widget, schedule!) : [missingTile(widget, schedule, state.missing)];
  if (ownHeading) {
    const headings = [heading, withScope(ownHeading), dates].filter(Boolean).join(' · ');
    return tiles.map((tile) => ({ ...tile, heading: headings }));
  }
  return tiles.map(({ notes = [], ...tile }) => ({
    ...tile,
    heading,
    label: withScope(tile.label),
    notes: [...notes, dates],
  }));
}

/** The title slide with the figures, and as many further slides as they need. */
function addFigures(
  deck: PptxGenJS,
  dashboard: Dashboard,
  schedule: Schedule | null,
  tiles: readonly DeckTile[],
): void {
  const { name, page = {} } = dashboard;
  const title = filledText(page.header ?? '', schedule) || name;
  // Without a data date there is nothing to say of it.
  const subtitle = filledText(page.subtitle || (schedule?.dataDate ? 'Data date {datadate}' : ''), schedule);
  const about = [
    unnamedProject(schedule, title, subtitle),
    subtitle,
    pageFactsText(pageFacts(dashboard, schedule), page.subtitle),
  ];
  const pages = tilePages(tileGroups(tiles));
  for (const [place, groups] of pages.entries()) {
    addTiles(addTitledSlide(deck, place === 0 ? title : 'Further key figures', about), groups);
  }
  if (pages.length === 0) addHeadingSlide(deck, title, title === name ? about : [name, ...about]);
}

/** What nobody has typed is not for the readers of a deck. */
const textsToReplace: ReadonlySet<string | undefined> = new Set([textToReplace, noteToReplace]);

/** What a card shows, on a slide of its own. */
async function addCard(deck: PptxGenJS, card: HeadedCard, source: DeckSource): Promise<void> {
  const { widget, schedule, state, heading } = card;
  const { kind } = widget;
  const title = filledText(widget.title, schedule) || source.dashboard.name;
  const isText = kind === 'text' || kind === 'banner';
  const text = isText ? filledText(widget.text ?? '', schedule) : '';
  const picture = kind === 'image' ? await deckPicture(widget) : null;
  if ((kind === 'image' && !picture) || textsToReplace.has(widget.text)) return;
  if (isText && (!text || text === title)) return addHeadingSlide(deck, title, [heading]);

  const { chart, table, missing = '' } = text || picture ? {} : figuresOf(card, source);
  const words = text || missing;
  const { scope, basis, dates } = state.notes;
  if (words && isForHeadingSlide(words)) return addHeadingSlide(deck, title, [heading, scope], words);

  const slide = addTitledSlide(deck, title, [heading, scope, basis, dates, chart?.about, table?.about]);
  if (words) addFittedText(slide, words, contentBox, { fontSize: 24, color: deckColors.text, valign: 'top' });
  else if (picture) addDeckPicture(slide, picture, title);
  else if (chart) addDeckChart(slide, chart);
  else if (table) addDeckTable(slide, table);
}

interface CardFigures extends WidgetContent {
  chart?: DeckChart;
  table?: DeckTable;
}

/** What a card shows of its project, or why that is nothing. */
function figuresOf({ widget, schedule, state }: HeadedCard, source: DeckSource): CardFigures {
  if (widget.kind === 'portfolio') return shown(portfolioTable(source.portfolio ?? []), true);
  if (state.missing !== null) return { missing: state.missing };
  const chart = deckChart(widget, schedule!);
  if (chart) return { chart, missing: chart.missing };
  const table = deckTable(widget, schedule!);
  if (!table) return { missing: `${widget.kind} widget: see the dashboard in Vantrel.` };
  return shown(table, isInWorkbook(widget, source));
}

/**
 * The workbook of a dashboard lists the activities of its own project that its filter leaves, and of others none. Groups are
 * those of one progress table alone.
 */
function isInWorkbook({ where: _, ...unfiltered }: Widget, { scheduleFor }: DeckSource): boolean {
  const hasGroups = unfiltered.kind === 'progress' || unfiltered.kind === 'controltable';
  return !hasGroups && scheduleFor(unfiltered) === scheduleFor({});
}

function shown(table: DeckTable, isInWorkbook: boolean): CardFigures {
  const { missing, leftOut } = table;
  if (!leftOut || !isInWorkbook) return { table, missing };
  return { table: { ...table, leftOut: `${leftOut} in the Excel export.` }, missing };
}
