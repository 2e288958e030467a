import { BetweenVerticalStart, Columns3, EyeOff } from 'lucide-react';
import { type Command, hasProject } from '../../commands/command';
import { fieldToday } from '../../core/schedule/field-names';
import { mspTables } from '../../core/tasks/sheet/tables';
import { type MspUiState, mspUiStore } from '../../state/msp-ui-store';
import { showsSheet } from '../../state/msp-views';
import { projectStore } from '../../state/project-store';
import { keepingFocus } from '../../ui/focus';
import { sheetStore } from './sheet-store';

/* Which columns the current table shows. */

const action = 'Changing the columns';

/** Offers the columns that can be added. */
export const insertColumn: Command = {
  label: 'Insert Column',
  icon: BetweenVerticalStart,
  enabled: (project) => hasProject(project) && showsSheet(mspUiStore.getState()),
  action,
  run: () => sheetStore.setState({ isAddingColumn: true }),
};

/** The command that hides a column; one that was added is taken off. */
export function hideColumn(key: string): Command {
  return {
    label: 'Hide Column',
    icon: EyeOff,
    enabled: () => key !== 'name',
    action,
    // The focus may be on the title of the column.
    run: () =>
      keepingFocus(() =>
        changeColumns(({ hidden, extra }) => ({ hidden: [...without(hidden, key), key], extra: without(extra, key) })),
      ),
  };
}

export const showAllColumns: Command = {
  label: 'Show All Columns',
  icon: Columns3,
  enabled: () => columnsOf(mspUiStore.getState()).hidden.length > 0,
  action,
  run: () => changeColumns(({ extra }) => ({ hidden: [], extra })),
};

/** Shows a column, unless it is there under a former name; one that the table does not have itself stands after the others. */
export function showColumn(key: string): void {
  const { table } = mspUiStore.getState();
  const isOwn = mspTables.some(({ id, cols }) => id === table && cols.includes(key));
  changeColumns(({ hidden, extra }) => ({
    hidden: without(hidden, key),
    extra: isOwn || without(extra, key).length < extra.length ? extra : [...extra, key],
  }));
}

/** What differs from the columns that the table has by itself, by their keys. */
interface ChangedColumns {
  hidden: string[];
  extra: string[];
}

function columnsOf({ table, hiddenCols, extraCols }: MspUiState): ChangedColumns {
  return { hidden: hiddenCols[table] ?? [], extra: extraCols[table] ?? [] };
}

function changeColumns(change: (columns: ChangedColumns) => ChangedColumns): void {
  mspUiStore.setState((state) => {
    const { hidden, extra } = change(columnsOf(state));
    const { table, hiddenCols, extraCols } = state;
    return {
      hiddenCols: { ...hiddenCols, [table]: hidden },
      extraCols: { ...extraCols, [table]: extra },
    };
  });
}

/** The keys without one column, under whatever names it is among them. */
function without(keys: string[], gone: string): string[] {
  const { schedule } = projectStore.getState();
  return keys.filter((key) => fieldToday(schedule, key) !== fieldToday(schedule, gone));
}
