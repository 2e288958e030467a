import { formatDay } from '../../basics/dates';
import { withCapital } from '../../basics/texts';
import { projectTitle } from '../../core/schedule/project-title';
import type { Schedule } from '../../core/schedule/schedule';
import { readStored, storedOver, writeStored } from '../../platform/local-storage';
import { words } from '../../state/terms';

/** Upright, in the unit that the size is known by. */
const papers = {
  A4: [210, 297, 'mm'],
  A3: [297, 420, 'mm'],
  A1: [594, 841, 'mm'],
  Letter: [8.5, 11, 'in'],
  Tabloid: [11, 17, 'in'],
} as const;

type PaperSize = keyof typeof papers;
export const paperSizes = Object.keys(papers) as PaperSize[];

/** How layouts are printed. */
export interface PageSetup {
  orientation: 'landscape' | 'portrait';
  size: PaperSize;
  /** These two may hold "{project}", "{datadate}" and "{page}". */
  header: string;
  footer: string;
  showLegend: boolean;
}

const storageKey = 'vantrel.p6.page.v1';
const defaultSetup = (): PageSetup => ({
  orientation: 'landscape',
  size: 'A3',
  header: '{project}',
  footer: `${withCapital(words().dataDate)} {datadate} · Page {page}`,
  showLegend: true,
});

/** The setup that the user keeps in this browser. */
export function loadPageSetup(): PageSetup {
  const setup = storedOver(defaultSetup(), readStored<unknown>(storageKey, null));
  return paperSizes.includes(setup.size) ? setup : { ...setup, size: 'A3' };
}

export function savePageSetup(setup: PageSetup): void {
  writeStored(storageKey, setup);
}

/** The paper as the style sheet of a page names it. Browsers know some sizes by name, but not all of these. */
export function paperRule(setup: PageSetup): string {
  const [width, height] = paperSides(setup);
  const unit = papers[setup.size][2];
  // The margin belongs to the sheets: a browser would fill it with the address of the application.
  return `@page { size: ${width}${unit} ${height}${unit}; margin: 0; }`;
}

/** The paper in pixels. */
export function paperArea(setup: PageSetup): { width: number; height: number } {
  const [width, height] = paperSides(setup).map((side) => side * pixelsPer[papers[setup.size][2]]);
  return { width, height };
}

const pixelsPer = { mm: 96 / 25.4, in: 96 };

function paperSides({ size, orientation }: PageSetup): [width: number, height: number] {
  const [short, long] = papers[size];
  return orientation === 'portrait' ? [short, long] : [long, short];
}

/** The header or footer of a page. Each of its tokens is filled in once. Without a data date, nothing speaks of it. */
export function pageText(text: string, schedule: Schedule, page: number): string {
  const { dataDate } = schedule;
  const parts = text.split(' · ').filter((part) => dataDate !== null || !part.includes('{datadate}'));
  // Handed over as functions, because a "$" in the name of a project means something to `replace`.
  return parts
    .join(' · ')
    .replace('{project}', () => projectTitle(schedule))
    .replace('{datadate}', () => formatDay(dataDate))
    .replace('{page}', () => `${page}`);
}
