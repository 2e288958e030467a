import type { WidgetProps } from './widget-props';

export function ActivityTableWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
