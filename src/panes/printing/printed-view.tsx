import { type ReactNode, useEffect, useEffectEvent } from 'react';
import type { Schedule } from '../../core/schedule/schedule';
import type { PageSetup } from './page-setup';
import type { PagesInSteps, PrintedPages } from './print-pages';
import { Sheet } from './sheet';

/** Divides what a view shows among pages. Throws a sentence when that is too much. */
type PagesOfView = (schedule: Schedule, setup: PageSetup) => PagesInSteps;

/** For a view that is no table of the layout: this is printed in its place for as long as it is shown. */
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
  return { count: sheets.length, draw: (count) => sheets.slice(0, count), title, schedule, note };
}
