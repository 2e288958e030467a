import { clamp } from '../../../basics/numbers';
import type { Schedule } from '../../schedule/schedule';
import { fillPlaceholders } from '../dashboard-texts';
import { metricValue } from '../metrics/metric-value';
import type { FigureRow, Widget } from '../widget';
import { figureText, type ShownFigure } from './metric-figures';
import { figureHint } from './missing-figures';
import { widgetBasis } from './widget-basis';

/** A figure with what stands beside it. */
export interface LabelledFigure extends ShownFigure {
  label: string;
}

/** The rows of a table of key figures. */
export function keyFigures(schedule: Schedule, { rows = [] }: Widget): LabelledFigure[] {
  return rows.map((row) => ({
    label: row.label,
    text: row.metric ? metricValue(schedule, row.metric).value : typedText(schedule, row),
  }));
}

/** The cards of a grid of figures. */
export function cardFigures(schedule: Schedule, widget: Widget): LabelledFigure[] {
  const { rows = [], measure, decimals } = widget;
  const basis = widgetBasis(widget);
  return rows.map((row) => {
    const { label, metric } = row;
    if (!metric) return { label, text: typedText(schedule, row) };
    const figure = metricValue(schedule, metric, { measure, basis });
    const settings = decimals === undefined || heldOnCards.has(metric) ? {} : { decimals };
    return { label, text: figureText(figure, settings), tone: figure.tone, hint: figureHint(metric, figure) };
  });
}

/** Shares of a few activities, which decimals would only blur. */
const heldOnCards: ReadonlySet<string> = new Set(['startsOnTime', 'finishesOnTime']);

/** How many cards stand side by side. */
export function cardColumns({ cardCols = 3 }: Pick<Widget, 'cardCols'>): number {
  return clamp(cardCols, 1, 8);
}

function typedText(schedule: Schedule, { value }: FigureRow): string {
  return fillPlaceholders(value, schedule) || '–';
}
