/*
 * Defines the commands that open the dialogs, each with its label, icon and the condition under
 * which it can be used. Four small builders stack the conditions: none, an open project, a
 * selection of activities, exactly one activity. Running a command normally puts the dialog's id
 * into the UI store, from which the dialog host draws it. Commands that need keys or another way
 * of opening spread a builder's result and override parts of it.
 */
import {
  Archive,
  ArrowLeftToLine,
  ArrowRightToLine,
  BriefcaseBusiness,
  CalendarCheck,
  CalendarClock,
  CalendarDays,
  CalendarRange,
  ChartColumnBig,
  ChartGantt,
  ChartSpline,
  CircleDollarSign,
  ClipboardCheck,
  Clock,
  Columns3,
  FastForward,
  FileCog,
  FileSpreadsheet,
  FileText,
  FolderCog,
  FolderTree,
  Funnel,
  GitCompare,
  Globe,
  Grid3x3,
  Group,
  HardHat,
  Landmark,
  LayoutTemplate,
  ListOrdered,
  type LucideIcon,
  Milestone,
  Network,
  Receipt,
  Replace,
  Scale,
  SlidersHorizontal,
  SpellCheck,
  Split,
  Tag,
  Tags,
  TextCursorInput,
  UserCog,
  UserPlus,
  Wallet,
} from 'lucide-react';
import { hasSelection, onSelection } from '../commands/activities/selection';
import { type Command, hasProject } from '../commands/command';
import { type P6DialogId, p6UiStore } from '../state/p6-ui-store';
import { openBudgetsDialog } from './budgets/open-budgets-dialog';

/**
 * The store is asked when the command runs, not when it is defined. The id is typed as P6DialogId,
 * the same type that keys the host's table, so an id without a dialog does not compile.
 */
function opening(dialog: P6DialogId, label: string, icon: LucideIcon): Command {
  return { label, icon, action: 'Opening the dialog', run: () => p6UiStore.getState().open(dialog) };
}

/**
 * Takes the same arguments as opening and follows it if they change; only the condition is added.
 */
function inProject(...dialog: Parameters<typeof opening>): Command {
  return { ...opening(...dialog), enabled: hasProject };
}

function forSelected(...dialog: Parameters<typeof opening>): Command {
  // Kept in a variable because its run is wrapped below and not simply replaced.
  const command = opening(...dialog);
  return {
    ...command,
    run: onSelection(command.run),
    enabled: hasSelection,
    // Without a schedule the result is falsy and no text, so a planner with no project open is not
    // told to select activities.
    hint: ({ schedule }) => schedule && 'Select the activities first.',
  };
}

/**
 * Narrows forSelected and keeps its wrapped run; just the condition and the hint are replaced.
 */
function forOneSelected(...dialog: Parameters<typeof opening>): Command {
  return {
    ...forSelected(...dialog),
    // Both 0 and 2 selected activities disable the command, since the links are assigned to a
    // single one.
    enabled: ({ selectedActivities }) => selectedActivities.size === 1,
    hint: ({ schedule }) => schedule && 'Select the one activity that the links belong to.',
  };
}

/**
 * The commands from here to the preferences set no condition, and the host draws their dialogs
 * without OfProject, so they do not depend on an open project.
 */
export const openLayouts = opening('layouts', 'Layout: Open…', LayoutTemplate);
export const openColumns = opening('columns', 'Columns…', Columns3);
export const openFilters = opening('filters', 'Filters…', Funnel);
export const openGroupAndSort = opening('groupSort', 'Group and Sort…', Group);
export const openBarOptions = opening('bars', 'Bar Chart Options…', ChartGantt);
export const openTimescale = opening('timescale', 'Timescale…', CalendarRange);
export const openPreferences = opening('preferences', 'User Preferences…', UserCog);

/**
 * These also work with no project open, as their dialogs are drawn without one.
 */
export const openEps = opening('eps', 'Enterprise Project Structure…', Network);
export const openPortfolios = opening('portfolios', 'Project Portfolios…', BriefcaseBusiness);
export const openCapacityPlanning = opening('capacity', 'Capacity Planning…', ChartColumnBig);

/**
 * Needs a project here, although the host draws its dialog directly, next to those of the layout.
 */
export const openPageSetup = inProject('pageSetup', 'Page Setup…', FileCog);

/**
 * Built on opening, with the project condition set by hand beside the keys. It has takesTyping,
 * which the leveling command below does not.
 */
export const openSchedule: Command = {
  ...opening('scheduleRun', 'Schedule…', CalendarClock),
  keys: ['F9'],
  inFields: 'always',
  takesTyping: true,
  enabled: hasProject,
};

export const openScheduleOptions = inProject('scheduleOptions', 'Schedule Options…', SlidersHorizontal);

export const openScheduleLog = inProject('scheduleLog', 'Schedule Log…', FileText);

/**
 * Has the same condition and field setting as the schedule command, under a key of its own.
 */
export const openLeveling: Command = {
  ...opening('level', 'Level Resources…', Scale),
  keys: ['F10'],
  inFields: 'always',
  enabled: hasProject,
};

export const openSpelling = inProject('spelling', 'Spell Check…', SpellCheck);

export const openPublishWebSite = inProject('publishSite', 'Publish Project Web Site…', Globe);

export const openClaimDigger = inProject('claimDigger', 'Claim Digger (compare schedules)…', GitCompare);

export const openProjectDetails = inProject('projectInfo', 'Project Details…', FolderCog);
export const openBaselines = inProject('baselines', 'Maintain Baselines…', Milestone);
export const openScheduleCheck = inProject('checkSchedule', 'Check Schedule…', ClipboardCheck);
export const openProgressUpdate = inProject('updateProgress', 'Update Progress…', FastForward);
export const openGlobalChange = inProject('globalChange', 'Global Change…', Replace);

/**
 * Accepts any number of selected activities from one up; the two link commands that follow need
 * exactly one.
 */
export const openRenumbering = forSelected('renumber', 'Renumber Activity IDs…', ListOrdered);
export const openPredecessors = forOneSelected('assignPred', 'Assign Predecessors…', ArrowLeftToLine);
export const openSuccessors = forOneSelected('assignSucc', 'Assign Successors…', ArrowRightToLine);
export const openResourceAssignment = forSelected('assignRes', 'Assign Resources…', UserPlus);
export const openRoleAssignment = forSelected('assignRole', 'Assign Roles…', HardHat);
export const openCodeAssignment = forSelected('assignCode', 'Assign Activity Codes…', Tag);

export const openCalendars = inProject('calendars', 'Calendars…', CalendarDays);
export const openActivityCodes = inProject('activityCodes', 'Activity Codes…', Tags);
/**
 * Has no project condition, unlike the other code commands: its dialog also edits the types stored
 * outside the schedule and skips the commit when none is open.
 */
export const openProjectCodes = opening('projectCodes', 'Project Codes…', Tags);
export const openResourceCodes = inProject('resourceCodes', 'Resource Codes…', Tags);
export const openUserFields = inProject('udfs', 'User Defined Fields…', TextCursorInput);
export const openRoles = inProject('roles', 'Roles…', HardHat);
export const openResourceRates = inProject('resourceRates', 'Resource Rates and Shifts…', CircleDollarSign);
export const openShifts = inProject('shifts', 'Resource Shifts…', Clock);
export const openCurves = inProject('curves', 'Resource Curves…', ChartSpline);

/**
 * The spread has to come first, so that the run below replaces the one that would only put the id
 * into the store. The project condition and the label stay.
 */
export const openBudgets: Command = {
  ...inProject('budgets', 'Budgets…', Wallet),
  run: () => openBudgetsDialog(null),
};
/**
 * From here to the end each command needs a project, and the host wraps each of their dialogs in
 * OfProject.
 */
export const openTopDownEstimation = inProject('topDown', 'Top-Down Estimation…', Split);
export const openPeriodPerformance = inProject('periods', 'Store Period Performance…', Archive);
export const openFinancialPeriods = inProject('financialPeriods', 'Financial Period Calendar…', CalendarCheck);
export const openCostAccounts = inProject('costAccounts', 'Cost Accounts…', Landmark);
export const openExpenseCategories = inProject('expenseCategories', 'Expense Categories…', Receipt);
export const openObs = inProject('obs', 'OBS…', FolderTree);
export const openRiskMatrix = inProject('riskMatrix', 'Risk Scoring Matrix…', Grid3x3);

export const openExcelImport = inProject('excelImport', 'Import from Excel…', FileSpreadsheet);
