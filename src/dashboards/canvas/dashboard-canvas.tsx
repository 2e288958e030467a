import { LayoutDashboard } from 'lucide-react';
import { type MouseEvent, type RefObject, useCallback, useLayoutEffect, useMemo, useRef } from 'react';
import { makeId } from '../../basics/ids';
import {
  withoutWidget,
  withWidgetAt,
  withWidgetCopied,
  withWidgetMoved,
  withWidgetSize,
} from '../../core/reports/arrangement';
import type { Dashboard } from '../../core/reports/dashboard';
import { needsBaseline } from '../../core/reports/setup/needs-baseline';
import { type ReadinessCheck, readinessChecks } from '../../core/reports/setup/readiness';
import type { Slice, Widget } from '../../core/reports/widget';
import { classNames } from '../../ui/class-names';
import { usePrinting } from '../../ui/use-printing';
import type { DashboardData } from '../data/use-dashboard-data';
import './canvas.css';
import { Card } from './card';
import type { CardActions } from './card-editing';
import './grounds.css';
import { ReadinessBar } from '../setup/readiness-bar';
import { useLongCards } from './long-cards';
import { pageAppearance } from './page-appearance';
import { PageHead } from './page-head';
import { PrintFooter } from './print-footer';
import './report-theme.css';
import { useCardMove } from './use-card-move';
import { slicesFor } from './widget-body';

interface DashboardCanvasProps {
  dashboard: Dashboard;
  data: DashboardData;
  /** Cards can be moved, resized, copied and removed. */
  editing: boolean;
  onChange: (dashboard: Dashboard) => void;
  selected: string | null;
  onSelect: (widgetId: string | null) => void;
}

/** A dashboard as a page. */
export function DashboardCanvas(props: DashboardCanvasProps) {
  const { dashboard, data, editing, onChange, selected, onSelect } = props;
  const { widgets, page, slices } = dashboard;
  const canvas = useRef<HTMLDivElement>(null);
  const { change, onSlices, actions, move } = useCardActions(canvas, { dashboard, onChange, selected, onSelect });
  const isPrinting = usePrinting();
  useLongCards(canvas, isPrinting);
  const { className, style } = pageAppearance(dashboard);
  const project = data.rawFor({});
  const checks = data.project ? readinessChecks(data.project, dashboard.baselineId ?? null) : [];

  const clearSelection = ({ target, currentTarget }: MouseEvent<HTMLElement>) => {
    if (target === currentTarget || (target as Element).matches('.dash-grid')) onSelect(null);
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape does the same for the keyboard
    <div
      ref={canvas}
      className={classNames('dash-canvas', className, isPrinting && 'on-paper')}
      style={style}
      onClick={editing ? clearSelection : undefined}
    >
      <PageHead dashboard={dashboard} schedule={project} />
      <PageHead dashboard={dashboard} schedule={project} print />
      {data.project && (
        <ReadinessBar
          checks={checks}
          project={data.project}
          baselineId={dashboard.baselineId ?? null}
          onBaseline={(baselineId) => change((current) => ({ ...current, baselineId }))}
        />
      )}
      <div className="dash-grid" data-rows>
        {widgets.length === 0 && <EmptyHint editing={editing} />}
        {widgets.map((widget) => (
          <Card
            key={widget.id}
            widget={widget}
            pageBorder={page?.border}
            schedule={data.scheduleFor(widget)}
            isLoading={data.isLoading(widget)}
            portfolio={widget.kind === 'portfolio' ? data.portfolio : null}
            slices={slicesFor(widget.kind, slices)}
            onSlices={onSlices}
            missing={missingFor(widget, checks)}
            actions={editing ? actions : null}
            marks={classNames(
              editing && widget.id === selected && 'selected',
              widget.id === move?.id && 'dragging',
              widget.id === move?.targetId && 'drop-target',
            )}
          />
        ))}
      </div>
      <PrintFooter dashboard={dashboard} />
    </div>
  );
}

/** What a widget has to wait for; null when it can be drawn. One with a project of its own is not judged by the dashboard's. */
function missingFor(widget: Widget, checks: readonly ReadinessCheck[]): string | null {
  if (widget.projectId || !needsBaseline(widget)) return null;
  const failed = checks.filter(({ ok, level }) => !ok && level === 'required');
  return failed.length === 0 ? null : failed.map(({ label }) => label).join(', ');
}

type Editing = Pick<DashboardCanvasProps, 'dashboard' | 'onChange' | 'selected' | 'onSelect'>;

/** Functions that always stay the same, so that cards need not be drawn anew, and act on the dashboard as it is by then. */
function useCardActions(canvas: RefObject<HTMLElement | null>, editing: Editing) {
  const latest = useRef(editing);
  useLayoutEffect(() => {
    latest.current = editing;
  });
  const change = useCallback((edit: (current: Dashboard) => Dashboard) => {
    const { dashboard, onChange } = latest.current;
    const changed = edit(dashboard);
    if (changed !== dashboard) onChange(changed);
  }, []);
  const onSlices = useCallback((slices: Slice[]) => change((current) => ({ ...current, slices })), [change]);
  const drop = useCallback(
    (id: string, targetId: string) => change((current) => withWidgetAt(current, id, targetId)),
    [change],
  );
  const [move, startMove] = useCardMove(canvas, drop);
  const actions = useMemo<CardActions>(() => {
    const select = (id: string | null) => latest.current.onSelect(id);
    return {
      select,
      startMove,
      moveBy: (id, steps) => change((current) => withWidgetMoved(current, id, steps)),
      resize: (id, size) => change((current) => withWidgetSize(current, id, size)),
      copy: (id) => {
        const copyId = makeId('w');
        change((current) => withWidgetCopied(current, id, copyId));
        select(copyId);
      },
      remove: (id) => {
        change((current) => withoutWidget(current, id));
        if (latest.current.selected === id) select(null);
      },
    };
  }, [change, startMove]);
  return { change, onSlices, actions, move };
}

function EmptyHint({ editing }: { editing: boolean }) {
  return (
    <div className="dash-empty">
      <LayoutDashboard size={32} aria-hidden />
      <b>Empty dashboard</b>
      <p className="muted">
        {editing
          ? "Pick widgets from the gallery on the right. Drag a card's header to move it and its corner to resize it."
          : 'Choose Customise to fill it with widgets.'}
      </p>
    </div>
  );
}
