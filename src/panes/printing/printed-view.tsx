import { type ReactNode, useEffect, useEffectEvent } from 'react';
import type { Steps } from '../../basics/steps';
import { counted } from '../../basics/texts';
import { emptyProject } from '../../core/edits/new-project';
import { formatNumber } from '../../core/fields/display';
import type { Schedule } from '../../core/schedule/schedule';
import type { PageSetup } from './page-setup';
import { Sheet } from './sheet';

export interface PrintedPages {
  sheets: readonly ReactNode[];
  /** What they show, where they don't say it themselves. */
  title: string;
  /** What they tell of. */
  schedule: Schedule;
  /** What the planner must know about them. */
  note: string;
}

/** Divides what a view shows among pages, maybe in steps. Throws a sentence when that is too much. */
type PagesOfView = (schedule: Schedule, setup: PageSetup) => PrintedPages | Steps<PrintedPages>;

/** Has a view printed for as long as it is shown. */
export function usePrintedView(pagesOf: PagesOfView): void {
  const latest = useEffectEvent(pagesOf);
  useEffect(() => {
    pagesOfView = (schedule, setup) => latest(schedule, setup);
    return () => {
      pagesOfView = null;
    };
  }, []);
}

let pagesOfView: PagesOfView | null = null;

export function hasViewToPrint(): boolean {
  return pagesOfView !== null;
}

/** The view that is shown as pages. Throws a sentence when that is nothing, or too much. */
export const viewPages: PagesOfView = (schedule, setup) =>
  pagesOfView?.(schedule, setup) ?? sheetsOf([], { setup, schedule });

/** What pages are told of that show other things than a project. */
export const noProject: Schedule = { ...emptyProject(0, ''), dataDate: null };

/** Longer lists are cut, which the note tells. */
export const mostPrintedRows = 6000;

export function noteOfCut(leftOut: number): string {
  if (leftOut <= 0) return '';
  return `The last ${counted(formatNumber(leftOut), 'row is', 'rows are')} left out: no more than ${formatNumber(mostPrintedRows)} are printed.`;
}

interface SheetsOptions {
  setup: PageSetup;
  schedule: Schedule;
  /** What the pages show, where they don't say it themselves. */
  title?: string;
  /** What stands above each footer. */
  foot?: ReactNode;
  note?: string;
}

/** A page for each of some parts, which were made for the room on it. Throws a sentence when there are none. */
export function sheetsOf(parts: readonly ReactNode[], options: SheetsOptions): PrintedPages {
  const { setup, schedule, title = '', foot, note = '' } = options;
  if (parts.length === 0) throw new Error('the window shows nothing that could be printed.');
  const sheets = parts.map((part, place) => {
    const page = place + 1;
    return (
      <Sheet key={page} setup={setup} schedule={schedule} title={title} page={page} foot={foot}>
        <div className="sheet-drawing">{part}</div>
      </Sheet>
    );
  });
  return { sheets, title, schedule, note };
}
