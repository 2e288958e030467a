import { Trash2 } from 'lucide-react';
import { projectStore } from '../../state/project-store';
import type { Command } from '../command';
import { scheduleIfConfirmed } from '../questions';
import { focusedActivity } from './selection';

export const deleteActivity: Command = {
  label: 'Delete',
  icon: Trash2,
  enabled: ({ selectedActivity }) => selectedActivity !== null,
  action: 'Delete',
  run: async () => {
    const activity = focusedActivity();
    if (!activity) return;
    if (!(await scheduleIfConfirmed(`Delete ${activity.code} ${activity.name} and its relationships?`))) return;
    const { deleteActivity: remove, selectActivity } = projectStore.getState();
    remove(activity.id);
    selectActivity(null);
  },
};
