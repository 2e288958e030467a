import { memo } from 'react';
import type { PortfolioRow } from '../../core/reports/metrics/portfolio-row';
import type { Slice, Widget, WidgetKind } from '../../core/reports/widget';
import type { Schedule } from '../../core/schedule/schedule';
import type { SliceContext } from '../widgets/widget-props';
import { widgetViews } from '../widgets/widget-views';

interface WidgetBodyProps extends SliceContext {
  widget: Widget;
  schedule: Schedule | null;
  /** Why there is nothing to show; null where there is. */
  missing: string | null;
  /** Leads to where a baseline can be chosen, if that is what is missing. */
  onSetup?: (() => void) | undefined;
  /** Its project is still being read. */
  isLoading: boolean;
  portfolio: readonly PortfolioRow[] | null;
}

/** The content of a card, by the kind of its widget. */
export const WidgetBody = memo(function WidgetBody(props: WidgetBodyProps) {
  const { widget, schedule, missing, onSetup, isLoading, portfolio, slices, onSlices } = props;
  const view = viewOf(widget.kind);
  if (!view) return null;
  if (missing !== null) {
    return (
      <p className="muted">
        {missing}
        {isLoading && ' Loading…'}
        {onSetup && <ToSetup onSetup={onSetup} />}
      </p>
    );
  }
  if ('FreeContent' in view) return <view.FreeContent widget={widget} schedule={schedule} portfolio={portfolio} />;
  return <view.Content widget={widget} schedule={schedule!} slices={slices} onSlices={onSlices} />;
});

function ToSetup({ onSetup }: { onSetup: () => void }) {
  return (
    <span className="not-printed">
      {' '}
      <button type="button" className="link" onClick={onSetup}>
        Open Setup
      </button>{' '}
      to choose a baseline.
    </span>
  );
}

/** The slices as a card gets them: none where they are neither shown nor chosen, so that it stays when they change. */
export function slicesFor(kind: WidgetKind, slices: readonly Slice[] | undefined): readonly Slice[] {
  return (viewOf(kind)?.choosesSlices && slices) || noSlices;
}

const noSlices: readonly Slice[] = [];

/** A dashboard from a later version may hold kinds that are not known here. */
function viewOf(kind: WidgetKind) {
  return Object.hasOwn(widgetViews, kind) ? widgetViews[kind] : null;
}
