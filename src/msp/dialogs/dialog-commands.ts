/*
 * Builds commands that open the layout's dialogs. Running one hands a dialog key, and for some a
 * tab, to `mspUiStore`; the dialog is drawn from that state, not from here. The constants are made
 * while the module loads by `opening` and `ofProject`, which can stand below them because function
 * declarations are hoisted. What differs between commands is mostly the `enabled` test: an open
 * project, a task, or tasks that can be worked on.
 */
import {
  ArrowDownUp,
  CalendarClock,
  CalendarCog,
  ChartBar,
  FileChartColumn,
  FileCog,
  Flag,
  FlagOff,
  Gauge,
  Info,
  ListPlus,
  MoveHorizontal,
  Repeat,
  Settings2,
  StickyNote,
  TypeOutline,
  UserRoundPlus,
  ZoomIn,
} from 'lucide-react';
import { type Command, hasProject } from '../../commands/command';
import { canAddTasks, canWorkOnTasks, hasTask } from '../../commands/tasks/selected-tasks';
import { type MspDialogKey, mspUiStore } from '../../state/msp-ui-store';

export const openTaskInformation = opening('taskInfo', {
  label: 'Information…',
  icon: Info,
  keys: ['Shift+F2'],
  enabled: hasTask,
});

/**
 * Opens the same dialog as `openTaskInformation`, but on its `notes` tab and without a shortcut.
 */
export const openTaskNotes = opening('taskInfo', { label: 'Notes…', icon: StickyNote, enabled: hasTask }, 'notes');

/** The information of the selected resource in the resource sheet; elsewhere the resources of the selected task. */
export const openResourceOrTaskResources: Command = {
  label: 'Information…',
  icon: Info,
  // In the resource sheet an open project is enough, even when there are no tasks to work on. In
  // other views the second half is false, so the tasks alone decide.
  enabled: (project) => canWorkOnTasks(project) || (hasProject(project) && isResourceSheet()),
  action: 'Opening the dialog',
  // The view is asked for again at each run, and before anything else: in the resource sheet the
  // resource dialog opens even if a task is selected too.
  run: () => {
    const { open } = mspUiStore.getState();
    if (isResourceSheet()) open('resourceInfo');
    else open('taskInfo', 'resources');
  },
};

function isResourceSheet(): boolean {
  return mspUiStore.getState().view === 'resource-sheet';
}

/**
 * Has no `enabled` test, unlike its neighbours: the options dialog also has a form for the case
 * that no project is open.
 */
export const openProjectOptions = opening('options', { label: 'Project Options…', icon: Settings2 });

export const openAssignResources = opening('assignResources', {
  label: 'Assign Resources…',
  icon: UserRoundPlus,
  keys: ['Alt+F10'],
  inFields: 'always',
  enabled: canWorkOnTasks,
});

export const openProjectInformation = ofProject('projectInfo', 'Project Information…', FileCog);
export const openProjectStatistics = ofProject('statistics', 'Project Statistics…', FileChartColumn);
export const openWorkingTime = ofProject('workingTime', 'Change Working Time…', CalendarCog);
export const openCustomFields = ofProject('customFields', 'Custom Fields…', ListPlus);
export const openSetBaseline = ofProject('setBaseline', 'Set Baseline…', Flag);
export const openClearBaseline = ofProject('clearBaseline', 'Clear Baseline…', FlagOff);
export const openMoveProject = ofProject('moveProject', 'Move Project…', MoveHorizontal);
export const openUpdateProject = ofProject('updateProject', 'Update Project…', CalendarClock);
export const openLevelingOptions = ofProject('levelOptions', 'Leveling Options…', Gauge);
export const openRecurringTask = opening('recurring', {
  label: 'Recurring Task…',
  icon: Repeat,
  enabled: canAddTasks,
});
export const openZoom = ofProject('timescale', 'Zoom…', ZoomIn);
export const openSort = ofProject('sort', 'Sort By…', ArrowDownUp);
/**
 * Bar styles and text styles share the dialog key `barStyles`; the tab alone tells the two
 * commands apart.
 */
export const openBarStyles = ofProject('barStyles', 'Bar Styles…', ChartBar, 'bars');
export const openTextStyles = ofProject('barStyles', 'Text Styles…', TypeOutline, 'text');

/**
 * For dialogs that need a project but no selection. Commands that depend on tasks call `opening`
 * themselves with their own test.
 */
function ofProject(dialog: MspDialogKey, label: string, icon: Command['icon'], tab?: string): Command {
  return opening(dialog, { label, icon, enabled: hasProject }, tab);
}

/** The command that opens a dialog of this layout, on a given tab. */
function opening(dialog: MspDialogKey, face: Omit<Command, 'action' | 'run'>, tab?: string): Command {
  // The store is read inside `run`, so the command works on the state at that moment. Without a
  // tab, `undefined` is passed on.
  return { ...face, action: 'Opening the dialog', run: () => mspUiStore.getState().open(dialog, tab) };
}
