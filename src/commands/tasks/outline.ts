import { IndentDecrease, IndentIncrease, ListTree } from 'lucide-react';
import { rememberedLast } from '../../basics/remembered';
import { counted, fewOf, nameOrCode } from '../../basics/texts';
import { wallClockNow } from '../../basics/time';
import type { RowRef } from '../../core/edits/row-places';
import type { Schedule } from '../../core/schedule/schedule';
import { indentRows } from '../../core/tasks/outline/indent-rows';
import { insertSummaryTask } from '../../core/tasks/outline/insert-summary';
import { moveRowsBetween } from '../../core/tasks/outline/move-rows';
import { summaryAbove } from '../../core/tasks/outline/new-task';
import { outdentRows } from '../../core/tasks/outline/outdent-rows';
import { hasOutlineOrder } from '../../core/tasks/sheet/sheet-rows';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { selectedRowsInRowOrder, shownInSheet } from '../../state/task-selection';
import { sheetRowOptions } from '../../state/task-sheet';
import { openBands } from '../activities/bands';
import type { Command } from '../command';
import { commitResult, commitSchedule, setStatusText } from '../commit-schedule';
import { lostWork } from '../element-links/lost-work';
import { scheduleIfConfirmed } from '../questions';
import { uncoverAddedRow } from './added-row';
import { canAddTasks, canWorkOnTasks } from './selected-tasks';

/**
 * Puts the selected rows under those above them, which the planner has to see: a task there becomes a summary task, and loses
 * its work. Asks first when links, assignments or elements of the model go with that.
 */
export const indentSelection: Command = {
  label: 'Indent Task',
  icon: IndentIncrease,
  keys: ['Alt+Shift+→'],
  enabled: canWorkOnTasks,
  action: 'Indent',
  run: async () => {
    const { schedule } = projectStore.getState();
    if (!schedule) return;
    const [tasks, summaries] = [shownInSheet('task'), shownInSheet('wbs')];
    if (!tasks || !summaries || !hasOutlineOrder(sheetRowOptions())) {
      setStatusText('To indent, show the task sheet, sorted by ID, without groups and with its summary tasks.');
      return;
    }
    const rows = selectedRowsInRowOrder();
    // The project is nearly always the same before and after the question.
    const indented = rememberedLast((current: Schedule) => indentRows(current, rows));
    const { under, dropped, schedule: left } = indented(schedule);
    if (!under.every(({ kind, id }) => (kind === 'wbs' ? summaries : tasks).has(id))) {
      setStatusText('Nothing was indented: the filter or the search hides the row that they would go under.');
      return;
    }
    const names = under.flatMap((row) => (row.kind === 'activity' ? `"${nameOrCode(row.activity)}"` : []));
    const [what, whose] = names.length === 1 ? ['a summary task', 'Its'] : ['summary tasks', 'Their'];
    const removed = ` ${whose} ${counted(dropped, 'link or assignment', 'links and assignments')} will be removed.`;
    const loss = (dropped > 0 ? removed : '') + lostWork(schedule, left);
    const question = `Indenting turns ${fewOf(names)} into ${what}.${loss} Continue?`;
    if (loss && !(await scheduleIfConfirmed(question))) return;
    const result = commitResult(indented, 'Indent');
    if (!result) return;
    const { moved, message } = result;
    if (message) setStatusText(message);
    else if (moved < rows.length) {
      setStatusText(`Indented ${moved} of ${rows.length} rows. Each goes under a row above it at its own level.`);
    }
    // Under a closed summary task, the rows would be gone from the sheet.
    const parents = new Set(rows.map((row) => summaryAbove(result.schedule, row)));
    for (const wbsId of parents) openBands(result.schedule, wbsId);
  },
};

export const outdentSelection: Command = {
  label: 'Outdent Task',
  icon: IndentDecrease,
  keys: ['Alt+Shift+←'],
  enabled: canWorkOnTasks,
  action: 'Outdent',
  run: () => {
    const rows = selectedRowsInRowOrder();
    const result = commitResult((schedule) => outdentRows(schedule, rows, wallClockNow()), 'Outdent');
    if (result?.message) setStatusText(result.message);
  },
};

/** Takes the selected rows to a place between two others, or to an end of the sheet. */
export function moveSelectedRows(above: RowRef | null, below: RowRef | null): void {
  const rows = selectedRowsInRowOrder();
  commitSchedule((schedule) => moveRowsBetween(schedule, rows, above, below), 'Move rows');
}

/** Puts the selected rows under a new summary task, which is selected with them. */
export const insertSummaryForSelection: Command = {
  label: 'Insert Summary Task',
  icon: ListTree,
  enabled: canAddTasks,
  action: 'Insert summary task',
  run: () => {
    const rows = selectedRowsInRowOrder();
    if (rows.length === 0) {
      setStatusText('Select the tasks to put under the new summary task.');
      return;
    }
    const result = commitResult((current) => insertSummaryTask(current, rows), 'Insert summary task');
    if (!result) return;
    uncoverAddedRow(result.schedule, { kind: 'wbs', id: result.wbsId });
    mspUiStore.setState({ selWbs: new Set([result.wbsId]) });
  },
};
