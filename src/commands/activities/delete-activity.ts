/*
 * Asks before deleting the focused activity with its relationships, adding to the question
 * whatever a trial deletion shows would be lost.
 */
import { Trash2 } from 'lucide-react';
import { deleteActivities } from '../../core/edits/activity-sets';
import { projectStore } from '../../state/project-store';
import { words } from '../../state/terms';
import type { Command } from '../command';
import { lostWork } from '../element-links/lost-work';
import { scheduleIfConfirmed } from '../questions';
import { focusedActivity } from './selection';

export const deleteActivity: Command = {
  label: 'Delete',
  icon: Trash2,
  enabled: ({ selectedActivity }) => selectedActivity !== null,
  action: 'Delete',
  run: async () => {
    const activity = focusedActivity();
    const { schedule } = projectStore.getState();
    if (!activity || !schedule) return;
    const question = `Delete ${activity.code} ${activity.name} and its ${words().relationship}s?`;
    // The trial result serves only for this comparison; the deletion itself goes through the store
    // below, once the answer is yes.
    const loss = lostWork(schedule, deleteActivities(schedule, [activity.id]));
    if (!(await scheduleIfConfirmed(question + loss))) return;
    const { deleteActivity: remove, selectActivity } = projectStore.getState();
    remove(activity.id);
    // Cleared last, so that the selection does not go on naming a removed activity.
    selectActivity(null);
  },
};
