import { type KeyboardEvent, type RefObject, useState } from 'react';
import type { Schedule } from '../../core/schedule/schedule';
import { type Timescale, timeAt } from '../../panes/gantt/timescale';
import { projectStore } from '../../state/project-store';
import { wayOfKey } from '../../ui/keys';
import { type PlannerPlace, workerHeight } from './planner-layout';
import { type BarInRow, barBeside, findBar, firstBar, showBar } from './planner-selection';

interface SelectedBar {
  selected: BarInRow | undefined;
  /** Takes note of the assignment whose bar was pressed: of a task in several rows, the keys go on from there. */
  setPressed: (assignmentId: string | null) => void;
  /** Moves the selection from bar to bar. */
  onKeyDown: (event: KeyboardEvent) => void;
}

/** The bar of the selected task, and the keys that lead to others; the first leads into the rows in view. */
export function useSelectedBar(
  pane: RefObject<HTMLElement | null>,
  schedule: Schedule,
  scale: Timescale,
  rows: readonly PlannerPlace[],
): SelectedBar {
  const selectedTask = projectStore.useValue(({ selectedActivity }) => selectedActivity);
  const [pressed, setPressed] = useState<string | null>(null);
  const selected = findBar(schedule, selectedTask, pressed);
  const onKeyDown = (event: KeyboardEvent) => {
    const { clientHeight, scrollLeft } = pane.current!;
    const way = wayOfKey(event.key, Math.max(1, Math.floor(clientHeight / workerHeight) - 1));
    if (!way || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    const next = selected ? barBeside(schedule, selected, ...way) : firstBar(schedule, rows, timeAt(scale, scrollLeft));
    if (!next) return;
    setPressed(next.bar.assignmentId);
    projectStore.getState().selectActivity(next.bar.task.id);
    showBar(pane.current!, scale, next);
  };
  return { selected, setPressed, onKeyDown };
}
