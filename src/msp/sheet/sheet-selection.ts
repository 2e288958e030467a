import type { MspSheetRow } from '../../core/tasks/sheet/records';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { selectTaskRows } from '../../state/task-selection';
import { sheetRows } from '../../state/task-sheet';
import { sheetStore } from './sheet-store';

interface RowPress {
  /** Shift: all rows from the anchor. */
  range: boolean;
  /** Ctrl or Cmd: what is selected stays so. */
  add: boolean;
}

/**
 * Selects the row at a position as a press on it does. Tasks and summary tasks are selected together; headings of groups
 * and the project are passed over, and a press on a blank position selects nothing.
 */
export function selectAt(position: number, { range, add }: RowPress): void {
  const rows = sheetRows();
  const row: MspSheetRow | undefined = rows[position];
  const { anchor } = sheetStore.getState();
  const from = range ? rows.findIndex(({ key }) => key === anchor) : -1;
  if (from >= 0) selectRows(rows.slice(Math.min(from, position), Math.max(from, position) + 1), row);
  else if (!row) selectRows([]);
  else {
    sheetStore.setState({ anchor: row.key });
    if (add) toggle(row);
    else selectRows([row], row);
  }
}

/** Selects some rows and nothing else. The pressed one has the focus if it is a task. */
export function selectRows(rows: readonly MspSheetRow[], pressed?: MspSheetRow): void {
  const tasks = new Set<string>();
  const summaries = new Set<string>();
  for (const { kind, id } of rows) {
    if (kind === 'task') tasks.add(id!);
    else if (kind === 'wbs') summaries.add(id!);
  }
  select(tasks, summaries, pressed?.a?.id);
}

let isSelecting = false;

/** Whether a selection that is being made comes from the sheet, which then says itself where the active cell goes. */
export function isSheetSelecting(): boolean {
  return isSelecting;
}

function select(...selection: Parameters<typeof selectTaskRows>): void {
  isSelecting = true;
  selectTaskRows(...selection);
  isSelecting = false;
}

/** Whether a row is selected already, so that a menu can act on all that is. */
export function isSelected({ kind, id }: MspSheetRow): boolean {
  if (kind === 'wbs') return mspUiStore.getState().selWbs.has(id!);
  return kind === 'task' && projectStore.getState().selectedActivities.has(id!);
}

function toggle({ kind, id }: MspSheetRow): void {
  if (kind !== 'task' && kind !== 'wbs') return;
  const tasks = new Set(projectStore.getState().selectedActivities);
  const summaries = new Set(mspUiStore.getState().selWbs);
  const kindred = kind === 'task' ? tasks : summaries;
  const isAdded = !kindred.delete(id!);
  if (isAdded) kindred.add(id!);
  select(tasks, summaries, isAdded && kind === 'task' ? id! : undefined);
}
