import type { WidgetProps } from './widget-props';

export function GaugeWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
