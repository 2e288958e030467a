import { clampWidgetWidth, type Dashboard, widgetRows } from '../../core/reports/dashboard';
import { fillPlaceholders } from '../../core/reports/texts';
import type { DashboardData } from '../data/use-dashboard-data';
import './canvas.css';
import { WidgetBody } from './widget-body';

interface DashboardCanvasProps {
  dashboard: Dashboard;
  data: DashboardData;
  /** Cards can be moved, resized, copied and removed. */
  editing: boolean;
  onChange: (dashboard: Dashboard) => void;
  selected: string | null;
  onSelect: (widgetId: string | null) => void;
}

/** A dashboard as a page. */
export function DashboardCanvas({ dashboard, data, onChange }: DashboardCanvasProps) {
  return (
    <div className="dash-canvas">
      <div className="dash-grid">
        {dashboard.widgets.map((widget) => (
          <section
            key={widget.id}
            className={`widget kind-${widget.kind}`}
            style={{
              gridColumn: `span ${clampWidgetWidth(widget.w)}`,
              gridRow: `span ${widgetRows(widget.h)}`,
            }}
          >
            <h3>{fillPlaceholders(widget.title, data.scheduleFor(widget))}</h3>
            <WidgetBody
              widget={widget}
              schedule={data.scheduleFor(widget)}
              portfolio={data.portfolio}
              slices={dashboard.slices ?? []}
              onSlices={(slices) => onChange({ ...dashboard, slices })}
            />
          </section>
        ))}
      </div>
    </div>
  );
}
