import type { WidgetProps } from './widget-props';

export function KeyFiguresWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
