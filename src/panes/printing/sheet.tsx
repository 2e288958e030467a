import type { ReactNode } from 'react';
import { statusDateOf } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { useShownLayout } from '../../state/config-store';
import { type PageSetup, pageText, paperArea } from './page-setup';
import type { SheetRoom } from './sheet-plan';
import './sheet.css';

/** In pixels of the paper, of which an inch has 96. */
const margin = 38;
const headerHeight = 24;
const footerHeight = 20;

/** What a page has room for between its header and its footer. */
export function roomOnSheet(setup: PageSetup): SheetRoom {
  const { width, height } = paperArea(setup);
  return { width: width - 2 * margin, height: height - 2 * margin - headerHeight - footerHeight };
}

interface SheetProps {
  setup: PageSetup;
  schedule: Schedule;
  /** What it shows, where the header does not say so. */
  title?: string;
  /** Its number. */
  page: number;
  /** What stands above the footer. */
  foot?: ReactNode;
  children: ReactNode;
}

/** A page with its header and footer. */
export function Sheet({ setup, schedule, title = '', page, foot, children }: SheetProps) {
  const { width, height } = paperArea(setup);
  // The Project layout tells its status date, which not every project has.
  const dated = useShownLayout() === 'msp' ? { ...schedule, dataDate: statusDateOf(schedule) } : schedule;
  return (
    // A page that is not quite full is never followed by an empty one, however a browser rounds.
    <section
      className="paper-sheet"
      style={{ width, height: height - 1, padding: `${margin}px ${margin}px ${margin - 1}px` }}
    >
      <header style={{ height: headerHeight }}>
        {[pageText(setup.header, dated, page), title].filter(Boolean).join(' · ')}
      </header>
      <div className="paper-sheet-body">{children}</div>
      {foot}
      <footer style={{ height: footerHeight }}>{pageText(setup.footer, dated, page)}</footer>
    </section>
  );
}

interface PageRowsProps {
  /** The first row of the page, and the one after the last. */
  first: number;
  end: number;
  rowHeight: number;
  children: ReactNode;
}

/** Shows only the rows of a page, which stand where they stand among all rows. */
export function PageRows({ first, end, rowHeight, children }: PageRowsProps) {
  return (
    <div className="sheet-rows" style={{ height: (end - first) * rowHeight }}>
      <div style={{ marginTop: -first * rowHeight }}>{children}</div>
    </div>
  );
}
