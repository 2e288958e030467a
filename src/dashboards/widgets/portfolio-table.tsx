import type { FreeWidgetProps } from './widget-props';

export function PortfolioWidget({ widget }: FreeWidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
