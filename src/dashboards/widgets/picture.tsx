import type { FreeWidgetProps } from './widget-props';

export function PictureWidget({ widget }: FreeWidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
