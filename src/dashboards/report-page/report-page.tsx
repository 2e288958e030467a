import { Suspense, use, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { messageOf } from '../../basics/errors';
import type { ReportLink } from '../../state/report-link';
import { classNames } from '../../ui/class-names';
import { ErrorBoundary } from '../../ui/error-boundary';
import { afterNextPaint } from '../../ui/timing';
import { OnPaper } from '../../ui/use-printing';
import { measureAll } from '../../ui/watch-size';
import '../canvas/canvas.css';
import '../canvas/grounds.css';
import { useLongCards } from '../canvas/long-cards';
import { pageAppearance, pageBackground } from '../canvas/page-appearance';
import { PageHead } from '../canvas/page-head';
import { PrintFooter } from '../canvas/print-footer';
import '../canvas/report-theme.css';
import { slicesFor, WidgetBody } from '../canvas/widget-body';
import { WidgetFrame } from '../canvas/widget-frame';
import { type LoadedReport, loadReport } from './load-report';
import './report-page.css';

/**
 * One stored dashboard as a report, without the application around it. It is made for a printer without a screen, which
 * waits until the body of the page says `reportReady`: "1", or "error" with the reason in `reportError`.
 */
export function ReportPage(link: ReportLink) {
  const [loading] = useState(() => loadReport(link));
  return (
    // A report that cannot be drawn has failed as much as one that cannot be read, be it for a single card.
    <ErrorBoundary failure={(error) => <Failure message={messageOf(error)} />}>
      <Suspense fallback={<p className="report-note">Preparing report…</p>}>
        <OnPaper value>
          <Report loading={loading} />
        </OnPaper>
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

function Report({ loading }: { loading: Promise<LoadedReport> }) {
  const { dashboard, project, cards, portfolio } = use(loading);
  const { page = {}, slices } = dashboard;
  const { orientation = 'landscape' } = page;
  const sheet = useRef<HTMLElement>(null);
  const [hasAll, setHasAll] = useState(false);
  useLongCards(sheet, hasAll);

  useEffect(() => {
    let isShown = true;
    document.body.dataset.orientation = orientation;
    const announce = async () => {
      await fontsAndImages(sheet.current!);
      // Only now the cards have their heights. A page that nobody sees would not be measured by itself.
      flushSync(() => setHasAll(true));
      measureAll();
      await afterNextPaint();
      if (isShown) document.body.dataset.reportReady = '1';
    };
    void announce();
    return () => {
      isShown = false;
    };
  }, [orientation]);

  // Paper is white, whatever the colours of the interface.
  const background = pageBackground(dashboard) ?? '#ffffff';
  const { className, style } = pageAppearance({ ...dashboard, page: { ...page, background } });
  return (
    <main ref={sheet} className={classNames('report-page dash-canvas on-paper', className)} style={style}>
      <PageHead dashboard={dashboard} schedule={project} print />
      <div className="dash-grid">
        {cards.map(({ widget, schedule }) => (
          <WidgetFrame key={widget.id} widget={widget} pageBorder={page.border} schedule={schedule}>
            <WidgetBody
              widget={widget}
              schedule={schedule}
              isLoading={false}
              portfolio={portfolio}
              slices={slicesFor(widget.kind, slices)}
            />
          </WidgetFrame>
        ))}
      </div>
      <PrintFooter dashboard={dashboard} />
    </main>
  );
}

/** Resolves when the texts have their fonts and the pictures can be drawn, or never will be. */
async function fontsAndImages(sheet: HTMLElement): Promise<void> {
  // A font is asked for when a text is first laid out in it.
  await afterNextPaint();
  await document.fonts.ready;
  await Promise.all([...sheet.querySelectorAll('img')].map((image) => image.decode().catch(() => {})));
}
