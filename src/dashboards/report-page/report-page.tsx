import { Suspense, useLayoutEffect, useState } from 'react';
import { messageOf } from '../../basics/errors';
import type { ReportLink } from '../../state/report-link';
import { ErrorBoundary } from '../../ui/error-boundary';
import { latePart } from '../../ui/late-part';
import './report-page.css';

/**
 * One stored dashboard as a report, without the application around it. It is made for a printer without a screen, which
 * waits until the body of the page says `reportReady`: "1", or "error" with the reason in `reportError`.
 */
export function ReportPage(link: ReportLink) {
  // What draws it is loaded too, and can be missing as much as what it shows.
  const [Report] = useState(() => latePart(async () => (await import('./report-sheet')).readReport(link)));
  return (
    // A report that cannot be drawn has failed as much as one that cannot be read, be it for a single card.
    <ErrorBoundary failure={(error) => <Failure message={messageOf(error)} />}>
      <Suspense fallback={<p className="report-note">Preparing report…</p>}>
        <Report />
      </Suspense>
    </ErrorBoundary>
  );
}

function Failure({ message }: { message: string }) {
  useLayoutEffect(() => {
    document.body.dataset.reportError = message;
    document.body.dataset.reportReady = 'error';
  }, [message]);
  return (
    <p className="report-note" role="alert">
      Report error: {message}
    </p>
  );
}
