import { DiamondPlus, ListPlus, Trash2 } from 'lucide-react';
import { makeId } from '../../basics/ids';
import { counted, nounFor } from '../../basics/texts';
import { wallClockNow } from '../../basics/time';
import type { Schedule } from '../../core/schedule/schedule';
import { deleteRows } from '../../core/tasks/outline/delete-rows';
import { withInsertedTask, withTypedTasks } from '../../core/tasks/outline/new-task';
import { projectStore } from '../../state/project-store';
import { rowAbove, selectedRowsInRowOrder } from '../../state/task-selection';
import type { Command } from '../command';
import { commitSchedule, setStatusText } from '../commit-schedule';
import { lostWork } from '../element-links/lost-work';
import { scheduleIfConfirmed } from '../questions';
import { uncoverAddedRow } from './added-row';
import { canAddTasks, canWorkOnTasks } from './selected-tasks';

export const insertTask: Command = {
  label: 'Insert Task',
  icon: ListPlus,
  keys: ['Ins'],
  enabled: canAddTasks,
  action: 'Insert task',
  run: () => insert('<New Task>', false),
};

export const insertMilestone: Command = {
  label: 'Insert Milestone',
  icon: DiamondPlus,
  enabled: canAddTasks,
  action: 'Insert milestone',
  run: () => insert('<New Milestone>', true),
};

/** Deletes the selected tasks and summary tasks, and asks first where tasks under them would go unseen. */
export const deleteSelectedRows: Command = {
  label: 'Delete Task',
  icon: Trash2,
  keys: ['Del'],
  enabled: canWorkOnTasks,
  action: 'Delete task',
  run: async () => {
    const { schedule } = projectStore.getState();
    const rows = selectedRowsInRowOrder();
    if (!schedule || rows.length === 0) return;
    const { schedule: left, tasksUnder } = deleteRows(schedule, rows);
    const loss = lostWork(schedule, left);
    if (tasksUnder > 0) {
      const summaries = rows.filter(({ kind }) => kind === 'wbs').length;
      const [what, them] = summaries === 1 ? ['this summary task', 'it'] : [`${summaries} summary tasks`, 'them'];
      const question = `Delete ${what} and the ${counted(tasksUnder, 'task')} under ${them}?`;
      if (!(await scheduleIfConfirmed(question + loss))) return;
    }
    if (!commitSchedule((current) => deleteRows(current, rows).schedule, 'Delete task', [])) return;
    // Elsewhere the key empties a cell, so a planner may not have meant the task.
    const count = rowCount(schedule) - rowCount(left);
    setStatusText(`Deleted ${counted(count, 'task')}.${loss} Ctrl+Z brings ${nounFor(count, 'it', 'them')} back.`);
  },
};

function rowCount({ activities, wbs }: Schedule): number {
  return activities.length + wbs.length;
}

/** Adds a task whose name was typed below the last row of the sheet. Gives its id. */
export function newTaskFromBlankRow(text: string): string | null {
  const name = text.trim();
  if (name === '') return null;
  const id = makeId('t');
  const lastRow = rowAbove(null);
  const now = wallClockNow();
  return commitTask((schedule) => withTypedTasks(schedule, lastRow, [{ id, name }], now), 'New task', id) ? id : null;
}

function insert(name: string, isMilestone: boolean): void {
  const row = { id: makeId('t'), name, isMilestone, now: wallClockNow() };
  const [below] = selectedRowsInRowOrder();
  const lastRow = rowAbove(null);
  const label = isMilestone ? 'Insert milestone' : 'Insert task';
  if (!commitTask((schedule) => withInsertedTask(schedule, { below, lastRow }, row), label, row.id)) return;
  setStatusText(`Inserted ${name}. Type over it, or double-click for Task Information.`);
}

/** Adds a task, which is then selected alone. */
function commitTask(add: (schedule: Schedule) => Schedule, label: string, id: string): boolean {
  const change = (schedule: Schedule) => {
    const changed = add(schedule);
    uncoverAddedRow(changed, { kind: 'activity', id });
    return changed;
  };
  return commitSchedule(change, label, [id]);
}
