import type { WidgetProps } from './widget-props';

export function HistogramWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
