import type { WidgetProps } from './widget-props';

export function SlicerWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
