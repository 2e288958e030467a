import type { LayoutMode } from '../../state/app-config';

/** What to do about a readiness check that fails, with the commands that the layout in use has for it. */
export function fixOf(check: string, layout: LayoutMode): string {
  return fixes[layout][check] ?? commonFixes[check];
}

const thenChoose = "then choose it in the dashboard's Baseline step.";

const commonFixes: Record<string, string> = {
  baselineAge: 'Pick an earlier baseline.',
  costs: 'Assign resources with prices, add expenses in the P6 layout, or import a cost-loaded XER.',
};

const fixes: Record<LayoutMode, Record<string, string>> = {
  p6: {
    baseline: `Project › Assign Baselines (or Maintain Baselines to store one), ${thenChoose}`,
    dataDate: 'Set the data date in Schedule (F9).',
    scheduled: 'Run Schedule (F9).',
    progress: 'Tools › Update Progress, or enter actuals, then Schedule (F9).',
    logic: 'Tools › Check Schedule lists them.',
  },
  msp: {
    baseline: `Project › Set Baseline (or Assign Baseline from File), ${thenChoose}`,
    dataDate: 'Set it in Project › Status Date.',
    scheduled: 'Project › Calculate Project (F9).',
    progress: 'Project › Update Project, or enter actuals, then Project › Calculate Project (F9).',
    logic: 'The columns Predecessors and Successors show them: Format › Insert Column.',
  },
  '4d': {
    baseline: `File › Assign baseline from file, ${thenChoose}`,
    dataDate: 'File › Import schedule brings one along. To set it by hand, change to the P6 layout.',
    scheduled: 'Press Reschedule (F9).',
    progress: 'Enter actual dates in the Task tab, then press Reschedule (F9).',
    logic: 'Add what they lack in the Task tab. To have them listed, change to the P6 layout: Tools › Check Schedule.',
  },
};

/** Where more baselines are stored. */
export const baselineStores: Record<LayoutMode, string> = {
  p6: 'with Project › Maintain Baselines',
  msp: 'with Project › Set Baseline',
  '4d': 'with Project › Maintain Baselines of the P6 layout',
};
