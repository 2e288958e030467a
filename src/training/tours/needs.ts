/*
 * Defines the conditions that tour steps depend on. Each need joins a test with a message and a
 * button whose action brings the condition about. The lists grow by spreading a more general one
 * in front: project, layout, window, pane, view, activity. That order matters, because later tests
 * and actions take the earlier ones as met, for instance when they use an activity without
 * checking that it exists. The tests read the stores or the page at the moment they are called.
 */
import { revealActivity } from '../../commands/activities/bands';
import { lossByLeaving } from '../../commands/files/replace-project';
import { showLayout } from '../../panes/layout-switch';
import type { LayoutMode } from '../../state/app-config';
import { autosaveStore } from '../../state/autosave-store';
import { mspUiStore } from '../../state/msp-ui-store';
import { p6LayoutStore } from '../../state/p6-layout-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { tableRows } from '../../state/table-rows';
import { trainingActions } from '../../state/training-store';
import { askBeforeLoss, askToConfirm } from '../../ui/dialogs/questions';
import { isSampleOpen, layoutModeLabels, type StepNeed, trainingSampleCode } from '../lesson';
import { clickTarget, findVisible, lowerPaneView, setFieldValue } from '../targets';
import { bottomViewChoice, dashboardButton, dashboardTemplate, inspector, timelineStrip } from './screen';

// What the steps of the tours need, in the order in which one leads to the next.

/** Opens the sample as it is by itself, whatever is open; tells whether the user agreed. */
export async function openSample(): Promise<boolean> {
  const project = projectStore.getState();
  const question = isSampleOpen(project)
    ? 'Open the sample project anew?'
    : 'Training uses the 220 kV GIS sample project. Open it now?';
  const loss = lossByLeaving();
  // A possible loss calls for the stronger question, with the loss spelled out below it; otherwise
  // a plain confirmation is enough.
  const ask = () => (loss ? askBeforeLoss(`${question}\n\n${loss}`) : askToConfirm(question));
  // With no project open, the left side is already false, so nothing is asked and the sample loads
  // straight away.
  if (project.schedule && !(await ask())) return false;
  trainingActions.actions?.loadSample();
  return true;
}

const anyProject: readonly StepNeed[] = [
  {
    // Unmet only when no schedule is open and the stored session on offer is one of the sample.
    // Without an offer, undefined differs from the code and the need is met. It stands before the
    // next need so that restoring is suggested ahead of a fresh copy.
    isMet: ({ s }) => s.schedule !== null || autosaveStore.getState().offer?.projectCode !== trainingSampleCode,
    missing: 'The sample is closed, but your last session with it can be restored.',
    button: 'Restore it',
    bring: () => clickTarget('.restore-banner .primary'),
  },
  {
    isMet: ({ s }) => s.schedule !== null,
    missing: 'No project is open.',
    button: 'Open the sample',
    bring: openSample,
  },
];

/** The open project in one of the layouts. */
export function inLayout(mode: LayoutMode): readonly StepNeed[] {
  const label = layoutModeLabels[mode];
  return [
    ...anyProject,
    {
      // Both parts are needed, since the reports can be in view while the mode is still that of a
      // layout.
      isMet: ({ s, cfg }) => cfg.mode === mode && s.view === 'workspace',
      missing: `This is about the ${label} layout.`,
      button: `Show ${label}`,
      bring: () => showLayout(mode),
    },
  ];
}

export const activitiesWindow: readonly StepNeed[] = [
  ...inLayout('p6'),
  {
    isMet: () => p6UiStore.getState().window === 'activities',
    missing: 'This is about the Activities window.',
    button: 'Show it',
    bring: () => p6UiStore.getState().show('activities'),
  },
];

/** The activity table with its chart. */
export const activityTable: readonly StepNeed[] = [
  ...activitiesWindow,
  {
    isMet: () => {
      const { showTable, showGantt, network, tsld } = p6LayoutStore.getState().layout;
      return showTable && showGantt && !network && !tsld;
    },
    missing: 'The activity table or its chart is hidden.',
    button: 'Show both',
    // Sets all four values that the test reads, so that one click is enough whichever of them was
    // wrong.
    bring: () => p6LayoutStore.getState().set({ showTable: true, showGantt: true, network: false, tsld: false }),
  },
];

export const bottomPaneOpen: readonly StepNeed[] = [
  ...activitiesWindow,
  {
    isMet: () => lowerPaneView() !== '',
    missing: 'The pane at the bottom is closed.',
    button: 'Open it',
    // Opens the pane on the details; if a step wants another view, the need that bottomView adds
    // then changes it.
    bring: () => p6LayoutStore.getState().set({ lower: 'details' }),
  },
];

/** The bottom pane with one of its views. */
export function bottomView(view: string, label: string): readonly StepNeed[] {
  return [
    ...bottomPaneOpen,
    {
      isMet: () => lowerPaneView() === view,
      missing: `The pane at the bottom shows something else than ${label}.`,
      button: 'Change it',
      // Works through the choice on the page rather than the store, and so comes after the need
      // for an open pane.
      bring: () => setFieldValue(bottomViewChoice, view),
    },
  ];
}

export const activityDetails = bottomView('details', 'Activity Details');

/** An activity of the sample. */
export function activity(code: string): StepNeed {
  return {
    isMet: ({ act }) => act(code) !== undefined,
    missing: `${code} is not in the open project.`,
    button: 'Open the sample',
    bring: openSample,
  };
}

/** The row of an activity, whether or not the table has been scrolled there. */
export function rowOf(code: string): readonly StepNeed[] {
  return [
    ...activityTable,
    activity(code),
    {
      // The exclamation mark is covered by the need before it, which makes sure that the activity
      // exists.
      isMet: ({ act }) => tableRows().rowOf(act(code)!.id) !== undefined,
      missing: `A filter, the find box or a closed band hides ${code}.`,
      button: 'Show it',
      bring: ({ act }) => {
        const { id } = act(code)!;
        // Tries the gentle way first, which leaves the user's filters as they are if it succeeds.
        if (revealActivity(id)) return true;
        projectStore.getState().setGanttFilter({ text: '', kind: 'all' });
        p6LayoutStore.getState().set({ filters: [] });
        // With the filters gone, the row may be there at once; if it is still missing, for example
        // in a closed band, revealing it is tried again.
        return tableRows().rowOf(id) !== undefined || revealActivity(id);
      },
    },
  ];
}

/** The details of an activity of the sample. */
export function detailsOf(code: string): readonly StepNeed[] {
  return [
    ...activityDetails,
    activity(code),
    {
      // Compares codes, while the selection below is made by id, so the activity is looked up
      // first.
      isMet: ({ sel }) => sel()?.code === code,
      missing: `${code} is no longer selected.`,
      button: 'Select it',
      bring: ({ act }) => projectStore.getState().selectActivity(act(code)!.id),
    },
  ];
}

export const timelineShown: readonly StepNeed[] = [
  ...inLayout('msp'),
  {
    isMet: () => findVisible(timelineStrip) !== undefined,
    missing: 'The timeline is hidden.',
    button: 'Show it',
    bring: () => mspUiStore.getState().set({ view: 'gantt', showTimeline: true }),
  },
];

export const reportsOpen: readonly StepNeed[] = [
  ...anyProject,
  {
    // Builds on an open project alone and asks for no layout, because the reports are a view of
    // their own.
    isMet: ({ s }) => s.view === 'dashboards',
    missing: 'This is about the reports.',
    button: 'Show them',
    bring: () => projectStore.getState().setView('dashboards'),
  },
];

/** A dashboard with a widget of some kind, such as the one that the lesson makes. */
export function dashboardWith(widget: string): readonly StepNeed[] {
  return [
    ...reportsOpen,
    {
      isMet: () => findVisible(widget) !== undefined,
      missing: 'The dashboard that this speaks of is not open. Choose it in the list, or make a new one.',
      button: 'Make one',
      // Makes a new dashboard from the template, which has to be on the page, so the reports must
      // be open by then.
      bring: () => clickTarget(dashboardTemplate),
    },
  ];
}

/** The same while it is customised. */
export function customising(widget: string): readonly StepNeed[] {
  return [
    ...dashboardWith(widget),
    {
      // Customise mode is recognised by its inspector, the same sign that the dashboard lesson
      // tests for.
      isMet: () => findVisible(inspector) !== undefined,
      missing: 'This needs Customise mode.',
      button: 'Customise',
      bring: () => clickTarget(dashboardButton('Customise')),
    },
  ];
}
