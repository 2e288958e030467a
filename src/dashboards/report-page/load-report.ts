import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { type PortfolioRow, portfolioRow } from '../../core/reports/metrics/portfolio-row';
import { widgetSchedule } from '../../core/reports/progress/slices';
import { applyDashboardBaseline } from '../../core/reports/setup/baseline-choices';
import type { Widget } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';
import type { ReportLink } from '../../state/report-link';
import type { StorageBackend } from '../../storage/backend';
import { readSchedule } from '../../storage/stored-schedules';

/** A stored dashboard with all that it draws from. */
export interface LoadedReport {
  /** It names the project that is reported on. */
  dashboard: Dashboard;
  /** That project under the dashboard's baseline; null when there is none. */
  project: Schedule | null;
  cards: readonly ReportCard[];
  /** A line for every stored project; null when no card asks for them. */
  portfolio: readonly PortfolioRow[] | null;
}

interface ReportCard {
  widget: Widget;
  /** As much of its project as the slicers and its own filter leave. */
  schedule: Schedule | null;
}

/** Reads a dashboard and its projects, each once and one after the other. Rejects with the sentence of what failed. */
export async function loadReport({ dashboardId, projectId, backend }: ReportLink): Promise<LoadedReport> {
  const stored = await backend.getDashboard(dashboardId);
  if (!stored) throw new Error('Dashboard not found');
  const dashboard = { ...stored, projectId: projectId ?? stored.projectId };
  const { widgets, baselineId, slices } = dashboard;

  const schedules = new Map<string, Schedule | null>();
  for (const id of [dashboard.projectId, ...widgets.map((widget) => widget.projectId)]) {
    if (id && !schedules.has(id)) schedules.set(id, await readSchedule(backend, id));
  }
  const portfolio = widgets.some(({ kind }) => kind === 'portfolio') ? await readPortfolio(backend, schedules) : null;

  const shownOf = (id: string | null) => {
    const schedule = schedules.get(id ?? '');
    return schedule ? applyDashboardBaseline(schedule, baselineId) : null;
  };
  const cards = widgets.map((widget) => {
    const schedule = shownOf(widget.projectId || dashboard.projectId);
    return { widget, schedule: widgetSchedule(schedule, widget, slices) };
  });
  return { dashboard, project: shownOf(dashboard.projectId), cards, portfolio };
}

/** Only the lines are kept: there may be hundreds of large projects. */
async function readPortfolio(
  backend: StorageBackend,
  known: ReadonlyMap<string, Schedule | null>,
): Promise<PortfolioRow[]> {
  const rows: PortfolioRow[] = [];
  for (const { id } of await backend.listProjects()) {
    const schedule = known.has(id) ? known.get(id) : await readSchedule(backend, id);
    if (schedule) rows.push(portfolioRow(id, schedule));
  }
  return rows;
}
