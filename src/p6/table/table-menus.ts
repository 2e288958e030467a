/*
 * Puts together the menus for an activity row, a band and a column header, and hands each to
 * showCommands with the point to open at. The row menu mostly strings together commands defined
 * elsewhere that act on the project's selection. The header menu changes the layout: its own
 * entries come from small factories that turn a function of the current layout into a command,
 * which writes the result to p6LayoutStore. The layout is read when such a command runs, not when
 * the menu opens, so entries kept as module constants work on the layout of that moment.
 */
import {
  ArrowDownWideNarrow,
  ArrowUpNarrowWide,
  ChevronDown,
  ChevronUp,
  EyeOff,
  Group,
  Link,
  ListPlus,
  type LucideIcon,
  MoveHorizontal,
  TextCursorInput,
} from 'lucide-react';
import type { MouseEvent } from 'react';
import { addNewActivity, deleteSelected, dissolveSelected } from '../../commands/activities/add-and-delete';
import { collapseAllWbs, expandAllWbs } from '../../commands/activities/bands';
import { fillDown } from '../../commands/activities/cells';
import { copyActivities, cutActivities, pasteActivities, pasteSheetCells } from '../../commands/activities/clipboard';
import { linkSelected, unlinkSelected } from '../../commands/activities/relationships';
import { hasSelection, selectAllVisible } from '../../commands/activities/selection';
import type { Command } from '../../commands/command';
import { schedule } from '../../commands/run-schedule';
import { type ColumnIds, hasId } from '../../core/fields/column';
import type { P6Layout } from '../../core/layouts/layout';
import { type ShownColumn, withColumnTitle } from '../../core/layouts/layout-columns';
import { relationshipTypes } from '../../core/schedule/activity';
import { menuItems, showCommands } from '../../panes/command-menu';
import { isDisplayWindow } from '../../platform/address';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { projectStore } from '../../state/project-store';
import { selectedInTableOrder, visibleColumns } from '../../state/table-rows';
import { askForText } from '../../ui/dialogs/questions';
import type { Point } from '../../ui/menus/menu-list';
import {
  openBarOptions,
  openCodeAssignment,
  openColumns,
  openFilters,
  openGroupAndSort,
  openPredecessors,
  openRenumbering,
  openResourceAssignment,
  openSuccessors,
  openTimescale,
} from '../dialog-commands';

/** Opens the menu of an activity's row, which acts on the selection; an activity outside it is selected first. */
export function showRowMenu(at: Point, activityId: string): void {
  const { selectedActivities, selectActivity } = projectStore.getState();
  if (!selectedActivities.has(activityId)) selectActivity(activityId);
  // Counted after the selection above and from the store afresh, since selectedActivities still
  // holds the set from before. A count of 3 gives the label "Delete 3 Activities", a count of 1
  // plain "Delete".
  const count = selectedInTableOrder().length;
  // One entry for each relationship type. They are built at any count, but attached below only
  // from two activities on, because a link needs two ends; with fewer, the entry is disabled and
  // has no submenu.
  const links = menuItems(relationshipTypes.map((type) => [`Link ${type}`, linkSelected(type)] as const));
  // The spread copies replace enabled for this menu only; the shared dialog commands stay as they
  // are.
  const assigning = menuItems([
    // Of several activities, the dialogs take the first; their titles name it.
    ['Predecessors…', { ...openPredecessors, enabled: hasSelection }],
    ['Successors…', { ...openSuccessors, enabled: hasSelection }],
    ['Resources…', openResourceAssignment],
    ['Activity Codes…', openCodeAssignment],
  ]);
  // A pair gives a command its label in this menu, a bare command goes in as it is, and 'sep'
  // draws a dividing line.
  showCommands(at, [
    ['Add Activity', addNewActivity],
    [count === 1 ? 'Delete' : `Delete ${count} Activities`, deleteSelected],
    'sep',
    ['Cut', cutActivities],
    ['Copy', copyActivities],
    ['Paste', pasteActivities],
    pasteSheetCells,
    'sep',
    ['Dissolve', dissolveSelected],
    openRenumbering,
    { label: 'Link Activities', icon: Link, disabled: count < 2, ...(count >= 2 && { sub: links }) },
    ['Unlink Activities', unlinkSelected],
    fillDown,
    'sep',
    { label: 'Assign', icon: ListPlus, sub: assigning },
    ['Select All', selectAllVisible],
    'sep',
    ...arrangingCommands(),
    expandAllWbs,
    collapseAllWbs,
    'sep',
    ['Schedule…', schedule],
  ]);
}

/** Opens the menu of a band, in the table or the chart. */
export function showBandMenu(event: MouseEvent, bandId: string): void {
  // Holds back the browser's default response, which for a right click is its own menu.
  event.preventDefault();
  const { collapsedWbs, toggleWbs } = projectStore.getState();
  // Read once at opening: label and icon tell what toggleWbs will do to the band as it stood then.
  const isClosed = collapsedWbs.has(bandId);
  showCommands({ x: event.clientX, y: event.clientY }, [
    {
      label: isClosed ? 'Expand' : 'Collapse',
      icon: isClosed ? ChevronDown : ChevronUp,
      onClick: () => toggleWbs(bandId),
    },
    expandAllWbs,
    collapseAllWbs,
    'sep',
    ...arrangingCommands(),
  ]);
}

/** Opens the menu of a column's header, which changes the current layout. */
export function showHeaderMenu(at: Point, column: ShownColumn): void {
  // Sorting from here replaces the whole sort list with this one column, so earlier secondary sort
  // fields go. Grouping likewise overwrites groupBy, where 'none' means no bands.
  const { id, label } = column;
  showCommands(at, [
    changing('Sort Ascending', ArrowUpNarrowWide, () => ({ sort: [{ field: id, desc: false }] })),
    changing('Sort Descending', ArrowDownWideNarrow, () => ({ sort: [{ field: id, desc: true }] })),
    // For the WBS column, that is the next entry.
    ...(id === 'wbs' ? [] : [grouping(`Group by ${label}`, column)]),
    grouping('Group by WBS', { id: 'wbs' }),
    flipWbsPaths,
    grouping('No Grouping', { id: 'none' }),
    'sep',
    {
      ...changing(`Hide ${label}`, EyeOff, ({ columns }) => ({
        columns: columns.filter((one) => !hasId(column, one.id)),
      })),
      // One column has to stay: with two visible the entry is enabled, with one it is not.
      enabled: () => visibleColumns().length > 1,
    },
    renaming(column),
    openColumns,
    openGroupAndSort,
    openFilters,
    adjustColumnWidths,
  ]);
}

function arrangingCommands(): Command[] {
  // A display window has no other menu.
  const inDisplay = isDisplayWindow() ? [openTimescale] : [];
  // Shared by the row menu and the band menu; the header menu lists its own choice of these. The
  // kind of window is asked at each opening.
  return [openColumns, openFilters, openGroupAndSort, openBarOptions, ...inDisplay];
}

const currentLayout = () => p6LayoutStore.getState().layout;
const action = 'Changing the layout';

/**
 * The change gets the whole layout but returns just the fields to replace, and only those go to
 * the store's set.
 */
function changing(label: string, icon: LucideIcon, change: (layout: P6Layout) => Partial<P6Layout>): Command {
  return { label, icon, action, run: () => p6LayoutStore.getState().set(change(currentLayout())) };
}

/**
 * Takes no more than the ids of a column, so 'wbs' and 'none' can be passed without a shown column
 * behind them.
 */
function grouping(label: string, column: ColumnIds): Command {
  return {
    ...changing(label, Group, () => ({ groupBy: column.id })),
    checked: () => hasId(column, currentLayout().groupBy),
  };
}

const flipWbsPaths: Command = {
  ...changing('Show WBS Path in Bands', Group, ({ wbsPathLabels }) => ({ wbsPathLabels: !wbsPathLabels })),
  // A layout without this setting counts as off: the entry is unticked, and the first run turns
  // undefined into true.
  checked: () => currentLayout().wbsPathLabels === true,
};

const adjustColumnWidths = changing('Adjust Column Widths', MoveHorizontal, ({ columns }) => ({
  columns: columns.map(({ id }) => ({ id })),
}));

function renaming(column: ShownColumn): Command {
  const run = async () => {
    const title = await askForText(`Column title for ${column.label} (empty restores it):`, column.title);
    // Null means no answer, so the layout stays untouched. An empty string is an answer and goes
    // on to withColumnTitle.
    if (title === null) return;
    // The columns are read only after the dialog has closed, so a change made to them in the
    // meantime is not overwritten with an older list.
    p6LayoutStore.getState().set({ columns: withColumnTitle(currentLayout().columns, column, title) });
  };
  return { label: 'Rename Column Title…', icon: TextCursorInput, action, run };
}
