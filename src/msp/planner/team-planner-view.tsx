import { memo, type PointerEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { flushSync } from 'react-dom';
import { formatMonth } from '../../basics/time';
import { handWork } from '../../commands/tasks/hand-work';
import type { Schedule } from '../../core/schedule/schedule';
import { type TeamBar, unassignedBars, workers } from '../../core/tasks/work/team-plan';
import { useSidewaysView } from '../../panes/gantt/sideways-view';
import { monthTier, tierCells } from '../../panes/gantt/tiers';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';
import { takeFreeFocus } from '../../ui/focus';
import { useScrollWindow } from '../../ui/rows/use-scroll-window';
import { useSize } from '../../ui/use-size';
import { scaleToFill } from '../gantt/zoom-chart';
import {
  barId,
  headHeight,
  nameWidth,
  placeAtHeight,
  type PlannerRow as Row,
  rowAt,
  rowCount,
  separatorHeight,
  workerHeight,
} from './planner-layout';
import { PlannerRow, type RowLook } from './planner-rows';
import { openingDate, usePlannerScale } from './planner-scale';
import { showBar } from './planner-selection';
import './team-planner.css';
import { useSelectedBar } from './use-selected-bar';
import { useWorkDrag, type WorkDrag } from './use-work-drag';

/** Who works on what and when. Bars can be dragged to whoever is to do the work instead. */
export function TeamPlannerView({ schedule }: { schedule: Schedule }) {
  const pane = useRef<HTMLDivElement>(null);
  const size = useSize(pane, unmeasured);
  const chartWidth = size.width - nameWidth;
  const scale = usePlannerScale(schedule, chartWidth);
  useSidewaysView(pane, scale, chartWidth, () => openingDate(schedule));
  // In large steps, so that most scrolling draws nothing anew.
  const { left, top, width, height } = useScrollWindow(pane, { columnWidth: 400, rowHeight: 6 * workerHeight });
  // Until it is known what is in view, none is drawn in vain.
  const rows = size === unmeasured ? [] : rowsBetween(schedule, top, top + height);
  const [drag, startDrag] = useWorkDrag(pane, {
    resourceAt: (height) => rowAt(schedule, placeAtHeight(schedule, height)).worker?.id,
    onDrop: ({ task, assignmentId }, resourceId) => {
      projectStore.getState().selectActivity(task.id);
      handWork({ taskId: task.id, assignmentId }, resourceId);
    },
  });

  const { selected, setPressed, onKeyDown } = useSelectedBar(pane, schedule, scale, rows);
  const look = useMemo((): RowLook => {
    const press = (event: PointerEvent, bar: TeamBar) => {
      setPressed(bar.assignmentId);
      startDrag(event, bar);
    };
    return { scale, inView: { left, width }, press };
  }, [scale, left, width, setPressed, startDrag]);
  useWindowEvent('vantrel:gantt', (command) => {
    if (command === 'scroll-to-selected' && selected) showBar(pane.current!, scale, selected, true);
    if (command !== 'fit') return;
    flushSync(() => mspUiStore.setState({ pxPerDay: scaleToFill(chartWidth - 20, scale.days) }));
    pane.current!.scrollLeft = 0;
  });
  // What had the focus may have gone with the view before.
  useLayoutEffect(() => takeFreeFocus(pane.current), []);

  const wholeWidth = nameWidth + scale.width;
  const last = rowAt(schedule, rowCount(schedule) - 1);
  return (
    <div className="msp-team-frame">
      <div
        ref={pane}
        className="msp-team"
        role="listbox"
        aria-label="Team Planner"
        aria-activedescendant={selected && barId(selected.bar)}
        tabIndex={0}
        data-takes-keys
        onKeyDown={onKeyDown}
      >
        <div className="msp-team-head" style={{ width: wholeWidth, height: headHeight }}>
          <div className="msp-team-name">Resource Name</div>
          <Months scale={scale} inView={look.inView} />
        </div>
        {workers(schedule.resources).length === 0 && <NoWorkers />}
        <div className="msp-team-body" style={{ width: wholeWidth, height: last.top + last.height }}>
          {rows.map((row) => (
            <PlannerRow
              key={row.worker?.id ?? ''}
              schedule={schedule}
              worker={row.worker}
              top={row.top}
              height={row.height}
              look={look}
              isTarget={drag?.resourceId !== undefined && drag.resourceId === row.worker?.id}
            />
          ))}
          <div className="msp-team-separator" style={{ top: last.top - separatorHeight, height: separatorHeight }}>
            <span>Unassigned Tasks: {unassignedBars(schedule).length}</span>
          </div>
        </div>
        {drag && <HeldBar drag={drag} />}
      </div>
    </div>
  );
}

const unmeasured = { width: 0, height: 0 };

/** The rows that lie between two heights. */
function rowsBetween(schedule: Schedule, top: number, bottom: number): Row[] {
  const first = placeAtHeight(schedule, top);
  const count = placeAtHeight(schedule, bottom) - first + 1;
  return Array.from({ length: count }, (_, index) => rowAt(schedule, first + index));
}

const months = monthTier(1, (date) => formatMonth(date.getTime()));

const Months = memo(function Months({ scale, inView }: Pick<RowLook, 'scale' | 'inView'>) {
  return tierCells(months, scale, inView).map(({ start, left, width, label }) => (
    <div key={start} className="month" style={{ left: nameWidth + left, width }}>
      <span>{label}</span>
    </div>
  ));
});

function NoWorkers() {
  return (
    <p className="msp-team-none">
      No people or machines yet.{' '}
      <button type="button" className="link" onClick={() => mspUiStore.setState({ view: 'resource-sheet' })}>
        Add them in the Resource Sheet
      </button>
      , then drag tasks to them.
    </p>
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
