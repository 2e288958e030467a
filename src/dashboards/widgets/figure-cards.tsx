import type { WidgetProps } from './widget-props';

export function FigureCardsWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
