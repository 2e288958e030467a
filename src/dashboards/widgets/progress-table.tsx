import type { WidgetProps } from './widget-props';

export function ProgressTableWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
