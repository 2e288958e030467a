import type { WidgetProps } from './widget-props';

export function DonutWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
