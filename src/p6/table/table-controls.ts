import { type KeyboardEvent, type RefObject, useEffect, useLayoutEffect, useMemo } from 'react';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { tableRows } from '../../state/table-rows';
import { takeFreeFocus } from '../../ui/focus';
import type { SyncedPanes } from '../../ui/rows/synced-panes';
import { type RowActions, rowElementId } from './row-view';
import { handleTableKeys } from './table-keys';
import { showRowMenu } from './table-menus';
import { tableSelection } from './table-selection';
import { type TableViewport, tableViewport } from './table-viewport';

/** How a table answers mouse and keys. */
interface TableControls {
  actions: RowActions;
  viewport: TableViewport;
  onKeyDown: (event: KeyboardEvent) => void;
  /** After an edit: the table has the keys again, and shows the focus row. */
  backToTable: () => void;
}

/** The controls of a table, the same for as long as it is shown. It takes the focus when nothing else has it. */
export function useTableControls(root: RefObject<HTMLElement | null>, panes: SyncedPanes): TableControls {
  const layout = p6LayoutStore.useValue((state) => state.layout);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the column or pane that had the focus may have been hidden
  useLayoutEffect(() => {
    takeFreeFocus(root.current);
  }, [root, layout]);

  return useMemo(() => {
    const selection = tableSelection();
    const viewport = tableViewport(panes);
    return {
      actions: {
        select: selection.press,
        showMenu: (event, activityId) => {
          event.preventDefault();
          showRowMenu({ x: event.clientX, y: event.clientY }, activityId);
        },
      },
      viewport,
      onKeyDown: (event) => handleTableKeys(event, selection, viewport),
      backToTable: () => {
        root.current?.focus({ preventScroll: true });
        viewport.showFocusRow();
      },
    };
  }, [root, panes]);
}

/**
 * Brings the focus row into view whenever it is another or the filters change, and names it to assistive technology.
 * This draws nothing; it is a component so that the table around it is not drawn again for a new selection.
 */
export function FocusRowFollower({ root, viewport }: { root: RefObject<HTMLElement | null>; viewport: TableViewport }) {
  const id = projectStore.useValue(({ selectedActivity }) => selectedActivity);
  useEffect(() => {
    const table = root.current!;
    if (id === null) return table.removeAttribute('aria-activedescendant');
    table.setAttribute('aria-activedescendant', rowElementId(id));
    // A row that is being pressed must stay under the pointer, for the second click or the drag of its bar.
    if (!table.matches(':active') && tableRows().rowOf(id) !== undefined) viewport.showFocusRow(1);
  }, [id, root, viewport]);

  // Whoever has found an activity and then clears the find box, or chooses another filter, is not to lose it again.
  const isFinding = projectStore.useValue(({ ganttFilter }) => ganttFilter.text !== '');
  const quickFilter = projectStore.useValue(({ ganttFilter }) => ganttFilter.kind);
  const filters = p6LayoutStore.useValue(({ layout }) => layout.filters);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the filters decide where the row lies
  useEffect(() => viewport.showFocusRow(), [isFinding, quickFilter, filters, viewport]);
  return null;
}
