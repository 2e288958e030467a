import {
  type KeyboardEvent,
  memo,
  type PointerEvent,
  type RefObject,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { formatMonth } from '../../basics/time';
import { handWork } from '../../commands/tasks/hand-work';
import type { Schedule } from '../../core/schedule/schedule';
import { overallocatedDays } from '../../core/tasks/work/daily-loading';
import { type TeamBar, unassignedBars, workers } from '../../core/tasks/work/team-plan';
import { useSidewaysView } from '../../panes/gantt/sideways-view';
import { monthTier, tierCells } from '../../panes/gantt/tiers';
import { timeAt } from '../../panes/gantt/timescale';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { useWindowEvent } from '../../state/window-events';
import { wayOfKey } from '../../ui/keys';
import { useScrollWindow } from '../../ui/rows/use-scroll-window';
import { useSize } from '../../ui/use-size';
import { scaleToFill } from '../gantt/zoom-chart';
import {
  barId,
  barsOf,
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
import { barBeside, findBar, firstBar, showBar } from './planner-selection';
import './team-planner.css';
import { useWorkDrag, type WorkDrag } from './use-work-drag';

/** Who works on what and when. Bars can be dragged to whoever is to do the work instead. */
export function TeamPlannerView() {
  const schedule = projectStore.useValue((state) => state.schedule);
  return schedule && <TeamPlanner schedule={schedule} />;
}

function TeamPlanner({ schedule }: { schedule: Schedule }) {
  const pane = useRef<HTMLDivElement>(null);
  const size = useSize(pane, { width: 1200, height: 600 });
  const chartWidth = size.width - nameWidth;
  const scale = usePlannerScale(schedule, chartWidth);
  const inView = useSidewaysView(pane, scale, chartWidth, () => openingDate(schedule));
  const rows = useRowsInView(pane, schedule, scale.width);
  const [drag, startDrag] = useWorkDrag(pane, {
    resourceAt: (height) => rowAt(schedule, placeAtHeight(schedule, height)).worker?.id,
    onDrop: ({ task, assignmentId }, resourceId) => handWork({ taskId: task.id, assignmentId }, resourceId),
  });

  const selectedTask = projectStore.useValue(({ selectedActivity }) => selectedActivity);
  // Of a task in several rows, the keys go on from the bar that was last pressed.
  const [pressed, setPressed] = useState<string | null>(null);
  const selected = findBar(schedule, selectedTask, pressed);
  const look = useMemo((): RowLook => {
    const press = (event: PointerEvent, bar: TeamBar) => {
      setPressed(bar.assignmentId);
      startDrag(event, bar);
    };
    return { scale, inView, press };
  }, [scale, inView, startDrag]);

  const onKeyDown = (event: KeyboardEvent) => {
    // The rows of the sheet, on which these act, are out of sight.
    if (event.key === 'Delete' || event.key === 'Insert') event.stopPropagation();
    const way = wayOfKey(event.key, Math.max(1, Math.floor(size.height / workerHeight) - 1));
    if (!way || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    const next = selected
      ? barBeside(schedule, selected, ...way)
      : firstBar(schedule, rows, timeAt(scale, pane.current!.scrollLeft));
    if (!next) return;
    setPressed(next.bar.assignmentId);
    projectStore.getState().selectActivity(next.bar.task.id);
    showBar(pane.current!, scale, next);
  };
  useWindowEvent('vantrel:gantt', (command) => {
    if (command === 'scroll-to-selected' && selected) showBar(pane.current!, scale, selected, true);
    if (command !== 'fit') return;
    flushSync(() => mspUiStore.setState({ pxPerDay: scaleToFill(chartWidth - 20, scale.days) }));
    pane.current!.scrollLeft = 0;
  });
  // What had the focus may have gone with the view before.
  useLayoutEffect(() => {
    if (document.activeElement === document.body) pane.current?.focus({ preventScroll: true });
  }, []);

  const width = nameWidth + scale.width;
  const last = rowAt(schedule, rowCount(schedule) - 1);
  return (
    <div
      ref={pane}
      className="msp-team"
      role="listbox"
      aria-label="Team Planner"
      aria-activedescendant={selected && barId(selected.bar)}
      tabIndex={0}
      onKeyDown={onKeyDown}
    >
      <div className="msp-team-head" style={{ width, height: headHeight }}>
        <div className="msp-team-name">Resource Name</div>
        <Months scale={scale} inView={inView} />
      </div>
      {workers(schedule.resources).length === 0 && <NoWorkers />}
      <div className="msp-team-body" style={{ width, height: last.top + last.height }}>
        {rows.map((row) => (
          <PlannerRow
            key={row.worker?.id ?? ''}
            name={row.worker ? row.worker.name || row.worker.code : 'Unassigned Tasks'}
            top={row.top}
            height={row.height}
            bars={barsOf(schedule, row)}
            look={look}
            isUnassigned={!row.worker}
            isOverallocated={row.worker && overallocatedDays(schedule).has(row.worker.id)}
            isTarget={row.worker && drag?.resourceId === row.worker.id}
          />
        ))}
        <div className="msp-team-separator" style={{ top: last.top - separatorHeight, height: separatorHeight }}>
          <span>Unassigned Tasks: {unassignedBars(schedule).length}</span>
        </div>
      </div>
      {drag && <HeldBar drag={drag} />}
    </div>
  );
}

/** The rows that a pane shows. */
function useRowsInView(pane: RefObject<HTMLElement | null>, schedule: Schedule, chartWidth: number): Row[] {
  const { top, height } = useScrollWindow(pane, { columnWidth: nameWidth + chartWidth, rowHeight: workerHeight });
  const first = placeAtHeight(schedule, top);
  const count = placeAtHeight(schedule, top + height) - first + 1;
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
