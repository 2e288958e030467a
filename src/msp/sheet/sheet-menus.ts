/*
 * Puts together the menus of rows and of column headers and hands them to `showCommands` at a
 * given point. Entries are shared commands, partly copied with another `enabled` or `checked` to
 * suit the row or column; the sorting entries are made here and write to `mspUiStore`.
 */
import { ArrowDownWideNarrow, ArrowUpNarrowWide, type LucideIcon } from 'lucide-react';
import type { Command } from '../../commands/command';
import { deleteSelectedRows, insertTask } from '../../commands/tasks/insert-and-delete';
import { linkSelection, unlinkSelection } from '../../commands/tasks/link-tasks';
import { indentSelection, outdentSelection } from '../../commands/tasks/outline';
import { removeSplitsOfTask, splitTask } from '../../commands/tasks/splits';
import { autoSchedule, manuallySchedule, toggleSelectedInactive } from '../../commands/tasks/task-modes';
import { isMilestone } from '../../core/schedule/activity';
import type { MspColumn, MspSort, MspSortId } from '../../core/tasks/sheet/records';
import { mspSorts } from '../../core/tasks/sheet/sorting';
import { showCommands } from '../../panes/command-menu';
import { mspUiStore } from '../../state/msp-ui-store';
import { sheetRows } from '../../state/task-sheet';
import type { Point } from '../../ui/menus/menu-list';
import { openAssignResources, openTaskInformation, openTaskNotes } from '../dialogs/dialog-commands';
import { hideColumn, insertColumn, showAllColumns } from './column-commands';
import { isSelected, selectAt } from './sheet-selection';

/** Opens the menu of a row, which acts on the selection; a row outside it is selected first. */
export function showRowMenu(at: Point, position: number): void {
  // Blank rows below the last one give undefined, and no menu opens for them.
  const row = sheetRows().at(position);
  if (!row) return;
  // A row that is already selected leaves the selection alone, so with three rows selected the
  // menu on one of them still acts on all three.
  if (!isSelected(row)) selectAt(position, { range: false, add: false });
  const task = row.a;
  // Greys out a command on rows without a task. It spreads into a new object, because the command
  // itself is shared with other places.
  const ofTask = (command: Command): Command => (task ? command : { ...command, enabled: () => false });
  const isManual = task?.taskMode === 'manual';
  showCommands(at, [
    insertTask,
    deleteSelectedRows,
    [task?.inactive ? 'Activate Task' : 'Inactivate Task', ofTask(toggleSelectedInactive)],
    'sep',
    ofTask({ ...manuallySchedule, checked: () => isManual }),
    ofTask({ ...autoSchedule, checked: () => task !== undefined && !isManual }),
    'sep',
    indentSelection,
    outdentSelection,
    linkSelection,
    unlinkSelection,
    'sep',
    ofTask(openAssignResources),
    ofTask(task && isMilestone(task) ? { ...splitTask, enabled: () => false } : splitTask),
    ofTask(removeSplitsOfTask),
    'sep',
    ofTask(openTaskNotes),
    ofTask(openTaskInformation),
  ]);
}

/** Opens the menu of a column's header, which changes the current table. */
export function showColumnMenu(at: Point, { key }: MspColumn): void {
  // Columns that have no sort of their own sort by ID. `Object.hasOwn` ignores inherited names
  // such as "toString", which `in` would accept.
  const by = Object.hasOwn(mspSorts, key) ? (key as MspSortId) : 'id';
  showCommands(at, [
    insertColumn,
    hideColumn(key),
    showAllColumns,
    'sep',
    sorting('Sort Ascending', ArrowUpNarrowWide, { by, desc: false }),
    sorting('Sort Descending', ArrowDownWideNarrow, { by, desc: true }),
  ]);
}

/**
 * Choosing the entry replaces the whole sort, both column and direction; earlier sorts are not
 * kept as a second order.
 */
function sorting(label: string, icon: LucideIcon, sort: MspSort): Command {
  return { label, icon, action: 'Sorting', run: () => mspUiStore.setState({ sort }) };
}
