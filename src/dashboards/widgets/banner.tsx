import type { FreeWidgetProps } from './widget-props';

export function BannerWidget({ widget }: FreeWidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
