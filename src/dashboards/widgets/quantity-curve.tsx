import type { WidgetProps } from './widget-props';

export function QuantityWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
