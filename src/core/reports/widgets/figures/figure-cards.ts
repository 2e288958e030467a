/*
 * Works out the content of a grid of cards from the rows of a widget. A row with a metric goes
 * through metricValue and figureText, one without shows its typed text. A widget without rows gets
 * a request to add figures.
 */
import { clamp } from '../../../../basics/numbers';
import type { Schedule } from '../../../schedule/schedule';
import { metricValue } from '../../metrics/metric-value';
import type { Widget } from '../../widget';
import { widgetBasis } from '../widget-basis';
import type { WidgetContent } from '../widget-content';
import { figureText, type LabelledFigure, typedText } from './figure-texts';
import { figureHint } from './missing-figures';

export interface FigureCardsContent extends WidgetContent {
  figures: readonly LabelledFigure[];
  /** How many stand side by side. */
  columns: number;
}

/** The cards of a grid of figures. */
export function figureCardsContent(schedule: Schedule, widget: Widget): FigureCardsContent {
  // Three columns unless set, held between 1 and 8: 12 becomes 8.
  const { rows = [], measure, decimals, cardCols = 3 } = widget;
  const basis = widgetBasis(widget);
  return {
    missing: rows.length === 0 ? 'Add figures in the widget settings.' : undefined,
    figures: rows.map((row) => {
      const { label, metric } = row;
      if (!metric) return { label, text: typedText(schedule, row) };
      const figure = metricValue(schedule, metric, { measure, basis });
      // Empty settings make figureText keep the figure's own text. The set stands below this
      // function, which works because it is read at the call, after the module has loaded.
      const settings = decimals === undefined || heldOnCards.has(metric) ? {} : { decimals };
      const { tone, rule } = figure;
      return { label, text: figureText(figure, settings), tone, rule, hint: figureHint(metric, figure) };
    }),
    columns: clamp(cardCols, 1, 8),
  };
}

/** Shares of a few activities, which decimals would only blur. */
const heldOnCards: ReadonlySet<string> = new Set(['startsOnTime', 'finishesOnTime']);
