import { compareText } from '../../basics/texts';
import { sameContent } from '../../basics/unchanged';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import type { ProjectListEntry } from '../../interchange/team/project-list';
import { displayChoice, keepDisplayChoice } from '../../platform/address';
import { failedSavesStore, failureStatus } from '../../state/failed-saves';
import { projectStore } from '../../state/project-store';
import type { StorageBackend } from '../../storage/backend';
import { createStore } from '../../ui/create-store';
import { type DashboardHistory, noHistory } from './dashboard-history';

interface ReportsState {
  /** The place that the dashboards and projects come from; null until one has been asked. */
  backend: StorageBackend | null;
  /** The user's own templates are among them; null until they have been listed. */
  dashboards: readonly Dashboard[] | null;
  hasFailedListing: boolean;
  projects: readonly ProjectListEntry[];
  shownId: string | null;
  /** Of the shown dashboard. */
  history: DashboardHistory;
  /** The shown dashboard is being customised. */
  isEditing: boolean;
  selectedWidget: string | null;
  /** The wizard is open, for a new dashboard or for the shown one, whose baseline may be what is asked for. */
  wizard: 'new' | 'edit' | 'baseline' | null;
  /** A dashboard is being made or deleted. */
  isBusy: boolean;
  /** A file that is being written, and how far it is. */
  exporting: string | null;
  /** The line over the dashboard. */
  message: Message | null;
  /** The dashboard that could not be saved last, and why. It stands until that is saved, whatever else there is to say. */
  unsaved: { id: string; text: string } | null;
  /** What tells of changes that have become a copy beside newer work. Each stands until it is dismissed. */
  copies: readonly string[];
}

export interface Message {
  text: string;
  /** What the status line says can be either. */
  tone: 'done' | 'failed' | 'neutral';
}

/** What the page of reports holds, for as long as the application runs. */
export const reportsStore = createStore<ReportsState>(() => ({
  backend: null,
  dashboards: null,
  hasFailedListing: false,
  projects: [],
  shownId: null,
  history: noHistory,
  isEditing: false,
  selectedWidget: null,
  wizard: null,
  isBusy: false,
  exporting: null,
  message: null,
  unsaved: null,
  copies: [],
}));

const choiceOfDashboard = 'dashboard';
reportsStore.subscribe(({ shownId }, before) => {
  if (shownId !== null && shownId !== before.shownId) keepDisplayChoice(choiceOfDashboard, shownId);
});

/** Says something over the dashboard, as the page covers the status line. */
export function sayInReports(text: string, failed = false): void {
  if (text !== '') sayIfClosed(text);
  reportsStore.setState({ message: text === '' ? null : { text, tone: failed ? 'failed' : 'done' } });
}

/** Says in the status line what has ended only after the reports were closed. */
export function sayIfClosed(text: string): void {
  const { view, setStatus } = projectStore.getState();
  if (view !== 'dashboards') setStatus(text);
}

/** Repeats over the dashboard what the status line says from now on, such as that the project is saved. */
export function repeatStatus(): () => void {
  return projectStore.subscribe(({ status, busy }, before) => {
    if (busy || status === before.status) return;
    // A failed save has a notice of its own, over everything.
    const hasNotice = failedSavesStore.getState().failures.some((failure) => failureStatus(failure) === status);
    reportsStore.setState({ message: hasNotice ? null : { text: status, tone: 'neutral' } });
  });
}

/** As it is stored, however this browser looks at it. */
export function shownDashboard(): Dashboard | null {
  const { dashboards, shownId } = reportsStore.getState();
  return dashboards?.find(({ id }) => id === shownId) ?? null;
}

export function useShownDashboard(): Dashboard | null {
  return reportsStore.useValue(shownDashboard);
}

/** What changes in the state when another dashboard is shown; nothing when it is the same. */
export function showing(id: string | null): Partial<ReportsState> {
  const isShown = reportsStore.getState().shownId === id;
  return isShown ? {} : { shownId: id, history: noHistory, selectedWidget: null };
}

/** Changes the list and shows a dashboard of it: a given one, else the one before, else the first. */
export function holdDashboards(
  change: (held: readonly Dashboard[]) => Dashboard[],
  shownId = reportsStore.getState().shownId ?? displayChoice(choiceOfDashboard),
): void {
  const before = shownDashboard();
  const dashboards = change(reportsStore.getState().dashboards ?? []).sort((a, b) => compareText(a.name, b.name));
  const shown =
    dashboards.find(({ id }) => id === shownId) ?? dashboards.find(({ isTemplate }) => !isTemplate) ?? dashboards[0];
  // An undo would take away what others have made of it.
  const isChanged = !sameContent({ ...before, updatedAt: '' }, { ...shown, updatedAt: '' });
  reportsStore.setState({ dashboards, ...showing(shown?.id ?? null), ...(isChanged && { history: noHistory }) });
}

/** Shows a dashboard to be read. */
export function openDashboard(id: string): void {
  const { message } = reportsStore.getState();
  reportsStore.setState({
    ...showing(id),
    isEditing: false,
    selectedWidget: null,
    message: message?.tone === 'failed' ? message : null,
  });
}

export function selectWidget(selectedWidget: string | null): void {
  reportsStore.setState({ selectedWidget });
}

export function setEditing(isEditing: boolean): void {
  reportsStore.setState({ isEditing, selectedWidget: null });
}

export function openWizard(wizard: ReportsState['wizard']): void {
  reportsStore.setState({ wizard });
}
