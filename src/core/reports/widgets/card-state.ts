import type { Schedule } from '../../schedule/schedule';
import type { Dashboard } from '../dashboard/dashboard';
import { isSlicedAway, ownScopeText } from '../progress/slices';
import { missingFor } from '../setup/needs-baseline';
import { type ReadinessCheck, type ReadinessWords, readinessChecks } from '../setup/readiness';
import type { Slice, Widget, WidgetKind } from '../widget';
import { basisNote } from './basis-note';
import { plannedDatesNote } from './planned-dates-note';

/** What is to be said of a card before anything is drawn of it, on screen, paper and slides alike. */
export interface CardState {
  notes: CardNotes;
  /** Why there is nothing to show; null where there is. */
  missing: string | null;
  /** "Setup" can bring what is missing. */
  isForSetup: boolean;
}

/** What stands above a card. Each is empty where it says nothing. */
interface CardNotes {
  /** Which part of the project it shows, where that is another than the page's. */
  scope: string;
  /** By what it is weighed. */
  basis: string;
  /** What it compares with in place of a baseline. The page says it of its own project, once for all cards. */
  dates: string;
}

/** The notes as they stand in one line. */
export function notesText({ scope, basis, dates }: CardNotes): string {
  return [scope, basis, dates].filter(Boolean).join(' · ');
}

/** What a dashboard tells all its cards. */
export interface PageState {
  slices: readonly Slice[] | undefined;
  /** What the dashboard's own project has for it. */
  checks: readonly ReadinessCheck[];
}

/** The same from the dashboard and its project. */
export function pageState(
  { slices, baselineId = null }: Pick<Dashboard, 'slices' | 'baselineId'>,
  project: Schedule | null,
): PageState {
  return { slices, checks: project ? readinessChecks(project, { baselineId, words }) : [] };
}

/** Cards have the words that readers of all layouts know, as they are sent to them too. */
const words: ReadinessWords = {
  activity: 'activity',
  activities: 'activities',
  dataDate: 'data date',
  totalFloat: 'total float',
};

/** Whether a card has something to show of what the slices leave of its project, and what stands above it. */
export function cardState(widget: Widget, schedule: Schedule | null, { slices, checks }: PageState): CardState {
  const scope = ownScopeText(schedule, widget, slices);
  const nothing = (missing: string, isForSetup = false) => ({
    notes: { scope, basis: '', dates: '' },
    missing,
    isForSetup,
  });
  if (!kindsWithoutProject.has(widget.kind)) {
    if (!schedule) return nothing('No project selected for this widget.');
    const lacks = missingFor(widget, checks);
    if (lacks !== null) return nothing(`Needs a baseline: ${lacks} missing.`, true);
    // The card would say that the project lacks what only the filters have taken away.
    if (isSlicedAway(schedule)) return nothing('The chosen filters leave no activity.');
  }
  const dates = (widget.projectId && plannedDatesNote(widget, schedule)) || '';
  return { notes: { scope, basis: basisNote(widget, schedule), dates }, missing: null, isForSetup: false };
}

const kindsWithoutProject: ReadonlySet<WidgetKind> = new Set(['portfolio', 'banner', 'text', 'image']);
