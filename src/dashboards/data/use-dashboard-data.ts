import { useMemo } from 'react';
import { remembered } from '../../basics/remembered';
import type { Dashboard } from '../../core/reports/dashboard';
import { widgetSchedule } from '../../core/reports/progress/slices';
import { applyDashboardBaseline } from '../../core/reports/setup/baseline-choices';
import type { Widget } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';
import { useSchedules } from './use-schedules';

/** A stored project with all that the portfolio table shows of it. */
export interface PortfolioSchedule {
  id: string;
  schedule: Schedule;
}

/** What the widgets of a dashboard draw from. The functions stay the same as long as their answers do. */
export interface DashboardData {
  /** The dashboard's own project, before its baseline is laid over. */
  project: Schedule | null;
  /** The project of a widget under the dashboard's baseline; null while there is none. */
  rawFor: (widget: Pick<Widget, 'projectId'>) => Schedule | null;
  /** As much of it as the slicers and the widget's own filter leave. */
  scheduleFor: (widget: Widget) => Schedule | null;
  /** Whether the project of a widget is still being read. */
  isLoading: (widget: Pick<Widget, 'projectId'>) => boolean;
  /** Every stored project; null while they are loading, and when no widget asks for them. */
  portfolio: readonly PortfolioSchedule[] | null;
}

export function useDashboardData(dashboard: Dashboard | null): DashboardData {
  const { projectId = null, baselineId, slices, widgets = [] } = dashboard ?? {};
  const { scheduleOf, all } = useSchedules(
    [projectId, ...widgets.map((widget) => widget.projectId ?? projectId)],
    widgets.some(({ kind }) => kind === 'portfolio'),
  );

  const projects = useMemo(() => {
    const loaded = (widget: Pick<Widget, 'projectId'>) => scheduleOf(widget.projectId ?? projectId);
    return {
      project: scheduleOf(projectId) ?? null,
      rawFor: (widget: Pick<Widget, 'projectId'>) => {
        const schedule = loaded(widget);
        return schedule ? applyDashboardBaseline(schedule, baselineId) : null;
      },
      isLoading: (widget: Pick<Widget, 'projectId'>) => loaded(widget) === undefined,
    };
  }, [scheduleOf, projectId, baselineId]);
  const { rawFor } = projects;
  // More widgets may have filters of their own than the last few filtered schedules that are kept elsewhere.
  const scheduleFor = useMemo(
    () => remembered((widget: Widget) => widgetSchedule(rawFor(widget), widget, slices)),
    [rawFor, slices],
  );
  const portfolio = useMemo(
    () =>
      all?.flatMap((id) => {
        const schedule = scheduleOf(id);
        return schedule ? [{ id, schedule }] : [];
      }) ?? null,
    [all, scheduleOf],
  );
  return useMemo(() => ({ ...projects, scheduleFor, portfolio }), [projects, scheduleFor, portfolio]);
}
