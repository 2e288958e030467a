/*
 * Lists the widget kinds under their groups and adds the clicked one to the shown dashboard.
 * `addWidget` appends the new widget, selects it, and scrolls to its card once that has been
 * drawn.
 */
import { newWidget, type WidgetKindEntry, widgetGroups, widgetKinds } from '../../core/reports/widget-kinds';
import { afterNextPaint } from '../../ui/timing';
import { changeDashboard } from '../state/edit-dashboard';
import { selectWidget } from '../state/reports-store';
import { widgetViews } from '../widgets/widget-views';
import './widget-gallery.css';

/** All kinds of widget, to be added to the end of a dashboard by a click. */
export function WidgetGallery() {
  return (
    <div className="widget-gallery">
      {widgetGroups.map((group) => (
        <section key={group}>
          <h3>{group}</h3>
          {widgetKinds
            .filter((entry) => entry.group === group)
            .map((entry) => {
              const { icon: Icon } = widgetViews[entry.kind];
              return (
                <button key={entry.kind} type="button" className="gallery-item" onClick={() => addWidget(entry)}>
                  <Icon size={16} strokeWidth={1.8} aria-hidden />
                  <b>{entry.label}</b>
                  <small className="muted">{entry.hint}</small>
                </button>
              );
            })}
        </section>
      ))}
    </div>
  );
}

function addWidget(entry: WidgetKindEntry): void {
  // Made outside the change, because its id is needed afterwards for selecting and scrolling.
  const widget = newWidget(entry);
  changeDashboard((shown) => ({ ...shown, widgets: [...shown.widgets, widget] }));
  selectWidget(widget.id);
  // The card is not in the document until the changed dashboard has been rendered. If it is still
  // not found, the scroll is skipped.
  void afterNextPaint().then(() => {
    document.querySelector(`[data-widget="${widget.id}"]`)?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
  });
}
