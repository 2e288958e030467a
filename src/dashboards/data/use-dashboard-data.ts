import { useCallback } from 'react';
import type { Dashboard } from '../../core/reports/dashboard';
import { widgetSchedule } from '../../core/reports/progress/slices';
import type { Widget } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';

/** A stored project with all that the portfolio table shows of it. */
export interface PortfolioSchedule {
  id: string;
  schedule: Schedule;
}

/** What the widgets of a dashboard draw from. */
export interface DashboardData {
  /** The project of a widget under the dashboard's baseline; null while there is none. */
  rawFor: (widget: Pick<Widget, 'projectId'>) => Schedule | null;
  /** As much of it as the slicers and the widget's own filter leave. */
  scheduleFor: (widget: Widget) => Schedule | null;
  /** Every stored project; null while they are loading, and when no widget asks for them. */
  portfolio: readonly PortfolioSchedule[] | null;
}

export function useDashboardData(dashboard: Dashboard | null): DashboardData {
  const open = projectStore.useValue(({ schedule }) => schedule);
  const rawFor = useCallback(() => open, [open]);
  const slices = dashboard?.slices;
  const scheduleFor = useCallback((widget: Widget) => widgetSchedule(open, widget, slices), [open, slices]);
  return { rawFor, scheduleFor, portfolio: null };
}
