import type { PortfolioRow } from '../../core/reports/metrics/portfolio-row';
import type { Slice, Widget } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';

/** What the slicers of the dashboard have chosen. */
export interface SliceContext {
  slices: readonly Slice[];
  /** Takes another choice. Absent where nothing can be chosen, as on paper. */
  onSlices?: ((slices: Slice[]) => void) | undefined;
}

/** What a card draws from. Neither may change unless what it holds has changed, so that cards can stay as they are. */
export interface WidgetProps extends SliceContext {
  widget: Widget;
  /** As much of the project as the slicers and the widget's own filter leave. */
  schedule: Schedule;
}

/** The same for kinds that draw without a project too. */
export interface FreeWidgetProps {
  widget: Widget;
  schedule: Schedule | null;
  portfolio: readonly PortfolioRow[] | null;
}
