/*
 * Collects the lines of the ribbon's drop-down menus, nearly all of them as constant arrays built
 * once when the module loads. The lines are commands, some made here by calling a factory with its
 * arguments, or the separator 'sep'. The outline menu is a function instead, because its lines
 * depend on whether a schedule is loaded.
 */
import { collapseToLevel, expandAllWbs } from '../../commands/activities/bands';
import { moveSelectedTasks } from '../../commands/tasks/move-tasks';
import { mspTables } from '../../core/tasks/sheet/tables';
import type { MenuLine } from '../../panes/command-menu';
import { projectStore } from '../../state/project-store';
import { openClearBaseline, openSetBaseline, openSort, openZoom } from '../dialogs/dialog-commands';
import {
  clearFilter,
  clearSortAndGroup,
  showTable,
  showTaskPath,
  showTimescale,
  showView,
  sortBy,
  zoomChartIn,
  zoomChartOut,
} from '../frame/view-commands';

/* The menus that buttons of the ribbon drop down. */

export const viewsMenu: readonly MenuLine[] = [
  showView('gantt'),
  showView('tracking'),
  showView('task-sheet'),
  showView('task-usage'),
  showView('network'),
  showView('calendar'),
  showView('team-planner'),
  showView('resource-sheet'),
  showView('resource-usage'),
];

export const otherViewsMenu: readonly MenuLine[] = [showView('tracking'), showView('task-sheet')];

/**
 * The amounts are in days, with seven to the week, so four weeks are 28; a negative amount moves
 * the tasks back.
 */
export const moveMenu: readonly MenuLine[] = [
  moveSelectedTasks(1, '1 Day'),
  moveSelectedTasks(7, '1 Week'),
  moveSelectedTasks(28, '4 Weeks'),
  'sep',
  moveSelectedTasks(-1, 'Back 1 Day'),
  moveSelectedTasks(-7, 'Back 1 Week'),
];

export const clearMenu: readonly MenuLine[] = [clearFilter, clearSortAndGroup];

export const sortMenu: readonly MenuLine[] = [
  sortBy('start'),
  sortBy('finish'),
  sortBy('priority', true),
  sortBy('cost', true),
  sortBy('id'),
  'sep',
  openSort,
];

/** Which levels of summary tasks are open. There are none without a project. */
export function outlineLevelMenu(): readonly MenuLine[] {
  if (!projectStore.getState().schedule) return [];
  // Level 1 to Level 5 are offered whatever the depth of the outline; the number in the caption is
  // the one passed to the command.
  return [
    ['All Subtasks', expandAllWbs],
    ...[1, 2, 3, 4, 5].map((level): MenuLine => [`Level ${level}`, collapseToLevel(level)]),
  ];
}

/**
 * The map call also hands showTable the index and the whole array, so an optional second parameter
 * added there would receive a number.
 */
export const tablesMenu: readonly MenuLine[] = mspTables.map(showTable);

/**
 * The second argument grows as the unit gets finer, from 0.4 for years up to 48 for hours.
 */
export const timescaleMenu: readonly MenuLine[] = [
  showTimescale('Years', 0.4),
  showTimescale('Quarters', 1),
  showTimescale('Months', 3),
  showTimescale('Thirds of Months', 6),
  showTimescale('Weeks', 12),
  showTimescale('Days', 24),
  showTimescale('Hours', 48),
];

export const zoomMenu: readonly MenuLine[] = [zoomChartIn, zoomChartOut, openZoom];

export const baselineMenu: readonly MenuLine[] = [openSetBaseline, openClearBaseline];

export const taskPathMenu: readonly MenuLine[] = [
  showTaskPath('Predecessors', 'predecessors'),
  showTaskPath('Driving Predecessors', 'driving'),
  showTaskPath('Successors', 'successors'),
  showTaskPath('Remove Highlighting', 'none'),
];
