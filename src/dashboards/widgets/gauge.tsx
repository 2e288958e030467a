/*
 * Puts one figure on a dial, with a hint below where there is one. DrillDown surrounds the whole
 * card, so dial and hint are one button where the metric has activities to show.
 */
import { fillPlaceholders } from '../../core/reports/dashboard/dashboard-texts';
import { gaugeContent } from '../../core/reports/widgets/figures/gauge';
import { Gauge } from '../charts/gauge';
import { DrillDown } from './drill-down';
import './figures.css';
import type { WidgetProps } from './widget-props';

/** One figure on a dial. */
export function GaugeWidget({ widget, schedule }: WidgetProps) {
  const { hint, ...dial } = gaugeContent(schedule, widget);
  return (
    <DrillDown widget={widget} schedule={schedule}>
      <div className="gauge-card">
        <Gauge {...dial} label={fillPlaceholders(widget.title, schedule)} />
        {hint && <small className="muted">{hint}</small>}
      </div>
    </DrillDown>
  );
}
