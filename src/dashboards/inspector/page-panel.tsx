import type { Dashboard } from '../../core/reports/dashboard';

/** The theme of a dashboard, and what stands on its page around the cards. */
export function PagePanel(_props: { dashboard: Dashboard }) {
  return null;
}
