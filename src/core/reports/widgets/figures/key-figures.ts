/*
 * Turns the rows kept in a widget into pairs of label and text, each text taken either from what
 * was typed or from a metric of the schedule.
 */
import type { Schedule } from '../../../schedule/schedule';
import { metricValue } from '../../metrics/metric-value';
import type { Widget } from '../../widget';
import type { WidgetContent } from '../widget-content';
import { type LabelledFigure, typedText } from './figure-texts';

interface KeyFiguresContent extends WidgetContent {
  rows: readonly LabelledFigure[];
}

/** The rows of a table of key figures. */
export function keyFiguresContent(schedule: Schedule, { rows = [] }: Widget): KeyFiguresContent {
  return {
    missing: rows.length === 0 ? 'Add rows in the widget settings.' : undefined,
    rows: rows.map((row) => {
      const { label, metric } = row;
      // An empty metric counts as none, so such a row shows its typed text and carries no rule.
      if (!metric) return { label, text: typedText(schedule, row) };
      const { value, rule } = metricValue(schedule, metric);
      return { label, text: value, rule };
    }),
  };
}
