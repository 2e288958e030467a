import { wallClockNow } from '../../basics/time';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { pageFooterText } from '../../core/reports/dashboard/dashboard-texts';
import { isDarkColor } from '../../core/reports/dashboard/page-colors';
import type { Schedule } from '../../core/schedule/schedule';
import { pageBackground } from './page-appearance';
import './print.css';

/** The paper of a dashboard, and the line at the foot of it with the time of the print: the canvas is drawn anew for it. */
export function PrintFooter({ dashboard, schedule }: { dashboard: Dashboard; schedule: Schedule | null }) {
  const text = pageFooterText(dashboard, schedule, wallClockNow());
  return (
    <>
      {/* It must go with the dashboard: the P6 layout prints on paper of its own. */}
      <style>{paperRule(dashboard, text)}</style>
      {!hasMarginBoxes() && <footer className="page-foot only-printed">{text}</footer>}
    </>
  );
}

/** The paper as a style sheet describes it. The foot stands in the margin, so that it never needs a page for itself. */
function paperRule(dashboard: Dashboard, foot: string): string {
  const ground = pageBackground(dashboard) ?? '#ffffff';
  const look = `color: ${isDarkColor(ground) ? '#93a1b5' : '#525e6d'}; font: 8pt sans-serif;`;
  return `@page {
    size: A4 ${dashboard.page?.orientation ?? 'landscape'};
    margin: 10mm;
    background: ${ground};
    @bottom-left { content: "${CSS.escape(foot)}"; ${look} }
    @bottom-right { content: counter(page) " / " counter(pages); padding-left: 1em; white-space: nowrap; ${look} }
  }`;
}

/** Some browsers write nothing into the margins; there the foot ends the last page. */
function hasMarginBoxes(): boolean {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync('@page { @bottom-left { content: "" } }');
  return (sheet.cssRules[0] as CSSPageRule & Partial<CSSGroupingRule>).cssRules?.length === 1;
}
