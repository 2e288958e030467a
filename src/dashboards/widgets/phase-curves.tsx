import type { WidgetProps } from './widget-props';

export function PhaseCurvesWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
