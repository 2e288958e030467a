import type { ReportLink } from '../../state/report-link';

/** One stored dashboard as a report for the printer, without the application around it. */
export function ReportPage(_link: ReportLink) {
  return <p>Preparing report…</p>;
}
