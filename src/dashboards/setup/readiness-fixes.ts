/*
 * Holds the advice for readiness checks that fail, worded for each layout. fixOf picks an entry,
 * and Advice in the readiness list shows its place as a button if the entry has a function and the
 * project is the open one, otherwise as plain text. Those functions open a dialog of the layout,
 * run a command or turn to the task tab. The baseline step takes its words about storing more
 * baselines from here too.
 */
import { runCommand } from '../../commands/command';
import { schedule } from '../../commands/run-schedule';
import { setBaseline } from '../../commands/set-baseline';
import type { LayoutMode } from '../../state/app-config';
import { mspUiStore } from '../../state/msp-ui-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';

/** What to do about a readiness check that fails: where the layout in use has it, what else there is to say, and what leads there. */
type Fix = readonly [place: string, rest: string, open?: () => void];

/**
 * The entry of the layout goes first: "scheduled" is found there, while "costs" is in no layout
 * and comes from commonFixes. Each check needs an entry in one of the two, because Advice takes
 * the result apart at once.
 */
export function fixOf(check: string, layout: LayoutMode): Fix {
  return fixes[layout][check] ?? commonFixes[check];
}

// The dialogs of a layout open over the reports.
const { open: openP6 } = p6UiStore.getState();
/**
 * Both functions are taken once, when this module loads, and not looked up again at each click.
 */
const { open: openMsp } = mspUiStore.getState();
const runSchedule = () => void runCommand(schedule);
const openTaskTab = () => projectStore.setState({ leftTab: 'activity', view: 'workspace' });

/**
 * None of these has a function, so they are shown as plain text in each layout.
 */
const commonFixes: Record<string, Fix> = {
  baselineAge: ['Pick an earlier baseline.', ''],
  baselineGaps: ['Keep this baseline: a new one would wipe out the delay so far.', ' What it lacks shows no variance.'],
  costs: ['Assign resources with prices, add expenses in the P6 layout, or import a cost-loaded XER.', ''],
};

/**
 * The second text follows the first without a gap, so it brings its own space or punctuation:
 * "Tools › Check Schedule" and " lists them." The type demands a table for each layout, but not an
 * entry for each check.
 */
const fixes: Record<LayoutMode, Record<string, Fix>> = {
  p6: {
    baseline: [
      'Project › Maintain Baselines',
      ' keeps the plan as one. Project › Assign Baselines takes one from a file.',
      () => openP6('baselines'),
    ],
    dataDate: ['Set the data date in Schedule (F9)', '.', () => openP6('scheduleRun')],
    scheduled: ['Run Schedule (F9)', '.', runSchedule],
    progress: ['Tools › Update Progress', ', or enter actuals, then Schedule (F9).', () => openP6('updateProgress')],
    logic: ['Tools › Check Schedule', ' lists them.', () => openP6('checkSchedule')],
  },
  msp: {
    baseline: [
      'Project › Set Baseline',
      ' keeps the plan as one. Project › Assign Baseline from File takes one from a file.',
      () => openMsp('setBaseline'),
    ],
    dataDate: ['Set it in Project › Project Information', '.', () => openMsp('projectInfo')],
    scheduled: ['Project › Calculate Project (F9)', '.', runSchedule],
    progress: [
      'Project › Update Project',
      ', or enter actuals, then Project › Calculate Project (F9).',
      () => openMsp('updateProject'),
    ],
    logic: ['The columns Predecessors and Successors show them: Format › Insert Column.', ''],
  },
  '4d': {
    baseline: [
      'File › Set baseline',
      ' keeps the plan as one. File › Assign baseline from file takes one from a file.',
      () => void runCommand(setBaseline),
    ],
    dataDate: ['Set it at the right end of the status line.', ''],
    scheduled: ['Press Reschedule (F9)', '.', runSchedule],
    progress: ['Enter actual dates in the Task tab', ', then press Reschedule (F9).', openTaskTab],
    logic: [
      'Add what they lack in the Task tab',
      '. To have them listed, change to the P6 layout: Tools › Check Schedule.',
      openTaskTab,
    ],
  },
};

/** Where more baselines are stored. */
export const baselineStores: Record<LayoutMode, string> = {
  p6: 'with Project › Maintain Baselines',
  msp: 'with Project › Set Baseline',
  '4d': 'with Project › Maintain Baselines of the P6 layout',
};
