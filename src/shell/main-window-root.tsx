import { useLayoutEffect } from 'react';
import { ReportPage } from '../dashboards/report-page/report-page';
import { defaultAppConfig } from '../state/app-config';
import { type ReportLink, reportLinkRoute } from '../state/report-link';
import { AppShell } from './app-shell';
import { applyAppearance } from './appearance';

/** What the address asked for when the window was opened: a report for the printer, or else the application. */
const report = reportLinkRoute();

export function MainWindowRoot() {
  return report ? <Report {...report} /> : <AppShell />;
}

function Report(link: ReportLink) {
  // Whoever opens it gets the same sheet, whatever the font and the colours of the interface.
  useLayoutEffect(() => applyAppearance({ ...defaultAppConfig, theme: 'light' }), []);
  return <ReportPage {...link} />;
}
