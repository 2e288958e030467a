import { lazy, Suspense } from 'react';
import { reportLinkRoute } from '../state/report-link';
import { AppShell } from './app-shell';

const ReportPage = lazy(async () => ({ default: (await import('../dashboards/report-page/report-page')).ReportPage }));

/** What the address asked for when the window was opened: a report for the printer, or else the application. */
const report = reportLinkRoute();

export function MainWindowRoot() {
  if (!report) return <AppShell />;
  return (
    <Suspense>
      <ReportPage {...report} />
    </Suspense>
  );
}
