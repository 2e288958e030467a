/*
 * Shows one figure as strong text in its tone, with the hint both as tooltip and as small print.
 * DrillDown makes it a button where the metric has activities to show.
 */
import { kpiTileContent } from '../../core/reports/widgets/figures/kpi-tile';
import { DrillDown } from './drill-down';
import './figures.css';
import type { WidgetProps } from './widget-props';

/** One figure, as large as it can be read from afar. */
export function KpiTile({ widget, schedule }: WidgetProps) {
  const { text, tone, hint } = kpiTileContent(schedule, widget);
  return (
    <DrillDown widget={widget} schedule={schedule}>
      <div className="kpi" title={hint}>
        <strong className={tone}>{text}</strong>
        {hint && <small className="muted">{hint}</small>}
      </div>
    </DrillDown>
  );
}
