import { CircleCheckBig, Percent } from 'lucide-react';
import type { Command } from '../command';
import { hasTask } from './selected-tasks';

/** Sets the percent complete of the selected tasks. */
export function setSelectedPercent(percent: number): Command {
  return { label: `${percent}%`, icon: Percent, enabled: hasTask, action: '% complete', run: () => {} };
}

/** Records the progress that the selected tasks should have at the status date. */
export const markOnTrack: Command = {
  label: 'Mark on Track',
  icon: CircleCheckBig,
  enabled: hasTask,
  action: 'Mark on track',
  run: () => {},
};
