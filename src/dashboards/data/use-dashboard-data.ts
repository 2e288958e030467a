import { useMemo } from 'react';
import { entryOf } from '../../basics/grouping';
import { remembered } from '../../basics/remembered';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import type { PortfolioRow } from '../../core/reports/metrics/portfolio-row';
import { type WidgetScope, widgetSchedule } from '../../core/reports/progress/slices';
import { applyDashboardBaseline } from '../../core/reports/setup/baseline-choices';
import type { Widget } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';
import { projectsOf, useLook, withLook } from '../state/looks';
import { useSchedules } from './use-schedules';

/** What the widgets of a dashboard draw from. The functions stay the same as long as their answers do. */
export interface DashboardData {
  /** As this browser looks at it. */
  dashboard: Dashboard;
  /** The dashboard's own project, before its baseline is laid over. */
  project: Schedule | null;
  /** The project of a widget under the dashboard's baseline; null while there is none. */
  rawFor: (widget: Pick<Widget, 'projectId'>) => Schedule | null;
  /** As much of it as the slicers and the widget's own filter leave. */
  scheduleFor: (widget: WidgetScope) => Schedule | null;
  /** Whether the project of a widget is still being read. */
  isLoading: (widget: Pick<Widget, 'projectId'>) => boolean;
  /** A line for every stored project; null while they are loading, and when no widget asks for them. */
  portfolio: readonly PortfolioRow[] | null;
}

/** What is shown of a stored dashboard, with the look that this browser takes at it. */
export function useDashboardData(stored: Dashboard): DashboardData {
  const look = useLook(stored.id);
  const { scheduleOf, portfolio } = useSchedules(
    projectsOf({ ...stored, ...look }),
    stored.widgets.some(({ kind }) => kind === 'portfolio'),
  );
  const dashboard = useMemo(() => withLook(stored, look, scheduleOf), [stored, look, scheduleOf]);
  const { projectId, baselineId, slices } = dashboard;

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
  const filtered = useMemo(() => filteredBy(slices), [slices]);
  return useMemo(() => {
    const scheduleFor = (widget: WidgetScope) => filtered(rawFor(widget), widget);
    return { dashboard, ...projects, scheduleFor, portfolio };
  }, [dashboard, projects, rawFor, filtered, portfolio]);
}

/**
 * What widgets show under some slices. It is kept as long as these stay: widgets can have more filters of their own than
 * the last few filtered projects that are remembered in any case.
 */
function filteredBy(slices: Dashboard['slices']) {
  const resultsOf = remembered((_: Schedule) => new Map<string, Schedule | null>());
  return (schedule: Schedule | null, widget: WidgetScope) => {
    if (!schedule) return null;
    const { kind, ignoreSlicers, where } = widget;
    const key = JSON.stringify([kind === 'slicer', ignoreSlicers, where]);
    return entryOf(resultsOf(schedule), key, () => widgetSchedule(schedule, widget, slices));
  };
}
