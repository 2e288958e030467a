/*
 * Shows one muted line with the kind of its widget.
 */
import type { WidgetProps } from './widget-props';

export function MilestonesWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
