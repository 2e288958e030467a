import type { FreeWidgetProps } from './widget-props';

export function TextWidget({ widget }: FreeWidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
