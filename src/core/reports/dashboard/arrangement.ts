import { makeId } from '../../../basics/ids';
import { changedById } from '../../../basics/lists';
import { clamp, roundTo } from '../../../basics/numbers';
import type { Widget } from '../widget';
import { clampWidgetWidth, type Dashboard, widgetRows } from './dashboard';

export type WidgetSize = Pick<Widget, 'w' | 'h'>;

/** The tallest card that can be drawn by hand, in tracks of half a row. */
const mostTracks = 16;

/** The size of a widget as it stands on the page: what its record holds may be out of range, or no number. */
export function shownSize({ w, h }: WidgetSize): WidgetSize {
  return { w: clampWidgetWidth(w), h: Number(h) || 1 };
}

/** The size that a widget has when its corner is drawn over some columns and tracks. */
export function resizedBy(widget: WidgetSize, columns: number, tracks: number): WidgetSize {
  const { w, h } = shownSize(widget);
  const moved = roundTo(tracks, 0);
  return {
    w: clamp(w + roundTo(columns, 0), 1, 12),
    // A height that is not drawn out is left as it is, also one between two tracks.
    h: moved === 0 ? h : clamp(widgetRows(h) + moved, 1, mostTracks) / 2,
  };
}

/** The dashboard with a widget of another size; the very same one when it has that size already. */
export function withWidgetSize(dashboard: Dashboard, id: string, { w, h }: WidgetSize): Dashboard {
  return withWidgets(
    dashboard,
    changedById(dashboard.widgets, id, (widget) => {
      const shown = shownSize(widget);
      return shown.w === w && shown.h === h ? widget : { ...widget, w, h };
    }),
  );
}

/** The dashboard with a widget in the place of another, which moves up or down by one with those between them. */
export function withWidgetAt(dashboard: Dashboard, id: string, targetId: string): Dashboard {
  const { widgets } = dashboard;
  const from = placeOf(dashboard, id);
  const to = placeOf(dashboard, targetId);
  if (from < 0 || to < 0 || from === to) return dashboard;
  return withWidgets(dashboard, widgets.toSpliced(from, 1).toSpliced(to, 0, widgets[from]));
}

/** The dashboard with a widget some places earlier or later; at either end it stays. */
export function withWidgetMoved(dashboard: Dashboard, id: string, steps: number): Dashboard {
  const target = dashboard.widgets[placeOf(dashboard, id) + steps];
  return target ? withWidgetAt(dashboard, id, target.id) : dashboard;
}

/** The dashboard with a second widget like one of its own after it, under the id given. */
export function withWidgetCopied(dashboard: Dashboard, id: string, copyId = makeId('w')): Dashboard {
  const { widgets } = dashboard;
  const place = placeOf(dashboard, id);
  // Nobody changes what a widget holds, so both can share it.
  return place < 0
    ? dashboard
    : withWidgets(dashboard, widgets.toSpliced(place + 1, 0, { ...widgets[place], id: copyId }));
}

export function withoutWidget(dashboard: Dashboard, id: string): Dashboard {
  const place = placeOf(dashboard, id);
  return place < 0 ? dashboard : withWidgets(dashboard, dashboard.widgets.toSpliced(place, 1));
}

function placeOf({ widgets }: Dashboard, id: string): number {
  return widgets.findIndex((widget) => widget.id === id);
}

function withWidgets(dashboard: Dashboard, widgets: Widget[]): Dashboard {
  return widgets === dashboard.widgets ? dashboard : { ...dashboard, widgets };
}
