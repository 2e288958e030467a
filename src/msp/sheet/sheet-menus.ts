import { ArrowDownWideNarrow, ArrowUpNarrowWide, Columns3, EyeOff, type LucideIcon } from 'lucide-react';
import type { Command } from '../../commands/command';
import { deleteSelectedRows, insertTask } from '../../commands/tasks/insert-and-delete';
import { linkSelection, unlinkSelection } from '../../commands/tasks/link-tasks';
import { indentSelection, outdentSelection } from '../../commands/tasks/outline';
import { removeSplitsOfTask, splitTask } from '../../commands/tasks/splits';
import { autoSchedule, manuallySchedule, toggleSelectedInactive } from '../../commands/tasks/task-modes';
import { isMilestone } from '../../core/schedule/activity';
import type { MspColumn, MspSortId } from '../../core/tasks/sheet/records';
import { type MenuLine, menuItems } from '../../panes/command-menu';
import { type MspUiState, mspUiStore } from '../../state/msp-ui-store';
import { sheetRows } from '../../state/task-sheet';
import { contextMenuStore } from '../../ui/menus/context-menu';
import type { Point } from '../../ui/menus/menu-list';
import { openTaskInformation, openTaskNotes } from '../dialogs/dialog-commands';
import { isSelected, selectAt } from './sheet-selection';
import { openColumnList } from './sheet-store';

/** Opens the menu of a row, which acts on the selection; a row outside it is selected first. */
export function showRowMenu(at: Point, position: number): void {
  const row = sheetRows().at(position);
  if (!row) return;
  if (!isSelected(row)) selectAt(position, { range: false, add: false });
  const task = row.a;
  const ofTask = (command: Command): Command => (task ? command : { ...command, enabled: () => false });
  const isManual = task?.taskMode === 'manual';
  show(at, [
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
    ofTask(task && isMilestone(task) ? { ...splitTask, enabled: () => false } : splitTask),
    ofTask(removeSplitsOfTask),
    'sep',
    ofTask(openTaskNotes),
    ofTask(openTaskInformation),
  ]);
}

/** Opens the menu of a column's header, which changes the current table. */
export function showColumnMenu(at: Point, { key }: MspColumn): void {
  const by = sortableColumns.find((id) => id === key) ?? 'id';
  show(at, [
    { label: 'Insert Column', icon: Columns3, action, run: openColumnList },
    {
      ...changing('Hide Column', EyeOff, ({ table, hiddenCols, extraCols }) => ({
        hiddenCols: { ...hiddenCols, [table]: [...without(hiddenCols[table], key), key] },
        extraCols: { ...extraCols, [table]: without(extraCols[table], key) },
      })),
      enabled: () => key !== 'name',
    },
    {
      ...changing('Show All Columns', Columns3, ({ table, hiddenCols }) => ({
        hiddenCols: { ...hiddenCols, [table]: [] },
      })),
      enabled: () => hiddenInTable(mspUiStore.getState()).length > 0,
    },
    'sep',
    changing('Sort Ascending', ArrowUpNarrowWide, () => ({ sort: { by, desc: false } })),
    changing('Sort Descending', ArrowDownWideNarrow, () => ({ sort: { by, desc: true } })),
  ]);
}

const sortableColumns: readonly MspSortId[] = ['start', 'finish', 'priority', 'duration', 'name', 'cost'];

const action = 'Changing the table';

function changing(label: string, icon: LucideIcon, change: (state: MspUiState) => Partial<MspUiState>): Command {
  return { label, icon, action, run: () => mspUiStore.setState(change) };
}

function hiddenInTable({ table, hiddenCols }: MspUiState): readonly string[] {
  return hiddenCols[table] ?? [];
}

function without(keys: readonly string[] = [], gone: string): string[] {
  return keys.filter((key) => key !== gone);
}

function show({ x, y }: Point, lines: readonly MenuLine[]): void {
  contextMenuStore.getState().show(x, y, menuItems(lines));
}
