import { comboCurveContent } from '../../core/reports/widgets/charts/combo-curve';
import { ComboCurve } from '../charts/combo-curve';
import './curves.css';
import type { WidgetProps } from './widget-props';

/** The weighted progress in per cent, over bars with what each period adds. */
export function ComboWidget({ widget, schedule }: WidgetProps) {
  const { missing, ...chart } = comboCurveContent(schedule, widget);
  if (missing) return <p className="muted">{missing}</p>;
  return <ComboCurve {...chart} labels={widget.showLabels !== false} legend={widget.showLegend !== false} />;
}
