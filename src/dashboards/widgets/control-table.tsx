import type { WidgetProps } from './widget-props';

export function ControlTableWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
