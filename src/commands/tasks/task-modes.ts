import { CalendarSync, CircleOff, Pin, Waypoints } from 'lucide-react';
import { findActivity } from '../../core/schedule/lookups';
import { projectStore } from '../../state/project-store';
import { selectedTasksInRowOrder } from '../../state/task-selection';
import type { Command } from '../command';
import { hasTask, patchSelectedTasks } from './selected-tasks';

export const manuallySchedule: Command = {
  label: 'Manually Schedule',
  icon: Pin,
  enabled: hasTask,
  action: 'Manually schedule',
  run: () => setSelectedTaskMode('manual'),
};

export const autoSchedule: Command = {
  label: 'Auto Schedule',
  icon: CalendarSync,
  enabled: hasTask,
  action: 'Auto schedule',
  run: () => setSelectedTaskMode('auto'),
};

/** Inactivates the selected tasks, or makes them active again when the first of them is inactive. */
export const toggleSelectedInactive: Command = {
  label: 'Inactivate Task',
  icon: CircleOff,
  enabled: hasTask,
  action: 'Inactivate',
  run: () => {
    const { schedule } = projectStore.getState();
    const [first] = selectedTasksInRowOrder();
    const isInactive = schedule && first && findActivity(schedule.activities, first)?.inactive;
    patchSelectedTasks(isInactive ? 'Activate' : 'Inactivate', () => ({ inactive: isInactive ? undefined : true }));
  },
};

/** Takes away what keeps the selected tasks from following their links. */
export const respectLinks: Command = {
  label: 'Respect Links',
  icon: Waypoints,
  enabled: hasTask,
  action: 'Respect links',
  run: () =>
    patchSelectedTasks('Respect links', ({ taskMode, constraint }) => {
      if (taskMode === 'manual') return { taskMode: 'auto', constraint: null };
      return constraint?.type === 'start-on-or-after' ? { constraint: null } : {};
    }),
};

function setSelectedTaskMode(mode: 'manual' | 'auto'): void {
  const label = mode === 'manual' ? 'Manually schedule' : 'Auto schedule';
  // Without a mode of its own, a task is scheduled automatically.
  patchSelectedTasks(label, ({ taskMode = 'auto' }) => (taskMode === mode ? {} : { taskMode: mode }));
}
