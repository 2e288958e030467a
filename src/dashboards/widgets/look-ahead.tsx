/*
 * Draws the kind of its widget as one muted line.
 */
import type { WidgetProps } from './widget-props';

export function LookaheadWidget({ widget }: WidgetProps) {
  return <p className="muted">{widget.kind}</p>;
}
