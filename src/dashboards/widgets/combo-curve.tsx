import type { WidgetProps } from './widget-props';

export function ComboWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
