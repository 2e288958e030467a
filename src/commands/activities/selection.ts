import { ListChecks } from 'lucide-react';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { selectedInTableOrder, shownActivities } from '../../state/table-rows';
import { type Command, hasProject } from '../command';
import { setStatusText } from '../commit-schedule';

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

type Act = (schedule: Schedule, ids: string[]) => void | Promise<void>;

/** What a command runs that needs two activities or more, with what it says to somebody who has fewer. */
export function onTwoOrMore(hint: string, act: Act): Pick<Command, 'enabled' | 'hint' | 'run'> {
  return {
    enabled: ({ selectedActivities }) => selectedActivities.size > 1,
    hint: ({ schedule }) => schedule && hint,
    run: onSelection((schedule, ids) => (ids.length > 1 ? act(schedule, ids) : setStatusText(hint))),
  };
}

/**
 * Makes what a command runs of something done to the open project and to the selected activities that can be seen, in table
 * order. When all of them are hidden, it says so instead.
 */
export function onSelection(act: Act): Command['run'] {
  return () => {
    const { schedule, selectedActivities } = projectStore.getState();
    if (!schedule) return;
    const ids = selectedInTableOrder();
    if (ids.length === 0 && selectedActivities.size > 0) sayHidden();
    else return act(schedule, ids);
  };
}

/** Says why what is selected was left alone. */
export function sayHidden(): void {
  setStatusText('Nothing was done: the current filter or grouping hides what is selected.');
}

/** The activity whose row has the focus. */
export function focusedActivity(): Activity | null {
  const { schedule, selectedActivity } = projectStore.getState();
  return (schedule && selectedActivity !== null && findActivity(schedule.activities, selectedActivity)) || null;
}
