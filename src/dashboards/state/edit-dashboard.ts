import { makeId } from '../../basics/ids';
import { changedById } from '../../basics/lists';
import { type Settings, withFields, withSettings } from '../../basics/unchanged';
import { withoutWidget, withWidgetCopied } from '../../core/reports/dashboard/arrangement';
import type { Dashboard, DashboardPage } from '../../core/reports/dashboard/dashboard';
import type { Slice, Widget } from '../../core/reports/widget';
import { mayOnlyRead } from '../../storage/administration';
import { redone, undone, withDashboardBefore } from './dashboard-history';
import { endLook, type Look, lookAt } from './looks';
import { reportsStore, sayInReports, selectWidget, shownDashboard } from './reports-store';
import { changesOf } from './saved-changes';

/**
 * Changes a dashboard, as it is at this moment: it is drawn, can be undone, and is saved. It is the shown one, or that of an
 * id, for what has taken so long that another may be shown by now, or none, as it has been deleted.
 */
export function changeDashboard(change: (dashboard: Dashboard) => Dashboard, id?: string): void {
  const { dashboards, history, shownId } = reportsStore.getState();
  const before = dashboards?.find((one) => one.id === (id ?? shownId));
  const changed = before && change(before);
  if (!changed || changed === before) return;
  if (before.id === shownId) reportsStore.setState({ history: withDashboardBefore(history, before, Date.now()) });
  replace({ ...changed, updatedAt: new Date().toISOString() });
}

/** Changes what a widget is told. */
export function changeWidget(id: string, settings: Settings<Widget>, dashboardId?: string): void {
  changeDashboard((dashboard) => {
    const widgets = changedById(dashboard.widgets, id, (widget) => withSettings(widget, settings));
    return widgets === dashboard.widgets ? dashboard : { ...dashboard, widgets };
  }, dashboardId);
}

/** Changes how a dashboard looks as a page. */
export function changePage(settings: Settings<DashboardPage>, dashboardId?: string): void {
  changeDashboard((dashboard) => {
    const { page = {} } = dashboard;
    const changed = withSettings(page, settings);
    return changed === page ? dashboard : { ...dashboard, page: changed };
  }, dashboardId);
}

/** Shows another project, baseline or part of it: to everybody where the dashboard is customised, else in this browser. */
export function choose(choice: Look): void {
  if (reportsStore.getState().isEditing) storeChoice(choice);
  else lookAt(choice);
}

/** Restricts the cards to what is chosen in some of them. */
export function chooseSlices(slices: Slice[]): void {
  choose({ slices });
}

/** Changes for everybody what the shown dashboard shows. An earlier look would hide that from who has done it. */
export function storeChoice(choice: Look): void {
  endLook();
  changeDashboard((shown) => withFields<Dashboard>(shown, choice));
}

/** Puts a copy behind a widget, and selects it. */
export function copyWidget(id: string): void {
  const copyId = makeId('w');
  changeDashboard((shown) => withWidgetCopied(shown, id, copyId));
  selectWidget(copyId);
}

export function removeWidget(id: string): void {
  changeDashboard((shown) => withoutWidget(shown, id));
  if (reportsStore.getState().selectedWidget === id) selectWidget(null);
}

export function undoEdit(): void {
  go(undone);
}

export function redoEdit(): void {
  go(redone);
}

function go(way: typeof undone): void {
  const shown = shownDashboard();
  const step = shown && way(reportsStore.getState().history, shown);
  if (!step) return;
  reportsStore.setState({ history: step.history });
  replace(step.dashboard);
}

function replace(dashboard: Dashboard): void {
  const { backend, dashboards } = reportsStore.getState();
  const before = dashboards!.find(({ id }) => id === dashboard.id);
  reportsStore.setState({ dashboards: dashboards!.map((one) => (one === before ? dashboard : one)) });
  if (!mayOnlyRead(backend!)) changesOf(backend!).put(dashboard, before);
  else sayInReports("Your account is a viewer's: these changes are not kept.", true);
}
