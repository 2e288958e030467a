import { useLayoutEffect, useRef } from 'react';
import { cardState, notesText, pageState } from '../../core/reports/widgets/card-state';
import type { ReportLink } from '../../state/report-link';
import { classNames } from '../../ui/class-names';
import { afterNextPaint } from '../../ui/timing';
import { OnPaper } from '../../ui/use-printing';
import { measureAll } from '../../ui/watch-size';
import { pageAppearance } from '../canvas/page-appearance';
import { PageHead } from '../canvas/page-head';
import { layOutOnPaper } from '../canvas/paper-layout';
import { PrintFooter } from '../canvas/print-footer';
import { slicesFor, WidgetBody } from '../canvas/widget-body';
import { WidgetFrame } from '../canvas/widget-frame';
import { type LoadedReport, loadReport } from './load-report';
import './report-sheet.css';

/** Reads a report. The component that comes back draws it, and tells the printer when it can be taken. */
export async function readReport(link: ReportLink) {
  const report = await loadReport(link);
  return () => (
    <OnPaper value>
      <ReportSheet {...report} />
    </OnPaper>
  );
}

function ReportSheet({ dashboard, project, cards, portfolio }: LoadedReport) {
  const { page = {}, slices } = dashboard;
  const { orientation = 'landscape' } = page;
  const sheet = useRef<HTMLElement>(null);

  useLayoutEffect(() => {
    document.body.dataset.orientation = orientation;
    const announce = async () => {
      await fontsAndImages(sheet.current!);
      // Only now the cards have their heights. A page that nobody sees would not be measured by itself.
      measureAll();
      if (sheet.current) layOutOnPaper(sheet.current);
      await afterNextPaint();
      // A card that could not be drawn after all has taken the sheet with it.
      if (sheet.current) document.body.dataset.reportReady = '1';
    };
    void announce();
  }, [orientation]);

  const state = pageState(dashboard, project);
  const { className, style } = pageAppearance(dashboard);
  return (
    <main ref={sheet} className={classNames('report-page dash-canvas on-paper', className)} style={style}>
      <PageHead dashboard={dashboard} schedule={project} print />
      <div className="dash-grid">
        {cards.map(({ widget, schedule }) => {
          const { notes, missing } = cardState(widget, schedule, state);
          return (
            <WidgetFrame
              key={widget.id}
              widget={widget}
              pageBorder={page.border}
              schedule={schedule}
              note={notesText(notes)}
            >
              <WidgetBody
                widget={widget}
                schedule={schedule}
                missing={missing}
                isLoading={false}
                portfolio={portfolio}
                slices={slicesFor(widget.kind, slices)}
              />
            </WidgetFrame>
          );
        })}
      </div>
      <PrintFooter dashboard={dashboard} schedule={project} />
    </main>
  );
}

/** Resolves when the texts have their fonts and the pictures can be drawn, or never will be. */
async function fontsAndImages(sheet: HTMLElement): Promise<void> {
  await document.fonts.ready;
  await Promise.all([...sheet.querySelectorAll('img')].map((image) => image.decode().catch(() => {})));
}
