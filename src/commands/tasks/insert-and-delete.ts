/*
 * Adds tasks and milestones to the sheet and deletes the selected rows. Both ways of adding, by
 * command and by a name typed below the last row, make the id first and go through commitTask,
 * which uncovers the new row and commits it. Deleting first works out what would be left, without
 * committing it, so that the question and the message can give real counts; the commit then works
 * it out again on the current schedule.
 */
import { DiamondPlus, ListPlus, Trash2 } from 'lucide-react';
import { makeId } from '../../basics/ids';
import { counted, nounFor } from '../../basics/texts';
import { wallClockNow } from '../../basics/time';
import type { RowRef } from '../../core/edits/row-places';
import type { Schedule } from '../../core/schedule/schedule';
import { deleteRows } from '../../core/tasks/outline/delete-rows';
import { type MeantRows, meantRows } from '../../core/tasks/outline/meant-rows';
import { withInsertedTask, withTypedTasks } from '../../core/tasks/outline/new-task';
import { idsOfKind } from '../../core/tasks/outline/outline-rows';
import { projectStore } from '../../state/project-store';
import { rowAbove, selectedRowsInRowOrder } from '../../state/task-selection';
import { passingTasks } from '../../state/task-sheet';
import { sayHidden } from '../activities/selection';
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
    const passing = passingTasks();
    const meant = meantRows(schedule, rows, passing);
    const left = deleteRows(schedule, meant);
    // Getting the same object back means that no row would go, so this ends before any question or
    // commit.
    if (left === schedule) return sayHidden();
    const loss = lostWork(schedule, left);
    const question = questionBefore(rows, meant);
    // Lost work is told beforehand only where there is a question anyway; otherwise it appears
    // just in the message afterwards.
    if (question && !(await scheduleIfConfirmed(question + loss))) return;
    // The schedule can change while the question is open, so the rows to delete are worked out
    // again on the current one. The selection and the tasks that pass the filter stay those from
    // before the question.
    const change = (current: Schedule) => deleteRows(current, meantRows(current, rows, passing));
    if (!commitSchedule(change, 'Delete task', [])) return;
    // Elsewhere the key empties a cell, so a planner may not have meant the task.
    const count = rowCount(schedule) - rowCount(left);
    setStatusText(`Deleted ${counted(count, 'task')}.${loss} Ctrl+Z brings ${nounFor(count, 'it', 'them')} back.`);
  },
};

/** What is asked where tasks go only for the summary tasks that they are under; null where none does. */
function questionBefore(selected: readonly RowRef[], { tasks, summaries }: MeantRows): string | null {
  // Tasks that were selected themselves need no question. If 5 tasks are meant and 1 of them was
  // selected directly, 5 - 1 = 4 go only because of their summary tasks.
  const tasksUnder = tasks.size - idsOfKind(selected, 'activity').size;
  if (tasksUnder === 0) return null;
  const ids = [...idsOfKind(selected, 'wbs')];
  const [what, them] = ids.length === 1 ? ['this summary task', 'it'] : [`${ids.length} summary tasks`, 'them'];
  // The first wording promises that the summary tasks go too, so each selected one has to be among
  // those meant; a single one that stays brings the second wording.
  return ids.every((id) => summaries.has(id))
    ? `Delete ${what} and the ${counted(tasksUnder, 'task')} under ${them}?`
    : `Delete ${counted(tasksUnder, 'task')} under ${what}? What the filter or the search hides stays.`;
}

/**
 * Summary tasks count as well, so one that is deleted with 3 tasks under it is told as 4 tasks.
 */
function rowCount({ activities, wbs }: Schedule): number {
  return activities.length + wbs.length;
}

/** Adds a task whose name was typed below the last row of the sheet. Gives its id. */
export function newTaskFromBlankRow(text: string): string | null {
  const name = text.trim();
  if (name === '') return null;
  // Made outside the change, because the id is also needed for the selection and as the result.
  const id = makeId('t');
  const lastRow = rowAbove(null);
  const now = wallClockNow();
  return commitTask((schedule) => withTypedTasks(schedule, lastRow, [{ id, name }], now), 'New task', id) ? id : null;
}

function insert(name: string, isMilestone: boolean): void {
  const row = { id: makeId('t'), name, isMilestone, now: wallClockNow() };
  // The topmost selected row, or undefined when no row is selected.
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
    // Needs the changed schedule, since the one before does not have the new row yet.
    uncoverAddedRow(changed, { kind: 'activity', id });
    return changed;
  };
  return commitSchedule(change, label, [id]);
}
