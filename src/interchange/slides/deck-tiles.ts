import type PptxGenJS from 'pptxgenjs';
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
import { deckColors } from './deck-look';
import { addFittedText, filledText } from './deck-texts';

/** A figure on the title slide. */
export interface DeckTile {
  label: string;
  value: string;
  tone?: Tone | undefined;
  /** By what it is weighed: "By cost". */
  basis?: string;
}

/** The kinds of widget whose figures stand on the title slide. */
export const deckTileKinds: ReadonlySet<WidgetKind> = new Set(['kpi', 'gauge', 'cards', 'info']);

/** The title slide has room for so many. */
export const mostTiles = 16;

/** The figures of a widget of one of these kinds, as it shows them on screen. */
export function deckTiles(widget: Widget, schedule: Schedule, isBlocked: boolean): DeckTile[] {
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

export function addTiles(slide: PptxGenJS.Slide, tiles: readonly DeckTile[]): void {
  for (const [place, { label, value, tone, basis }] of tiles.entries()) {
    const x = 0.4 + (place % 4) * 3.15;
    const y = 1.35 + Math.floor(place / 4) * 1.35;
    slide.addShape('rect', { x, y, w: 3, h: 1.2, fill: { color: 'F2F5F8' }, line: { color: 'D5DCE3', width: 0.75 } });
    const color = tone ? toneColors[tone] : deckColors.title;
    const valueBox = { x: x + 0.15, y: y + 0.12, w: 2.7, h: 0.6 };
    addFittedText(slide, value, valueBox, { fontSize: 22, color, bold: true });
    const labelBox = { x: x + 0.15, y: y + 0.72, w: 2.7, h: 0.38 };
    addFittedText(slide, label, labelBox, { fontSize: 11, color: '5B6673' });
    const basisBox = { x: x + 0.15, y: y + 0.05, w: 2.7, h: 0.15 };
    if (basis) addFittedText(slide, basis, basisBox, { fontSize: 8, color: deckColors.muted, align: 'right' });
  }
}

const toneColors: Readonly<Record<Tone, string>> = { bad: 'C4321F', good: '2E8540' };
