/*
 * Shows the settings that fit the selection: tabs for the selected widget, or the gallery and page
 * settings when there is none. The selection comes in as a prop, and the open tab is the only
 * state held here. Edits leave through the state functions, which name the widget and, for its
 * settings, the dashboard too. Keying the tabs by widget id makes every newly selected widget
 * start on its data tab.
 */
import { Trash2, X } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { withWidgetMoved } from '../../core/reports/dashboard/arrangement';
import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import type { Widget } from '../../core/reports/widget';
import { widgetKinds } from '../../core/reports/widget-kinds';
import type { Schedule } from '../../core/schedule/schedule';
import { IconButton } from '../../ui/controls/icon-button';
import { TabStrip } from '../../ui/controls/tabs';
import { ToolButton } from '../../ui/controls/tool-button';
import { changeDashboard, changeWidget, removeWidget } from '../state/edit-dashboard';
import { selectWidget } from '../state/reports-store';
import { widgetViews } from '../widgets/widget-views';
import './inspector.css';
import { DataTab } from './data-tab';
import { FilterTab } from './filter-tab';
import { LookTab } from './look-tab';
import { PagePanel } from './page-panel';
import type { WidgetTabProps } from './tab-props';
import { WidgetGallery } from './widget-gallery';

interface WidgetInspectorProps {
  dashboard: Dashboard;
  /** The selected one. */
  widget: Widget | null;
  /** The project of the widget, or without one of the dashboard, whatever the slicers have chosen. */
  schedule: Schedule | null;
}

/** Stands beside a dashboard that is customised: the settings of the selected widget, or all that can be added. */
export function WidgetInspector({ dashboard, widget, schedule }: WidgetInspectorProps) {
  const panel = useRef<HTMLElement>(null);
  // The control that selected another widget may have gone with the tabs of the last.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the widget that brings other tabs
  useEffect(() => {
    // Browsers fall back to the body when the focused element is removed, so this takes the focus
    // only when it was lost and leaves it alone elsewhere. The `tabIndex` of -1 lets the panel be
    // focused from code without becoming a tab stop.
    if (document.activeElement === document.body) panel.current!.focus();
  }, [widget?.id]);
  return (
    <aside ref={panel} className="inspector" aria-label="Inspector" tabIndex={-1}>
      {widget ? (
        <WidgetTabs key={widget.id} dashboardId={dashboard.id} widget={widget} schedule={schedule} />
      ) : (
        <DashboardTabs dashboard={dashboard} />
      )}
    </aside>
  );
}

function DashboardTabs({ dashboard }: { dashboard: Dashboard }) {
  // Lost whenever a widget is selected, because this component is then unmounted; closing the
  // widget's settings leads back to the gallery.
  const [tab, setTab] = useState<'add' | 'page'>('add');
  return (
    <>
      <TabStrip
        tabs={dashboardTabs}
        current={tab}
        onChange={setTab}
        className="inspector-tabs"
        currentClassName="active"
      />
      <div className="inspector-body">{tab === 'add' ? <WidgetGallery /> : <PagePanel dashboard={dashboard} />}</div>
    </>
  );
}

/**
 * The `as const` keeps the ids as literals, so that they match the type of the tab state.
 */
const dashboardTabs = [
  ['add', 'Add widget'],
  ['page', 'Page & theme'],
] as const;

interface WidgetTabsProps extends Pick<WidgetTabProps, 'widget' | 'schedule'> {
  dashboardId: string;
}

function WidgetTabs({ dashboardId, widget, schedule }: WidgetTabsProps) {
  const [tab, setTab] = useState<'data' | 'look' | 'filter'>('data');
  const { id, kind, where = [], ignoreSlicers } = widget;
  // Each tab is a component of its own, so switching unmounts the last one together with any state
  // it held.
  const Tab = { data: DataTab, look: LookTab, filter: FilterTab }[tab];
  // Marks the Filter tab with a dot, so that a filter is noticed from the other tabs. One
  // condition is enough, and so is ignoring the slicers with no condition at all.
  const isFiltered = where.length > 0 || ignoreSlicers;
  // Settings are sent with the widget's id and that of its dashboard, so a change that comes in
  // late still names the widget it was made for.
  return (
    <>
      <WidgetHead kind={kind} />
      <TabStrip
        tabs={[
          ['data', 'Data'],
          ['look', 'Look'],
          ['filter', isFiltered ? 'Filter •' : 'Filter'],
        ]}
        current={tab}
        onChange={setTab}
        className="inspector-tabs"
        currentClassName="active"
      />
      <div className="inspector-body">
        <Tab widget={widget} schedule={schedule} onChange={(settings) => changeWidget(id, settings, dashboardId)} />
      </div>
      <footer className="inspector-foot">
        <ToolButton label="← Earlier" title="Move earlier" onClick={() => move(id, -1)} />
        <ToolButton label="Later →" title="Move later" onClick={() => move(id, 1)} />
        <button type="button" className="tb framed danger" onClick={() => removeWidget(id)}>
          <Trash2 size={14} aria-hidden />
          Remove
        </button>
      </footer>
    </>
  );
}

function WidgetHead({ kind }: Pick<Widget, 'kind'>) {
  // Undefined for an unknown kind. The header then shows the bare kind without an icon, and the
  // check on `entry` keeps the lookup of the view from failing.
  const entry = widgetKinds.find((one) => one.kind === kind);
  // A dashboard from a later version may hold kinds that are not known here.
  const Icon = entry && widgetViews[entry.kind].icon;
  return (
    <header className="inspector-head">
      {Icon && <Icon size={16} strokeWidth={1.8} aria-hidden />}
      <b>{entry?.label ?? kind}</b>
      <IconButton icon={X} title="Close (Esc)" onClick={() => selectWidget(null)} />
    </header>
  );
}

/**
 * Steps of -1 move towards the start and 1 towards the end. The move is worked out on the
 * dashboard handed to the callback, not on the one last rendered.
 */
function move(id: string, steps: number): void {
  changeDashboard((shown) => withWidgetMoved(shown, id, steps));
}
