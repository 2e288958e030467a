/*
 * Lays out the ribbon as data: every tab is an array of captioned groups, and their items pair a
 * caption and an icon or tone with a command, a menu or a list. The commands come from other
 * modules; here they are only placed, and a few are copied with another enabled or checked test.
 * The arrays are built once, when the module loads, so whatever changes later is passed as a
 * function or read by the control itself. Items used in several places are constants above the
 * tabs, which must be set before the arrays that contain them.
 */
import {
  ArrowDownUp,
  CalendarRange,
  Eraser,
  ListTodo,
  ListTree,
  MoveHorizontal,
  Sheet,
  Table2,
  ZoomIn,
} from 'lucide-react';
import { focusedActivity } from '../../commands/activities/selection';
import { type Command, hasProject } from '../../commands/command';
import { assignBaseline } from '../../commands/files/assign-baseline';
import { exportCsv, exportMspdi } from '../../commands/files/export-schedule';
import { pushP6 } from '../../commands/files/push-progress';
import { importP6 } from '../../commands/files/stored-projects';
import { clearStatusDate, moveStatusDate } from '../../commands/move-data-date';
import { openReports } from '../../commands/reports';
import { schedule } from '../../commands/run-schedule';
import { copyTasks, cutTasks, pasteTasks } from '../../commands/tasks/clipboard';
import { insertMilestone, insertTask } from '../../commands/tasks/insert-and-delete';
import { inspectTask } from '../../commands/tasks/inspect-task';
import { linkSelection, unlinkSelection } from '../../commands/tasks/link-tasks';
import { indentSelection, insertSummaryForSelection, outdentSelection } from '../../commands/tasks/outline';
import { markOnTrack, setSelectedPercent } from '../../commands/tasks/progress';
import { clearLeveling, levelAllTasks, nextOverallocation } from '../../commands/tasks/project/leveling';
import { hasTask } from '../../commands/tasks/selected-tasks';
import { splitTask } from '../../commands/tasks/splits';
import { autoSchedule, manuallySchedule, respectLinks, toggleSelectedInactive } from '../../commands/tasks/task-modes';
import { toggleTimelineForSelection } from '../../commands/tasks/timeline';
import { shownStatusDate } from '../../core/edits/data-date';
import { DataDateControl } from '../../panes/data-date-control';
import * as dialog from '../dialogs/dialog-commands';
import type { RibbonTabId } from '../frame/frame-store';
import * as view from '../frame/view-commands';
import { printCurrentView } from '../printing/print-view';
import { insertColumn } from '../sheet/column-commands';
import {
  big,
  bigMenu,
  check,
  column,
  icon,
  menu,
  type RibbonButton,
  type RibbonGroup,
  row,
  small,
} from './ribbon-items';
import { barTextList, filterList, groupList, highlightList } from './ribbon-lists';
import * as menus from './ribbon-menus';

/**
 * These two can be made here although inMode stands at the end of the module, because function
 * declarations are hoisted. The same objects serve the big buttons and the Mode menu, so both
 * places show the same checked state.
 */
const manual = inMode('manual', manuallySchedule);
const auto = inMode('auto', autoSchedule);
/**
 * One command for the lower pane, used as a button on the Task and Resource tabs and as a check
 * box on the View tab. A change to it shows in all three.
 */
const taskForm = view.switchPane('Details', 'details');
/**
 * The same menu item stands on the View tab and on the Format tab.
 */
const tables = menu('Tables', { icon: Table2, enabled: view.hasSheet }, () => menus.tablesMenu, 'plan');

/**
 * The caption of the last button in the Schedule group is a function, since it depends on the
 * focused task: 'Activate' if that one is inactive, otherwise 'Inactivate', which is also what it
 * says when no task is focused. The Move and Mode menus need a task, while the Clear menu needs
 * only a project.
 */
const taskTab: readonly RibbonGroup[] = [
  {
    label: 'View',
    items: [bigMenu('Gantt Chart', 'gantt', { checked: view.hasSheet }, () => menus.viewsMenu)],
  },
  {
    label: 'Clipboard',
    items: [big('Paste', 'paste', pasteTasks), column(small('Cut', cutTasks), small('Copy', copyTasks))],
  },
  {
    label: 'Schedule',
    items: [
      column(
        row(...[0, 25, 50, 75, 100].map(percent)),
        row(
          icon('Outdent Task', outdentSelection, 'go'),
          icon('Indent Task', indentSelection, 'go'),
          icon('Link the Selected Tasks', linkSelection, 'plan'),
          icon('Unlink Tasks', unlinkSelection, 'stop'),
        ),
        small('Split Task', splitTask),
      ),
      column(
        small('Mark on Track', markOnTrack, 'go'),
        small('Respect Links', respectLinks, 'plan'),
        small(() => (focusedActivity()?.inactive ? 'Activate' : 'Inactivate'), toggleSelectedInactive, 'stop'),
      ),
    ],
  },
  {
    label: 'Tasks',
    items: [
      big('Manually Schedule', 'pinned', manual),
      big('Auto Schedule', 'linked', auto),
      column(
        small('Inspect', inspectTask, 'note'),
        menu('Move', { icon: MoveHorizontal, enabled: hasTask }, () => menus.moveMenu, 'plan'),
        menu('Mode', { icon: ListTodo, enabled: hasTask }, () => [manual, auto]),
      ),
    ],
  },
  {
    label: 'Insert',
    items: [
      big('Task', 'newTask', insertTask),
      column(
        small('Summary', insertSummaryForSelection, 'plan'),
        small('Milestone', insertMilestone, 'plan'),
        small('Recurring Task', dialog.openRecurringTask, 'go'),
      ),
    ],
  },
  {
    label: 'Properties',
    items: [
      big('Information', 'information', dialog.openTaskInformation),
      column(
        small('Notes', dialog.openTaskNotes, 'note'),
        small('Details', taskForm, 'plan'),
        small('Add to Timeline', toggleTimelineForSelection, 'go'),
      ),
    ],
  },
  {
    label: 'Editing',
    items: [
      column(
        small('Scroll to Task', view.scrollToTask, 'go'),
        small('Find', view.findTask, 'plan'),
        menu('Clear', { icon: Eraser, enabled: hasProject }, () => menus.clearMenu, 'stop'),
      ),
    ],
  },
];

/**
 * Assign Resources is a copy of the dialog's command with its own enabled test. The spread has to
 * come first, so that hasTask replaces any test the command brought along; the shared command
 * object itself stays as it was.
 */
const resourceTab: readonly RibbonGroup[] = [
  { label: 'View', items: [big('Team Planner', 'planner', view.showProjectView('team-planner'))] },
  {
    label: 'Assignments',
    items: [big('Assign Resources', 'assign', { ...dialog.openAssignResources, enabled: hasTask })],
  },
  { label: 'Insert', items: [big('Add Resources', 'newPerson', view.addResources)] },
  {
    label: 'Properties',
    items: [
      big('Information', 'information', dialog.openResourceOrTaskResources),
      column(small('Details', taskForm, 'plan')),
    ],
  },
  {
    label: 'Level',
    items: [
      big('Level All', 'level', levelAllTasks),
      column(
        small('Leveling Options', dialog.openLevelingOptions, 'plan'),
        small('Clear Leveling', clearLeveling, 'stop'),
        small('Next Overallocation', nextOverallocation, 'note'),
      ),
    ],
  },
];

/**
 * Dashboards, Resources and Costs differ in caption and icon only and run the same command. In
 * Progress is a change of the view instead.
 */
const reportTab: readonly RibbonGroup[] = [
  {
    label: 'View Reports',
    items: [
      big('Dashboards', 'dashboard', openReports),
      big('Resources', 'people', openReports),
      big('Costs', 'coins', openReports),
      big('In Progress', 'halfDone', view.showInProgress),
    ],
  },
  { label: 'Project', items: [big('Project Statistics', 'statistics', dialog.openProjectStatistics)] },
  {
    label: 'Export',
    items: [big('Visual Reports (CSV)', 'spreadsheet', exportCsv), column(small('Print', printCurrentView))],
  },
];

/**
 * Most items here run a command, but the status date is an item of kind 'part', which carries a
 * drawn element. That element is made once with the module, so the date cannot be handed to it as
 * a value: it gets the function shownStatusDate to find it, and separate callbacks to move and to
 * clear it. Assign Baseline from File is a copy of its command that is enabled only with a
 * project, in line with Set Baseline beside it.
 */
const projectTab: readonly RibbonGroup[] = [
  {
    label: 'Properties',
    items: [
      big('Project Information', 'project', dialog.openProjectInformation),
      big('Change Working Time', 'workingTime', dialog.openWorkingTime),
      column(
        small('Custom Fields', dialog.openCustomFields, 'go'),
        small('Options', dialog.openProjectOptions, 'plan'),
      ),
    ],
  },
  {
    label: 'Schedule',
    items: [
      big('Calculate Project', 'calculator', schedule),
      bigMenu('Set Baseline', 'baseline', { enabled: hasProject }, () => menus.baselineMenu),
      column(
        small('Move Project', dialog.openMoveProject, 'plan'),
        small('Assign Baseline from File', { ...assignBaseline, enabled: hasProject }, 'note'),
      ),
    ],
  },
  {
    label: 'Status',
    items: [
      {
        kind: 'part',
        content: (
          <DataDateControl
            label="Status Date"
            dateOf={shownStatusDate}
            onMove={moveStatusDate}
            onClear={clearStatusDate}
          />
        ),
      },
      big('Update Project', 'update', dialog.openUpdateProject),
    ],
  },
  {
    label: 'Data',
    items: [
      big('Import from P6', 'fromP6', importP6),
      big('Update P6', 'toP6', pushP6),
      column(small('Save as MS Project XML', exportMspdi, 'go')),
    ],
  },
];

/**
 * Most menus wrap a constant array in a function, whereas Outline passes outlineLevelMenu itself,
 * so that its lines are worked out when the menu asks for them. The three lists in the Data group
 * read and write the interface store. Selected Tasks runs the same command as Scroll to Task on
 * the Task tab.
 */
const viewTab: readonly RibbonGroup[] = [
  {
    label: 'Task Views',
    items: [
      big('Gantt Chart', 'gantt', view.showView('gantt')),
      big('Task Usage', 'usage', view.showProjectView('task-usage')),
      column(
        small('Network Diagram', view.showProjectView('network'), 'plan'),
        small('Calendar', view.showProjectView('calendar'), 'go'),
        menu('Other Views', { icon: Sheet }, () => menus.otherViewsMenu, 'plan'),
      ),
    ],
  },
  {
    label: 'Resource Views',
    items: [
      big('Team Planner', 'planner', view.showProjectView('team-planner')),
      column(
        small('Resource Usage', view.showProjectView('resource-usage'), 'go'),
        small('Resource Sheet', view.showProjectView('resource-sheet'), 'plan'),
        small('Resource Graph', view.showProjectView('resource-graph'), 'plan'),
      ),
    ],
  },
  {
    label: 'Data',
    items: [
      column(
        menu('Sort', { icon: ArrowDownUp, enabled: view.hasSheet }, () => menus.sortMenu, 'plan'),
        menu('Outline', { icon: ListTree, enabled: view.hasSheet }, menus.outlineLevelMenu, 'go'),
        tables,
      ),
      column(highlightList, filterList, groupList),
    ],
  },
  {
    label: 'Zoom',
    items: [
      column(
        menu('Timescale', { icon: CalendarRange, enabled: view.canZoom }, () => menus.timescaleMenu, 'plan'),
        menu('Zoom', { icon: ZoomIn, enabled: view.canZoom }, () => menus.zoomMenu, 'plan'),
      ),
      big('Entire Project', 'entire', view.showEntireProject),
      big('Selected Tasks', 'selected', view.scrollToTask),
    ],
  },
  {
    label: 'Split View',
    items: [column(check(view.switchPane('Timeline', 'showTimeline')), check(taskForm))],
  },
];

/**
 * The second argument of switchFormat is the name of the setting that the check box turns on or
 * off, so it must match that name exactly, while the caption is free to change. The choice of bar
 * text is no switch but one of several values, and therefore a list.
 */
const formatTab: readonly RibbonGroup[] = [
  {
    label: 'Columns',
    items: [big('Insert Column', 'newColumn', insertColumn), column(tables)],
  },
  {
    label: 'Format',
    items: [
      big('Bar Styles', 'barStyles', dialog.openBarStyles),
      column(small('Text Styles', dialog.openTextStyles, 'note')),
    ],
  },
  {
    label: 'Bar Styles',
    items: [
      column(
        check(view.switchFormat('Critical Tasks', 'criticalTasks')),
        check(view.switchFormat('Slack', 'slack')),
        check(view.switchFormat('Late Tasks', 'lateTasks')),
      ),
      column(
        check(view.switchFormat('Baseline', 'baseline')),
        check(view.switchFormat('Link Lines', 'linkLines')),
        check(view.switchFormat('Gridlines', 'gridlines')),
      ),
    ],
  },
  {
    label: 'Task Path',
    items: [bigMenu('Task Path', 'path', { checked: view.hasTaskPath }, () => menus.taskPathMenu)],
  },
  { label: 'Bar Text', items: [column(barTextList)] },
  {
    label: 'Show/Hide',
    items: [
      column(
        check(view.switchFormat('Outline Number', 'outlineNumber')),
        check(view.switchFormat('Project Summary Task', 'projectSummary')),
        check(view.switchFormat('Summary Tasks', 'summaryTasks')),
      ),
    ],
  },
];

/**
 * What the ribbon needs to draw a tab.
 */
export interface RibbonTab {
  id: RibbonTabId;
  /**
   * Names the toolbar for assistive technology and is the React key of its strip, so two tabs must
   * not share a label.
   */
  label: string;
  /**
   * The labels of the groups serve as React keys, so they must differ within one tab. The same
   * label on two tabs does no harm: View, Insert and Properties each occur more than once.
   */
  groups: readonly RibbonGroup[];
}

/**
 * The Format tab is kept out of this array, because these tabs do not depend on the task sheet
 * being shown.
 */
export const ribbonTabs: readonly RibbonTab[] = [
  { id: 'task', label: 'Task', groups: taskTab },
  { id: 'resource', label: 'Resource', groups: resourceTab },
  { id: 'report', label: 'Report', groups: reportTab },
  { id: 'project', label: 'Project', groups: projectTab },
  { id: 'view', label: 'View', groups: viewTab },
];

/** Stands beside the others while the task sheet is shown. */
export const formatRibbonTab: RibbonTab = { id: 'format', label: 'Format', groups: formatTab };

/** The command that gives the selected tasks a mode, on while the first of them has it. */
function inMode(mode: 'manual' | 'auto', command: Command): Command {
  // Without a focused task this is false, and so it is for a task whose mode is anything but
  // 'manual', including one with no mode set. Such a task therefore counts as automatically
  // scheduled.
  const isManual = () => focusedActivity()?.taskMode === 'manual';
  // The test for null keeps both commands unchecked when no task is focused. Without it,
  // isManual() would be false, the comparison for 'auto' would read false === false, and Auto
  // Schedule would appear to be on. With a manual task, the comparison is true === true for
  // 'manual' and true === false for 'auto', so exactly one of the two is on.
  return { ...command, checked: () => focusedActivity() !== null && isManual() === (mode === 'manual') };
}

/**
 * One of the small progress buttons: percent(25) is captioned '25%' and sets the selected tasks to
 * 25. The array of shares in the Schedule group decides which buttons there are.
 */
function percent(share: number): RibbonButton {
  return { kind: 'button', size: 'percent', label: `${share}%`, command: setSelectedPercent(share) };
}
