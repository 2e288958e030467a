import { ListChecks } from 'lucide-react';
import { counted } from '../../basics/texts';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { selectedInTableOrder, shownActivities } from '../../state/table-rows';
import { askForText, askToConfirm } from '../../ui/dialogs/questions';
import { type Command, hasProject } from '../command';

export const selectAllVisible: Command = {
  label: 'Select All',
  icon: ListChecks,
  keys: ['Ctrl+A'],
  enabled: hasProject,
  action: 'Selecting',
  run: () => {
    const ids = shownActivities();
    projectStore.getState().setActivitySelection(new Set(ids), ids[0] ?? null);
  },
};

/** The rule of all commands that act on the selected activities. */
export function hasSelection({ selectedActivities }: ProjectStoreState): boolean {
  return selectedActivities.size > 0;
}

/** The rule of a command that needs two activities or more, with what it says to somebody who has fewer. */
export function needingTwo(hint: string): Pick<Command, 'enabled' | 'hint'> {
  return {
    enabled: ({ selectedActivities }) => selectedActivities.size > 1,
    hint: ({ schedule }) => schedule && hint,
  };
}

/** Makes what a command runs of something done to the open project and its selection in table order. */
export function onSelection(act: (schedule: Schedule, ids: string[]) => void | Promise<void>): Command['run'] {
  return () => {
    const { schedule } = projectStore.getState();
    return schedule ? act(schedule, selectedInTableOrder()) : undefined;
  };
}

/** The activity whose row has the focus. */
export function focusedActivity(): Activity | null {
  const { schedule, selectedActivity } = projectStore.getState();
  return (schedule && selectedActivity !== null && findActivity(schedule.activities, selectedActivity)) || null;
}

/**
 * Asks before an edit, and gives the project as it is after a yes: it may have been scheduled meanwhile. Null after a
 * no, and when another project has been opened, in which the same ids mean other activities.
 */
export async function scheduleIfConfirmed(question: string): Promise<Schedule | null> {
  return (await isConfirmed(question)) ? projectStore.getState().schedule : null;
}

/** The same for what can be edited without a project. */
export async function isConfirmed(question: string): Promise<boolean> {
  const askedIn = projectStore.getState().opened;
  return (await askToConfirm(question)) && projectStore.getState().opened === askedIn;
}

/** Asks for the name of something new in the open project. Null without one, and when another project has been opened. */
export async function askForName(question: string, proposal?: string): Promise<string | null> {
  const askedIn = projectStore.getState().opened;
  const name = (await askForText(question, proposal))?.trim();
  return name && projectStore.getState().opened === askedIn ? name : null;
}

/** "1 activity", "3 activities". */
export function activityCount(count: number): string {
  return counted(count, 'activity', 'activities');
}
