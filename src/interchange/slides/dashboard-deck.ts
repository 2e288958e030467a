import type { AsyncSteps } from '../../basics/steps';
import type { Dashboard } from '../../core/reports/dashboard';
import type { PortfolioRow } from '../../core/reports/metrics/portfolio-row';
import type { Widget } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';

export interface DeckSource {
  dashboard: Dashboard;
  /** What a widget shows of its project; null when there is none. */
  scheduleFor: (widget: Widget) => Schedule | null;
  /** A line for every stored project; null when no widget asks for them. */
  portfolio: readonly PortfolioRow[] | null;
  /** Whether the project lacks what a widget needs. */
  blocked?: (widget: Widget) => boolean;
}

/** Makes a dashboard into slides with charts and tables that can be edited: a title slide with its figures, then one a card. */
export async function* dashboardToPptx(_source: DeckSource): AsyncSteps<Uint8Array<ArrayBuffer>> {
  yield 1;
  return new Uint8Array();
}
