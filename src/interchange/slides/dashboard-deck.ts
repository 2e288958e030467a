import type PptxGenJS from 'pptxgenjs';
import type { AsyncSteps } from '../../basics/steps';
import { andMore } from '../../basics/texts';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { shortFilterText } from '../../core/reports/dashboard/dashboard-texts';
import type { PortfolioRow } from '../../core/reports/metrics/portfolio-row';
import { ownScopeText, type WidgetScope } from '../../core/reports/progress/slices';
import type { Widget } from '../../core/reports/widget';
import { basisNote } from '../../core/reports/widgets/basis-note';
import { noBaselineText } from '../../core/schedule/assigned-baseline';
import type { Schedule } from '../../core/schedule/schedule';
import { deckChart } from './chart-data';
import { addDeckChart } from './deck-charts';
import { contentBox, deckColors } from './deck-look';
import { addTitledSlide, prepareDeck } from './deck-master';
import { addDeckPicture } from './deck-pictures';
import { addDeckTable, deckTable, portfolioTable } from './deck-tables';
import { addFittedText, addLastLine, filledText } from './deck-texts';
import { addTiles, type DeckTile, deckTileKinds, deckTiles, mostTiles } from './deck-tiles';
import { mendedDeck } from './mended-deck';

export interface DeckSource {
  dashboard: Dashboard;
  /** What a widget shows of its project; null when there is none. */
  scheduleFor: (widget: WidgetScope) => Schedule | null;
  /** A line for every stored project; null when no widget asks for them. */
  portfolio: readonly PortfolioRow[] | null;
  /** Whether the project lacks what a widget needs. */
  blocked: (widget: Widget) => boolean;
}

/** Makes a dashboard into slides with charts and tables that can be edited: a title slide with its figures, then one a card. */
export async function* dashboardToPptx(source: DeckSource): AsyncSteps<Uint8Array<ArrayBuffer>> {
  const { dashboard, scheduleFor, blocked } = source;
  const { default: Presentation } = await import('pptxgenjs');
  const deck = new Presentation();
  const ownSchedule = scheduleFor({});
  prepareDeck(deck, dashboard, ownSchedule);

  const widgets = dashboard.widgets.filter(({ kind }) => kind !== 'slicer');
  let done = 0;
  const share = () => done++ / (widgets.length + 1);

  const tiles: DeckTile[] = [];
  for (const widget of widgets.filter(({ kind }) => deckTileKinds.has(kind))) {
    yield share();
    const schedule = scheduleFor(widget);
    if (!schedule) continue;
    const scope = ownScopeText(widget, dashboard.slices);
    const figures = deckTiles(widget, schedule, blocked(widget));
    tiles.push(...figures.map((tile) => (scope ? { ...tile, label: `${tile.label} (${scope})` } : tile)));
  }
  addTitleSlide(deck, dashboard, ownSchedule, tiles);

  for (const widget of widgets.filter(({ kind }) => !deckTileKinds.has(kind))) {
    yield share();
    await addWidget(deck, widget, source);
  }
  yield share();
  return mendedDeck((await deck.write({ outputType: 'uint8array' })) as Uint8Array);
}

function addTitleSlide(
  deck: PptxGenJS,
  { name, page = {}, slices }: Dashboard,
  schedule: Schedule | null,
  allTiles: readonly DeckTile[],
): void {
  const tiles = allTiles.slice(0, mostTiles);
  const leftOut = allTiles.length - tiles.length;
  const slide = addTitledSlide(deck, filledText(page.header ?? '', schedule) || name);
  // Without a data date there is nothing to say of it.
  const subtitle = page.subtitle || (schedule?.dataDate ? 'Data date {datadate}' : '');
  const baseline = schedule ? (noBaselineText(schedule) ?? '') : '';
  addSubtitle(slide, [filledText(subtitle, schedule), baseline, shortFilterText(slices)]);
  addTiles(slide, tiles);
  if (leftOut > 0) addLastLine(slide, andMore(leftOut));
  if (tiles.length > 0) return;
  const nameBox = { ...contentBox, y: 3, h: 1 };
  addFittedText(slide, name, nameBox, { fontSize: 28, color: deckColors.title, align: 'center' });
}

function addSubtitle(slide: PptxGenJS.Slide, texts: readonly (string | undefined)[]): void {
  const text = texts.filter(Boolean).join(' · ');
  const box = { ...contentBox, y: 0.78, h: 0.3 };
  if (text) addFittedText(slide, text, box, { fontSize: 11, color: deckColors.muted });
}

/** What a widget shows, on a slide of its own. */
async function addWidget(deck: PptxGenJS, widget: Widget, source: DeckSource): Promise<void> {
  const { kind } = widget;
  const schedule = source.scheduleFor(widget);
  const title = filledText(widget.title, schedule) || source.dashboard.name;
  const slide = addTitledSlide(deck, title);
  const isBlocked = source.blocked(widget);
  const table = schedule && !isBlocked ? deckTable(widget, schedule) : undefined;
  const basis = isBlocked ? '' : basisNote(widget, schedule);
  addSubtitle(slide, [ownScopeText(widget, source.dashboard.slices), basis, table?.note]);
  const note = (text: string, fontSize = 14) =>
    addFittedText(slide, text, contentBox, { fontSize, color: deckColors.muted, align: 'center' });

  if (isBlocked) {
    note('Needs a baseline: assign one and schedule the project, then export again.', 16);
  } else if (kind === 'text' || kind === 'banner') {
    const text = filledText(widget.text || widget.title, schedule);
    addFittedText(slide, text, contentBox, { fontSize: 16, color: deckColors.text, valign: 'top' });
  } else if (kind === 'image') {
    await addDeckPicture(slide, widget, title);
  } else if (kind === 'portfolio') {
    addDeckTable(slide, portfolioTable(source.portfolio ?? []));
  } else if (!schedule) {
    note('No project selected for this widget.');
  } else {
    const chart = deckChart(widget, schedule);
    if (chart?.missing) note(chart.missing);
    else if (chart) addDeckChart(slide, chart);
    else if (!table) note(`${kind} widget: see the dashboard in Vantrel.`);
    else if (table.rows.length === 0) note('None.');
    else addDeckTable(slide, table);
  }
}
