import { ListChecks } from 'lucide-react';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { selectedInTableOrder, shownActivities } from '../../state/table-rows';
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
