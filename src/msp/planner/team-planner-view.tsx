/*
 * Draws the planner's board in a scrolling pane and joins what acts on it: the scale, the rows in
 * view, dragging, keys, window commands and printing. Size and scroll position decide which rows
 * are drawn, and the scale decides where their bars stand. A press on a bar notes its assignment
 * and starts a drag; a drop on a worker's row selects the task and passes the assignment to
 * handWork. Rows share one look object, which has to stay the same between renders for their memo
 * to help.
 */
import { type PointerEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { flushSync } from 'react-dom';
import { handWork } from '../../commands/tasks/hand-work';
import { statusDateOf } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { type TeamBar, workers } from '../../core/tasks/work/team-plan';
import { useSidewaysView } from '../../panes/gantt/sideways-view';
import { usePrintedPages } from '../../panes/printing/printed-drawing';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';
import { EmptyList } from '../../ui/controls/empty-list';
import { takeFreeFocus } from '../../ui/focus';
import { useScrollWindow } from '../../ui/rows/use-scroll-window';
import { useSize } from '../../ui/use-size';
import { scaleToFill } from '../gantt/zoom-chart';
import { PlannerBoard } from './planner-board';
import { barId, barsOf, nameWidth, placeAtHeight, rowAt, rowsBetween, workerHeight } from './planner-layout';
import type { RowLook } from './planner-rows';
import { openingDate, usePlannerScale } from './planner-scale';
import { showBar, startInSight } from './planner-selection';
import { plannerPages } from './printed-planner';
import './team-planner.css';
import { useSelectedBar } from './use-selected-bar';
import { useWorkDrag, type WorkDrag } from './use-work-drag';

/** Who works on what and when. Bars can be dragged to whoever is to do the work instead. */
export function TeamPlannerView({ schedule }: { schedule: Schedule }) {
  const pane = useRef<HTMLDivElement>(null);
  const size = useSize(pane, unmeasured);
  // Negative until the pane is measured, as the size is then zero by zero.
  const chartWidth = size.width - nameWidth;
  const scale = usePlannerScale(schedule, chartWidth);
  useSidewaysView(pane, scale, chartWidth, {
    opensAt: () => openingDate(schedule),
    // The selected bar is declared further down, so this function may only run after the render
    // has got past that line; called any earlier, it would throw.
    steadyDates: () => [selected ? startInSight(pane.current!, selected) : null, statusDateOf(schedule)],
  });
  // In large steps, so that most scrolling draws nothing anew.
  const { left, top, width, height } = useScrollWindow(pane, { columnWidth: 400, rowHeight: 6 * workerHeight });
  // Until it is known what is in view, none is drawn in vain.
  const rows = size === unmeasured ? [] : rowsBetween(schedule, top, top + height);
  const [drag, startDrag] = useWorkDrag(pane, {
    // The height counts from the top of the rows, with what is scrolled away included. The row of
    // unassigned tasks has no worker and gives undefined, so a drop there hands over nothing.
    resourceAt: (height) => rowAt(schedule, placeAtHeight(schedule, height)).worker?.id,
    onDrop: ({ task, assignmentId }, resourceId) => {
      projectStore.getState().selectActivity(task.id);
      handWork({ taskId: task.id, assignmentId }, resourceId);
    },
  });

  const { selected, setPressed, onKeyDown } = useSelectedBar(pane, schedule, scale, rows);
  // A new object would draw each row in view anew, as PlannerRow is memoized. The two functions
  // stay the same between renders, so it changes with the scale and with sideways steps of the
  // scroll window, not with scrolling up and down.
  const look = useMemo((): RowLook => {
    const press = (event: PointerEvent, bar: TeamBar) => {
      // For a task with several assignments, findBar then takes this bar as the selected one
      // instead of the first.
      setPressed(bar.assignmentId);
      startDrag(event, bar);
    };
    return { scale, inView: { left, width }, press };
  }, [scale, left, width, setPressed, startDrag]);
  useWindowEvent('vantrel:gantt', (command) => {
    // Being told to scroll, showBar moves the pane sideways even if the bar is in sight already,
    // to 60 pixels before its start.
    if (command === 'scroll-to-selected' && selected) showBar(pane.current!, scale, selected, true);
    if (command !== 'fit') return;
    // The new scale is drawn at once, so that the pane is set back to its beginning with the chart
    // already at its new width. usePlannerScale still keeps to its least width of a day, so a very
    // long plan can remain wider than the pane.
    flushSync(() => mspUiStore.setState({ pxPerDay: scaleToFill(chartWidth - 20, scale.days) }));
    pane.current!.scrollLeft = 0;
  });
  // What had the focus may have gone with the view before.
  useLayoutEffect(() => takeFreeFocus(pane.current), []);

  usePrintedPages((room) => plannerPages(schedule, room));
  return (
    <div className="msp-team-frame">
      {workers(schedule.resources).length === 0 && <NoWorkers />}
      {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole lint/a11y/noStaticElementInteractions: it always has a role */}
      <div
        ref={pane}
        className="msp-team painted"
        role={rows.some(({ worker }) => barsOf(schedule, worker).length > 0) ? 'listbox' : 'group'}
        aria-label="Team Planner"
        aria-activedescendant={selected && barId(selected.bar)}
        tabIndex={0}
        data-takes-keys
        onKeyDown={onKeyDown}
      >
        <PlannerBoard schedule={schedule} rows={rows} look={look} pane={pane} target={drag?.resourceId} />
        {drag && <HeldBar drag={drag} />}
      </div>
    </div>
  );
}

/**
 * Compared by identity, not by its numbers: it has to be one constant outside the component, and a
 * pane that is really measured as zero by zero counts as measured.
 */
const unmeasured = { width: 0, height: 0 };

function NoWorkers() {
  return (
    <EmptyList of="people or machines" className="msp-team-none">
      <button type="button" className="link" onClick={() => mspUiStore.setState({ view: 'resource-sheet' })}>
        Add them in the Resource Sheet
      </button>
      , then drag tasks to them.
    </EmptyList>
  );
}

/** The name of what is being dragged, beside the pointer. */
function HeldBar({ drag: { bar, x, y } }: { drag: WorkDrag }) {
  return (
    <div className="msp-team-held" style={{ left: x, top: y }}>
      {bar.task.name}
    </div>
  );
}
