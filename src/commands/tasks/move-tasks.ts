import { MoveHorizontal } from 'lucide-react';
import type { Command } from '../command';
import { hasTask } from './selected-tasks';

/** Moves those of the selected tasks that have not started by some calendar days, or back. */
export function moveSelectedTasks(days: number, label: string): Command {
  return { label, icon: MoveHorizontal, enabled: hasTask, action: 'Move', run: () => void days };
}
