import type { Dashboard } from '../../core/reports/dashboard/dashboard';

/** What undo and redo go to. Its dashboards share all that a change has left alone. */
export interface DashboardHistory {
  /** Oldest first. */
  past: readonly Dashboard[];
  /** The last undone is the last. */
  future: readonly Dashboard[];
  /** The moment of the last change; 0 after an undo or redo, so that the next change is a step of its own. */
  at: number;
}

export const noHistory: DashboardHistory = { past: [], future: [], at: 0 };

const longestPast = 60;
/** Changes that follow each other as fast as this are one step: a typed name, a dragged slider. */
const burstMs = 700;

/** The history after a change that was made now; `before` is the dashboard as it was. */
export function withDashboardBefore(
  { past, future, at }: DashboardHistory,
  before: Dashboard,
  now: number,
): DashboardHistory {
  if (now - at <= burstMs) return { past, future, at: now };
  return { past: [...past, before].slice(-longestPast), future: [], at: now };
}

/** The dashboard that undo goes back to, with the history after it; null when there is none. */
export function undone({ past, future }: DashboardHistory, shown: Dashboard): HistoryStep | null {
  const dashboard = past.at(-1);
  return dashboard ? { dashboard, history: { past: past.slice(0, -1), future: [...future, shown], at: 0 } } : null;
}

/** The dashboard that redo brings back, with the history after it; null when there is none. */
export function redone({ past, future }: DashboardHistory, shown: Dashboard): HistoryStep | null {
  const dashboard = future.at(-1);
  return dashboard ? { dashboard, history: { past: [...past, shown], future: future.slice(0, -1), at: 0 } } : null;
}

interface HistoryStep {
  dashboard: Dashboard;
  history: DashboardHistory;
}
