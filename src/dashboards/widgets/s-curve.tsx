import type { WidgetProps } from './widget-props';

export function SCurveWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
