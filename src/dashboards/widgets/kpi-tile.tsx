import type { WidgetProps } from './widget-props';

export function KpiTile({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
