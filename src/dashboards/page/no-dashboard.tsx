/*
 * Fills the main area when no dashboard is shown, with one of three states: the listing failed, it
 * is still under way, or it is done and something can be picked.
 */
import { LayoutDashboard } from 'lucide-react';
import { ToolButton } from '../../ui/controls/tool-button';
import { reportsStore } from '../state/reports-store';
import { reloadDashboards } from '../state/stored-dashboards';

/** What stands in the place of a dashboard while there is none to show. */
export function NoDashboard() {
  // An empty list counts as listed, so it leads to the hint about templates and not to "Loading…".
  const isListed = reportsStore.useValue(({ dashboards }) => dashboards !== null);
  const hasFailed = reportsStore.useValue(({ hasFailedListing }) => hasFailedListing);
  // Comes first, because after a failed first listing the list is still null and would read as
  // loading.
  if (hasFailed) {
    return (
      <div className="reports-empty">
        <p>The dashboards could not be listed.</p>
        <ToolButton label="Try again" onClick={() => void reloadDashboards()} />
      </div>
    );
  }
  return (
    <div className="reports-empty muted">
      {isListed && <LayoutDashboard size={40} strokeWidth={1.25} aria-hidden />}
      <p>{isListed ? 'Pick a template on the left to begin.' : 'Loading…'}</p>
    </div>
  );
}
