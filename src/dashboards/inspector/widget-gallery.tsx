import type { Dashboard } from '../../core/reports/dashboard';
import { newWidget, type WidgetKindEntry, widgetGroups, widgetKinds } from '../../core/reports/widget-kinds';
import { afterNextPaint } from '../../ui/timing';
import { widgetViews } from '../widgets/widget-views';
import './widget-gallery.css';

interface WidgetGalleryProps {
  dashboard: Dashboard;
  onChange: (dashboard: Dashboard) => void;
  onSelect: (widgetId: string) => void;
}

/** All kinds of widget, to be added to the end of a dashboard by a click. */
export function WidgetGallery({ dashboard, onChange, onSelect }: WidgetGalleryProps) {
  const add = (entry: WidgetKindEntry) => {
    const widget = newWidget(entry);
    onChange({ ...dashboard, widgets: [...dashboard.widgets, widget] });
    onSelect(widget.id);
    void afterNextPaint().then(() => {
      document.querySelector(`[data-widget="${widget.id}"]`)?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
    });
  };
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
                <button key={entry.kind} type="button" className="gallery-item" onClick={() => add(entry)}>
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
