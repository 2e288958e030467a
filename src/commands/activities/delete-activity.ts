import { Trash2 } from 'lucide-react';
import { findActivity } from '../../core/schedule/lookups';
import { projectStore } from '../../state/project-store';
import type { Command } from '../command';
import { scheduleIfConfirmed } from './selection';

export const deleteActivity: Command = {
  label: 'Delete',
  icon: Trash2,
  enabled: ({ selectedActivity }) => selectedActivity !== null,
  action: 'Delete',
  run: async () => {
    const { schedule, selectedActivity, deleteActivity: remove, selectActivity } = projectStore.getState();
    const activity = schedule && selectedActivity !== null && findActivity(schedule.activities, selectedActivity);
    if (!activity) return;
    if (!(await scheduleIfConfirmed(`Delete ${activity.code} ${activity.name} and its relationships?`))) return;
    remove(activity.id);
    selectActivity(null);
  },
};
