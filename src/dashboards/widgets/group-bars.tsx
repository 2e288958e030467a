import type { WidgetProps } from './widget-props';

export function GroupBarsWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
