import type { Resource } from '../../core/schedule/resources';
import { resourceColumnsOf, resourceSheetColumns } from '../../core/tasks/resources/resource-columns';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { createStore } from '../../ui/create-store';
import { type CursorState, cellCursor } from '../sheet/cell-cursor';

export const resourceCellStore = createStore<CursorState>(() => ({ active: null, editing: null }));

/** How many rows below the last resource take the name of a new one. */
export const blankRows = 3;

const resources = (): readonly Resource[] => projectStore.getState().schedule?.resources ?? [];

/** The active cell of the resource sheet. */
export const resourceCursor = cellCursor({
  store: resourceCellStore,
  rows: resources,
  keyOf: ({ id }) => id,
  blankRows: () => blankRows,
  columns: () => {
    const { schedule } = projectStore.getState();
    return schedule ? resourceColumnsOf(schedule) : resourceSheetColumns;
  },
  selected: () => mspUiStore.getState().selRes,
  select: (position) => mspUiStore.setState({ selRes: resources()[position]?.id ?? null }),
  isTypable: (resource, { key, edit }) => (resource ? edit !== undefined : key === 'name'),
  refusal: (resource) =>
    resource ? 'Nothing can be typed into this column.' : 'Type the name of the new resource first.',
  fillsFirstBlankRow: true,
});

/** Forgets what an undo or another edit has taken away. */
export function forgetLostResources(): void {
  const { selRes } = mspUiStore.getState();
  if (selRes !== null && resourceCursor.positionOf(selRes) === undefined) mspUiStore.setState({ selRes: null });
  if (resourceCursor.position() === undefined) resourceCellStore.setState(resourceCellStore.getInitialState());
}

/** Leads to the first blank row, where the name of a new resource can be typed at once. */
export function goToNewResource(): void {
  resourceCursor.moveToRow(resources().length);
  resourceCursor.moveToColumn('name');
}
