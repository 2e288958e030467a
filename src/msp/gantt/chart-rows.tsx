import { type MouseEvent, memo, type PointerEvent } from 'react';
import { runCommand } from '../../commands/command';
import { splitTaskAt } from '../../commands/tasks/splits';
import { hasDates } from '../../core/schedule/bar-dates';
import type { MspSheetRow } from '../../core/tasks/sheet/records';
import { type BarDrag, dragKindOf, type StartBarDrag } from '../../panes/gantt/bar-drag';
import { stretchOf, timeAt } from '../../panes/gantt/timescale';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { classNames } from '../../ui/class-names';
import { openTaskInformation } from '../dialogs/dialog-commands';
import { positionTop, sheetRowHeight, useIsSelected } from '../sheet/sheet-view';
import type { ChartLook } from './chart-look';
import { TaskBars } from './task-bars';

interface RowProps {
  /** Absent for a blank position. */
  row: MspSheetRow | undefined;
  position: number;
  look: ChartLook;
}

/** A position of the chart with the bar of its row, which answers the pointer as the row of the sheet does. */
export const ChartRow = memo(function ChartRow({
  row,
  position,
  look,
  startBarDrag,
  drag,
}: RowProps & {
  startBarDrag: StartBarDrag;
  /** The drag of this row's bar. */
  drag: BarDrag | null;
}) {
  const isSelected = useIsSelected(row);
  const task = row?.a;
  const { press } = look.actions;

  const onPointerDown = (event: PointerEvent<HTMLElement>) => {
    const kind = dragKindOf(event);
    if (!task || !kind) return;
    press(event, position);
    // What is being typed could not be taken, and has to be mended first.
    if (event.isDefaultPrevented()) return;
    if (kind === 'move' && mspUiStore.getState().splitMode) {
      splitTaskAt(task.id, timeAt(look.scale, event.clientX - event.currentTarget.getBoundingClientRect().left));
    } else {
      startBarDrag(event, kind, task.id);
    }
  };
  const onDoubleClick = (event: MouseEvent) => {
    if (!task || event.target === event.currentTarget) return;
    // The bar of a complete task has not answered the presses.
    if (!dragKindOf(event)) press(event, position);
    if (projectStore.getState().selectedActivity === task.id) void runCommand(openTaskInformation);
  };
  return (
    <div
      className={classNames('msp-chart-row', isSelected && 'selected')}
      style={{ top: positionTop(position), height: sheetRowHeight }}
      aria-hidden
      onPointerDown={onPointerDown}
      onDoubleClick={onDoubleClick}
    >
      {row && <RowBars row={row} look={look} drag={drag} />}
    </div>
  );
});

/** The same position on paper. */
export function PrintedChartRow({ row, position, look }: RowProps) {
  return (
    <div className="msp-chart-row" style={{ top: positionTop(position), height: sheetRowHeight }}>
      {row && <RowBars row={row} look={look} drag={null} />}
    </div>
  );
}

function RowBars({ row, look, drag }: { row: MspSheetRow; look: ChartLook; drag: BarDrag | null }) {
  const { kind, a: task, fig } = row;
  if (task) return hasDates(task) && !task.hideBar ? <TaskBars task={task} look={look} drag={drag} /> : null;
  if (fig.start === null || fig.finish === null) return null;
  const stretch = stretchOf(look.scale, fig.start, fig.finish, kind === 'group' ? 3 : 4);
  return <div className={`msp-summary-bar ${kind}`} style={stretch} />;
}
