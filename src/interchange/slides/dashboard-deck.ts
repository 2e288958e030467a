import type PptxGenJS from 'pptxgenjs';
import type { AsyncSteps } from '../../basics/steps';
import type { Dashboard } from '../../core/reports/dashboard';
import { fillPlaceholders } from '../../core/reports/dashboard-texts';
import type { PortfolioRow } from '../../core/reports/metrics/portfolio-row';
import type { Widget } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';
import { addDeckChart, deckChartKinds } from './deck-charts';
import { contentBox, deckColors, deckFont, slideSize } from './deck-look';

export interface DeckSource {
  dashboard: Dashboard;
  /** What a widget shows of its project; null when there is none. */
  scheduleFor: (widget: Widget) => Schedule | null;
  /** A line for every stored project; null when no widget asks for them. */
  portfolio: readonly PortfolioRow[] | null;
  /** Whether the project lacks what a widget needs. */
  blocked?: (widget: Widget) => boolean;
}

/** Makes a dashboard into slides with charts and tables that can be edited: a title slide with its figures, then one a card. */
export async function* dashboardToPptx(source: DeckSource): AsyncSteps<Uint8Array<ArrayBuffer>> {
  const { dashboard, scheduleFor } = source;
  const { default: Presentation } = await import('pptxgenjs');
  const deck = new Presentation();
  deck.layout = 'LAYOUT_WIDE';
  deck.title = dashboard.name;
  deck.company = 'Vantrel 4D';
  deck.author = 'Vantrel 4D';
  deck.theme = { headFontFace: deckFont, bodyFontFace: deckFont };
  deck.defineSlideMaster({
    title: masterName,
    background: { color: deckColors.background },
    objects: [{ rect: { x: 0, y: 0, w: slideSize.w, h: 0.08, fill: { color: deckColors.accent } } }],
    slideNumber: { x: 12.4, y: 7.05, w: 0.6, h: 0.3, fontSize: 9, color: deckColors.muted },
  });
  addTitledSlide(deck, dashboard.name);
  yield 0;
  for (const [place, widget] of dashboard.widgets.entries()) {
    const schedule = scheduleFor(widget);
    const slide = addTitledSlide(deck, fillPlaceholders(widget.title, schedule) || dashboard.name);
    if (schedule && deckChartKinds.has(widget.kind)) {
      const missing = addDeckChart(slide, widget, schedule);
      if (missing) slide.addText(missing, { ...contentBox, fontSize: 14, color: deckColors.muted });
    }
    yield (place + 1) / (dashboard.widgets.length + 1);
  }
  return (await deck.write({ outputType: 'uint8array', compression: true })) as Uint8Array<ArrayBuffer>;
}

const masterName = 'VANTREL';

function addTitledSlide(deck: PptxGenJS, title: string): PptxGenJS.Slide {
  const slide = deck.addSlide({ masterName });
  slide.addText(title, { x: 0.4, y: 0.25, w: 12.533, h: 0.55, fontSize: 22, bold: true, color: deckColors.title });
  return slide;
}
