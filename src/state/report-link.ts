import { webPageAt } from '../basics/web-address';
import type { StorageBackend } from '../storage/backend';
import { serverBackend } from '../storage/server-backend';
import { localBackend } from './config-store';

/** What the printable report page shows, and where it finds it. */
export interface ReportLink {
  dashboardId: string;
  projectId: string | null;
  backend: StorageBackend;
}

/**
 * The report that the fragment of the page's address names; null when there is none, or its server is no address of
 * the web. Anybody can write such a link, so what its server answers must never be shown as markup. A token is taken out
 * of the address, which browsers print and keep.
 */
export function reportLinkRoute(): ReportLink | null {
  const pairs = new URLSearchParams(location.hash.slice(1));
  const dashboardId = pairs.get('report');
  if (!dashboardId) return null;
  const report = { dashboardId, projectId: pairs.get('project') || null };

  const token = pairs.get('token');
  if (!token) return { ...report, backend: localBackend() };
  pairs.delete('token');
  history.replaceState(history.state, '', `#${pairs}`);
  const server = pairs.get('server') || location.origin;
  return webPageAt(server) && { ...report, backend: serverBackend(server, token, null, true) };
}
