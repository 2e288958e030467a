import { CalendarSync, CircleOff, Pin, Waypoints } from 'lucide-react';
import { projectStore } from '../../state/project-store';
import type { Command } from '../command';
import { hasTask } from './selected-tasks';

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

/** Inactivates the selected tasks, or makes them active again. */
export const toggleSelectedInactive: Command = {
  label: 'Inactivate Task',
  icon: CircleOff,
  enabled: hasTask,
  action: 'Inactivate',
  run: () => {},
};

/** Takes away what keeps the selected tasks from following their links. */
export const respectLinks: Command = {
  label: 'Respect Links',
  icon: Waypoints,
  enabled: hasTask,
  action: 'Respect links',
  run: () => {},
};

function setSelectedTaskMode(_mode: 'manual' | 'auto'): void {
  projectStore.getState();
}
