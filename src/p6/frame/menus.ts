/*
 * Sets out the menu bar: which commands stand in which menu, in what order and under what wording.
 * A line is a command, a pair of a label and a command, or 'sep'. Every menu is a function, and
 * `p6Menus` calls it anew each time the lines are asked for, so whatever depends on state, such as
 * the undo label, is read at that moment. Commands that concern activities pass through two
 * wrappers: `leadingToActivities` brings their window forward before running them, and
 * `onlyInActivities` turns them off while another window is in front.
 */
import { addNewActivity, deleteSelected, dissolveSelected } from '../../commands/activities/add-and-delete';
import { collapseAllWbs, collapseToLevel, expandAllWbs } from '../../commands/activities/bands';
import { fillDown } from '../../commands/activities/cells';
import { copyActivities, cutActivities, pasteActivities, pasteSheetCells } from '../../commands/activities/clipboard';
import { moveBarEarlier, moveBarLater } from '../../commands/activities/drag-bars';
import { estimateProgress, recalculateCosts, removeProgressOfSelected } from '../../commands/activities/progress';
import { linkSelected, unlinkSelected } from '../../commands/activities/relationships';
import { selectAllVisible } from '../../commands/activities/selection';
import { type Command, hasProject } from '../../commands/command';
import { openDisplays } from '../../commands/displays';
import { assignBaseline } from '../../commands/files/assign-baseline';
import { exportCsv, exportMspdi, exportXer } from '../../commands/files/export-schedule';
import { exportLayoutToExcel } from '../../commands/files/export-to-excel';
import { importSchedule } from '../../commands/files/import-schedule';
import { newProject } from '../../commands/files/new-project';
import { openProjectFile, saveProjectFile } from '../../commands/files/project-file';
import { pushP6 } from '../../commands/files/push-progress';
import { sampleCommand } from '../../commands/files/samples';
import { importP6, openProjectList, saveAsNew, saveProject } from '../../commands/files/stored-projects';
import { help } from '../../commands/help';
import { redo, undo } from '../../commands/history';
import { openReports } from '../../commands/reports';
import { openSettings } from '../../commands/settings';
import { openTraining } from '../../commands/training';
import { sampleOrder } from '../../interchange/samples/registry';
import { type MenuLine, menuItems } from '../../panes/command-menu';
import { projectStore } from '../../state/project-store';
import type { TitledMenu } from '../../ui/menus/menu';
import { bottomPaneViews } from '../bottom/bottom-views';
import * as dialogs from '../dialog-commands';
import { printLayout } from '../printing/print-layout';
import { find } from './find';
import { leadingToActivities, onlyInActivities } from './in-activities';
import { publishLayoutHtml } from './publish-layout';
import { openDataSettings, openMailSettings, openP6Settings, openUserSettings } from './settings-commands';
import * as view from './view-commands';
import { showWindow } from './windows';

/**
 * A pair gives a command the wording of this menu and leaves the command itself unchanged, so
 * other places can label it differently. The samples at the end follow `sampleOrder`, one line for
 * each entry.
 */
const fileMenu = (): MenuLine[] => [
  ['New…', newProject],
  ['Open…', openProjectList],
  ['Commit Changes', saveProject],
  ['Save as New Project', saveAsNew],
  'sep',
  dialogs.openPageSetup,
  printLayout,
  publishLayoutHtml,
  dialogs.openPublishWebSite,
  'sep',
  ['Import…', importSchedule],
  ['Import from P6 Connection…', importP6],
  ['Export… (XER)', exportXer],
  ['Export… (Microsoft Project XML)', exportMspdi],
  exportLayoutToExcel,
  dialogs.openExcelImport,
  ['Export to CSV', exportCsv],
  'sep',
  ['Open Project File…', openProjectFile],
  ['Save Project File', saveProjectFile],
  'sep',
  ...sampleOrder.map(sampleCommand),
];

/**
 * Undo names the last entry of `past` and Redo the first of `future`, the steps nearest to the
 * present. A last step labelled 'Paste' gives 'Undo Paste'; with no step, `trim` removes the
 * trailing blank and leaves 'Undo'. Commands that change the selection at once are wrapped in
 * `onlyInActivities`, since from another window the user could not see what they would hit. Copy
 * is not wrapped that way: chosen elsewhere, it brings the activities forward and then copies.
 */
const editMenu = (): MenuLine[] => [
  [`Undo ${projectStore.getState().past.at(-1)?.label ?? ''}`.trim(), undo],
  [`Redo ${projectStore.getState().future[0]?.label ?? ''}`.trim(), redo],
  'sep',
  ...linesOfActivities([
    onlyInActivities(cutActivities),
    copyActivities,
    ...[pasteActivities, pasteSheetCells].map(onlyInActivities),
    'sep',
    addNewActivity,
    ...[deleteSelected, dissolveSelected].map(onlyInActivities),
    dialogs.openRenumbering,
    ...[linkSelected('FS'), unlinkSelected, fillDown].map(onlyInActivities),
    selectAllVisible,
    'sep',
    dialogs.openPredecessors,
    dialogs.openSuccessors,
    dialogs.openResourceAssignment,
    dialogs.openRoleAssignment,
    dialogs.openCodeAssignment,
    'sep',
    ...[moveBarEarlier, moveBarLater].map(onlyInActivities),
  ]),
  'sep',
  find,
  dialogs.openSpelling,
  dialogs.openPreferences,
  ['Interface Settings…', openSettings],
];

/**
 * Chosen from another window, a view that is already on is only brought into sight; running its
 * command could switch it off. The second layouts line is a copy of the same command with another
 * label, so both open the same dialog. `openDisplays` can be absent, and its separator then goes
 * with it. It stands outside `linesOfActivities`, so choosing it does not change the window.
 */
const viewMenu = (): MenuLine[] => [
  ...linesOfActivities([
    dialogs.openLayouts,
    { ...dialogs.openLayouts, label: 'Layout: Save As…' },
    'sep',
    view.showTable,
    view.showGantt,
    view.showNetwork,
    view.showLogicDiagram,
    ...bottomPaneViews.filter(({ isProfile }) => !isProfile).map(view.showingOnBottom),
    'sep',
    dialogs.openColumns,
    dialogs.openFilters,
    dialogs.openGroupAndSort,
    dialogs.openBarOptions,
    dialogs.openTimescale,
    'sep',
    expandAllWbs,
    collapseAllWbs,
    ...[1, 2, 3].map(collapseToLevel),
    'sep',
    view.zoomIn,
    view.zoomOut,
    view.fitTimescale,
    view.goToSelected,
    view.spotlight,
    view.showBaselineBars,
    view.showProgressLine,
  ]),
  ...(openDisplays ? ['sep' as const, openDisplays] : []),
];

/** Lines that bring the activities to the front first. */
function linesOfActivities(lines: readonly (Command | 'sep')[]): MenuLine[] {
  // Only `run` is replaced by the wrapper. The `enabled` test set by `onlyInActivities` therefore
  // survives and keeps such a line off in other windows, instead of leading there.
  return lines.map((line) => (line === 'sep' ? line : leadingToActivities(line)));
}

/**
 * The spread puts `hasProject` in place of the baseline command's own `enabled` test for this line
 * alone; the shared command object is not changed.
 */
const projectMenu = (): MenuLine[] => [
  dialogs.openSchedule,
  dialogs.openScheduleOptions,
  dialogs.openLeveling,
  dialogs.openScheduleCheck,
  'sep',
  dialogs.openBaselines,
  ['Assign Baselines… (from XER / XML)', { ...assignBaseline, enabled: hasProject }],
  'sep',
  dialogs.openProjectDetails,
  dialogs.openBudgets,
  ['Send Progress to P6', pushP6],
  'sep',
  openReports,
];

/**
 * These lines are not wrapped, so choosing one does not first bring the activities forward. The
 * `showWindow` lines change the window themselves.
 */
const enterpriseMenu = (): MenuLine[] => [
  showWindow('projects'),
  dialogs.openEps,
  dialogs.openPortfolios,
  dialogs.openCapacityPlanning,
  'sep',
  showWindow('resources'),
  dialogs.openRoles,
  dialogs.openResourceRates,
  dialogs.openShifts,
  dialogs.openCurves,
  dialogs.openCostAccounts,
  dialogs.openObs,
  dialogs.openRiskMatrix,
  dialogs.openCalendars,
  dialogs.openActivityCodes,
  dialogs.openProjectCodes,
  dialogs.openResourceCodes,
  dialogs.openExpenseCategories,
  dialogs.openUserFields,
  openP6Settings,
];

/**
 * Progress commands need only `onlyInActivities` here: they are enabled just while the activities
 * are in front, so there is nowhere to lead first. Several lines repeat commands of other menus,
 * and a change to such a command shows in each of them.
 */
const toolsMenu = (): MenuLine[] => [
  dialogs.openGlobalChange,
  dialogs.openProgressUpdate,
  ['Publish › Project Web Site…', dialogs.openPublishWebSite],
  dialogs.openTopDownEstimation,
  ...[estimateProgress, removeProgressOfSelected].map(onlyInActivities),
  dialogs.openPeriodPerformance,
  recalculateCosts,
  dialogs.openScheduleCheck,
  dialogs.openClaimDigger,
  dialogs.openScheduleLog,
  dialogs.openSpelling,
  'sep',
  ['Reports', openReports],
  ['Scheduled Emails', openReports],
];

/**
 * Preferences runs the same `openSettings` command as Interface Settings in the Edit menu; just
 * the label differs.
 */
const adminMenu = (): MenuLine[] => [
  openUserSettings,
  openDataSettings,
  openMailSettings,
  'sep',
  dialogs.openFinancialPeriods,
  ['Preferences…', openSettings],
];

const helpMenu = (): MenuLine[] => [openTraining, help];

/** The menu bar. */
export const p6Menus: readonly TitledMenu[] = Object.entries({
  File: fileMenu,
  Edit: editMenu,
  View: viewMenu,
  Project: projectMenu,
  Enterprise: enterpriseMenu,
  Tools: toolsMenu,
  Admin: adminMenu,
  Help: helpMenu,
}).map(([title, lines]) => [title, () => menuItems(lines())]);
