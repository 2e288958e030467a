import type { WidgetProps } from './widget-props';

export function ProgressSCurveWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
