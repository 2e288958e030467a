/*
 * Draws one dashboard from the data handed in: its heads, a bar or hint about the project, the
 * grid of cards and the footer for paper. On each drawing it works out the state of the page once,
 * then from that the schedule, notes and gaps of each widget, and hands all this to a memoised
 * card. Selection comes from the reports store and a running move from its hook; both reach the
 * cards as class names in `marks`. The head is drawn twice, for screen and for paper, because
 * printing restyles the page that already stands there.
 */
import { LayoutDashboard } from 'lucide-react';
import { type MouseEvent, useRef } from 'react';
import { runCommand } from '../../commands/command';
import { openProjectList } from '../../commands/files/stored-projects';
import { cardState, notesText, pageState } from '../../core/reports/widgets/card-state';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { usePrinting } from '../../ui/use-printing';
import type { DashboardData } from '../data/use-dashboard-data';
import { ReadinessBar } from '../setup/readiness-bar';
import { choose } from '../state/edit-dashboard';
import { reportsStore, selectWidget } from '../state/reports-store';
import { BeingCustomised } from '../tables/leading-on';
import { Card } from './card';
import { pageAppearance } from './page-appearance';
import { PageHead } from './page-head';
import { usePaperLayout } from './paper-layout';
import { PrintFooter } from './print-footer';
import { useCardMove } from './use-card-move';
import { slicesFor } from './widget-body';

interface DashboardCanvasProps {
  data: DashboardData;
  /** Cards can be moved, resized, copied and removed. */
  isEditing: boolean;
}

/** A dashboard as a page. */
export function DashboardCanvas({ data, isEditing }: DashboardCanvasProps) {
  const { dashboard } = data;
  const { widgets, page, slices } = dashboard;
  // Shared by the move of cards and the layout for paper. The latter looks for `.dash-grid` inside
  // this element and for cards as its direct children, so a wrapper around a card would hide it
  // from that layout.
  const canvas = useRef<HTMLDivElement>(null);
  // A new selection draws the whole canvas anew, but `marks` is a string and compares by value, so
  // by itself it changes no props of cards whose marks stay the same.
  const selected = reportsStore.useValue((state) => state.selectedWidget);
  const [move, startMove] = useCardMove(canvas);
  const isPrinting = usePrinting();
  // Must stay after `usePrinting`: it measures the cards, so they must already be drawn for paper
  // by then.
  usePaperLayout(canvas);
  const { className, style } = pageAppearance(dashboard);
  const project = data.rawFor({});
  const state = pageState(dashboard, data.project);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape does the same for the keyboard
    <div
      ref={canvas}
      className={classNames('dash-canvas painted', className, isPrinting && 'on-paper')}
      style={style}
      onClick={isEditing ? clearSelection : undefined}
    >
      <PageHead dashboard={dashboard} schedule={project} />
      <PageHead dashboard={dashboard} schedule={project} print />
      {dashboard.projectId === null && !data.project && <NoProject />}
      {data.project && (
        <ReadinessBar
          project={data.project}
          baselineId={dashboard.baselineId ?? null}
          onBaseline={(chosen) => choose({ baselineId: chosen })}
        />
      )}
      <BeingCustomised value={isEditing}>
        <div className="dash-grid" data-rows>
          {widgets.length === 0 && <EmptyHint isEditing={isEditing} />}
          {widgets.map((widget) => {
            const schedule = data.scheduleFor(widget);
            // The notes go on as one text, which the memo of `Card` compares by content.
            const { notes, missing, isForSetup } = cardState(widget, schedule, state);
            return (
              <Card
                key={widget.id}
                widget={widget}
                pageBorder={page?.border}
                schedule={schedule}
                note={notesText(notes)}
                missing={missing}
                isForSetup={isForSetup}
                isLoading={data.isLoading(widget)}
                portfolio={widget.kind === 'portfolio' ? data.portfolio : null}
                slices={slicesFor(widget.kind, slices)}
                isEditing={isEditing}
                startMove={startMove}
                marks={classNames(
                  widget.id === selected && 'selected',
                  widget.id === move?.id && 'dragging',
                  widget.id === move?.targetId && 'drop-target',
                )}
              />
            );
          })}
        </div>
      </BeingCustomised>
      <PrintFooter dashboard={dashboard} schedule={project} />
    </div>
  );
}

/** On a click beside the cards. */
function clearSelection({ target, currentTarget }: MouseEvent<HTMLElement>): void {
  // Clicks inside a card bubble up to here as well. Without this test, a click that has just
  // selected a card would clear the selection at once.
  if (target === currentTarget || (target as Element).matches('.dash-grid')) selectWidget(null);
}

/**
 * Shown when the dashboard is bound to no project and none is loaded; with a project, the
 * readiness bar stands here instead.
 */
function NoProject() {
  return (
    <section className="readiness" data-state="warn" aria-label="Readiness">
      <span>No project is open.</span>
      <button type="button" className="link" onClick={() => void runCommand(openProjectList)}>
        Open one from the database
      </button>
      <button type="button" className="link" onClick={() => projectStore.getState().setView('workspace')}>
        Start one in the schedule
      </button>
    </section>
  );
}

/**
 * Stands inside the grid without being a `.widget`, so the layout for paper does not count it as a
 * card.
 */
function EmptyHint({ isEditing }: { isEditing: boolean }) {
  return (
    <div className="dash-empty">
      <LayoutDashboard size={32} aria-hidden />
      <b>Empty dashboard</b>
      <p className="muted">
        {isEditing
          ? "Pick widgets from the gallery on the right. Drag a card's header to move it and its corner to resize it."
          : 'Choose Customise to fill it with widgets.'}
      </p>
    </div>
  );
}
