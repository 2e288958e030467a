import { type MouseEvent, memo, type PointerEvent } from 'react';
import { splitTaskAt } from '../../commands/tasks/splits';
import { hasDates } from '../../core/schedule/bar-dates';
import type { MspSheetRow } from '../../core/tasks/sheet/records';
import type { BarDrag, BarDragKind, StartBarDrag } from '../../panes/gantt/bar-drag';
import { stretchOf, timeAt } from '../../panes/gantt/timescale';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { positionTop, sheetRowHeight } from '../sheet/sheet-view';
import type { ChartLook } from './chart-look';
import { TaskBars } from './task-bars';

interface RowProps {
  /** Absent on the blank positions below the last row. */
  row: MspSheetRow | undefined;
  position: number;
  look: ChartLook;
  /** Null on paper, where nothing is selected or moved. */
  startBarDrag: StartBarDrag | null;
  /** The drag of this row's bar. */
  drag: BarDrag | null;
}

/** A position of the chart with the bar of its row. */
export const ChartRow = memo(function ChartRow({ row, position, look, startBarDrag, drag }: RowProps) {
  const isSelected = useIsSelected(row) && startBarDrag !== null;
  const box = { top: positionTop(position), height: sheetRowHeight };
  if (!row) return <div className="msp-chart-row" style={box} />;

  const { a: task } = row;
  const onPointerDown = (event: PointerEvent<HTMLElement>) => {
    const kind = (event.target as HTMLElement).dataset.drag as BarDragKind | undefined;
    if (!task || !kind || event.button !== 0) return;
    look.actions.press(event, position);
    if (kind === 'move' && mspUiStore.getState().splitMode) {
      splitTaskAt(task.id, timeAt(look.scale, event.clientX - event.currentTarget.getBoundingClientRect().left));
    } else {
      startBarDrag?.(event, kind, task.id);
    }
  };
  const onDoubleClick = (event: MouseEvent) => {
    if (!task || event.target === event.currentTarget) return;
    // The press on the bar of a complete task has not selected it.
    look.actions.press(plainPress, position);
    mspUiStore.getState().open('taskInfo');
  };
  return (
    <div
      className={classNames('msp-chart-row', isSelected && 'selected')}
      style={box}
      aria-hidden
      onPointerDown={onPointerDown}
      onDoubleClick={onDoubleClick}
      onContextMenu={(event) => look.actions.showMenu(event, position)}
    >
      {task ? (
        hasDates(task) && !task.hideBar && <TaskBars task={task} look={look} drag={drag} />
      ) : (
        <SummaryBar row={row} look={look} />
      )}
    </div>
  );
});

const plainPress = { button: 0, shiftKey: false, ctrlKey: false, metaKey: false };

function SummaryBar({ row: { kind, fig }, look: { scale } }: { row: MspSheetRow; look: ChartLook }) {
  const { start, finish } = fig;
  if (start === null || finish === null) return null;
  return kind === 'group' ? (
    <div className="msp-group-bar" style={stretchOf(scale, start, finish, 3)} />
  ) : (
    <div className={classNames('msp-summary-bar', kind)} style={stretchOf(scale, start, finish, 4)} />
  );
}

/** Each row reads this for itself, so that the others stay as they are. */
function useIsSelected(row: MspSheetRow | undefined): boolean {
  const { kind, id = null } = row ?? {};
  const isTask = projectStore.useValue(
    ({ selectedActivities }) => kind === 'task' && id !== null && selectedActivities.has(id),
  );
  const isSummary = mspUiStore.useValue(({ selWbs }) => kind === 'wbs' && id !== null && selWbs.has(id));
  return isTask || isSummary;
}
