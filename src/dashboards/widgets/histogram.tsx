import { histogramContent } from '../../core/reports/widgets/charts/histogram';
import { StackedHistogram } from '../../panes/charts/stacked-histogram';
import './curves.css';
import type { WidgetProps } from './widget-props';

/** How much labour and equipment is at work in each week. */
export function HistogramWidget({ schedule }: WidgetProps) {
  const { missing, ...chart } = histogramContent(schedule);
  return missing ? <p className="muted">{missing}</p> : <StackedHistogram {...chart} box="fitted" />;
}
