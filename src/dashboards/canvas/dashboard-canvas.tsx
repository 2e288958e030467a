import { memo, useCallback, useLayoutEffect, useRef } from 'react';
import type { Dashboard } from '../../core/reports/dashboard';
import type { CardBorder, Slice, Widget } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';
import { classNames } from '../../ui/class-names';
import type { DashboardData, PortfolioSchedule } from '../data/use-dashboard-data';
import './canvas.css';
import { CardBoundary } from './card-boundary';
import './grounds.css';
import { pageAppearance } from './page-appearance';
import { PageHead, PrintFooter } from './page-head';
import { slicesFor, WidgetBody } from './widget-body';
import { WidgetFrame } from './widget-frame';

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
  const { widgets, page, slices } = dashboard;
  const { className, style } = pageAppearance(dashboard);
  const project = data.rawFor({});
  const change = useChange(dashboard, onChange);
  const onSlices = useCallback((slices: Slice[]) => change((current) => ({ ...current, slices })), [change]);
  return (
    <div className={classNames('dash-canvas', className)} style={style}>
      <PageHead dashboard={dashboard} schedule={project} />
      <PageHead dashboard={dashboard} schedule={project} print />
      <div className="dash-grid">
        {widgets.map((widget) => (
          <Card
            key={widget.id}
            widget={widget}
            pageBorder={page?.border}
            schedule={data.scheduleFor(widget)}
            portfolio={widget.kind === 'portfolio' ? data.portfolio : null}
            slices={slicesFor(widget.kind, slices)}
            onSlices={onSlices}
          />
        ))}
      </div>
      <PrintFooter dashboard={dashboard} />
    </div>
  );
}

/** A function, always the same, that makes a change to the dashboard as it is by then. */
function useChange(dashboard: Dashboard, onChange: (dashboard: Dashboard) => void) {
  const latest = useRef({ dashboard, onChange });
  useLayoutEffect(() => {
    latest.current = { dashboard, onChange };
  });
  return useCallback((edit: (current: Dashboard) => Dashboard) => {
    const { dashboard, onChange } = latest.current;
    onChange(edit(dashboard));
  }, []);
}

interface CardProps {
  widget: Widget;
  pageBorder: CardBorder | undefined;
  schedule: Schedule | null;
  portfolio: readonly PortfolioSchedule[] | null;
  slices: readonly Slice[];
  onSlices: (slices: Slice[]) => void;
}

/** Drawn anew only when something of its own has changed. */
const Card = memo(function Card({ widget, pageBorder, schedule, portfolio, slices, onSlices }: CardProps) {
  return (
    <WidgetFrame widget={widget} pageBorder={pageBorder} schedule={schedule}>
      <CardBoundary source={[widget, schedule, portfolio, slices]}>
        <WidgetBody widget={widget} schedule={schedule} portfolio={portfolio} slices={slices} onSlices={onSlices} />
      </CardBoundary>
    </WidgetFrame>
  );
});
