import type { Widget, WidgetKind } from './widget';

/** A widget for tests, with what is special about it. */
export function exampleWidget(kind: WidgetKind, special: Partial<Widget> = {}): Widget {
  return { id: 'w', kind, title: '', w: 6, h: 2, ...special };
}
