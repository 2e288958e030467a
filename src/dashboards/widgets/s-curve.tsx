import { sCurveContent } from '../../core/reports/widgets/charts/s-curve';
import { LineChart } from '../../panes/charts/line-chart';
import './curves.css';
import type { WidgetProps } from './widget-props';

/** What was planned, earned and spent over time, and what is forecast. */
export function SCurveWidget({ widget, schedule }: WidgetProps) {
  const { missing, ...chart } = sCurveContent(schedule, widget);
  if (missing) return <p className="muted">{missing}</p>;
  return <LineChart {...chart} box="fitted" area={widget.chart === 'area'} legend={widget.showLegend !== false} />;
}
