import { MoveHorizontal } from 'lucide-react';
import { counted } from '../../basics/texts';
import { movedByDays } from '../../core/tasks/dates/task-moves';
import type { Command } from '../command';
import { hasTask, patchSelectedTasks } from './selected-tasks';

/** Moves those of the selected tasks that have not started by some calendar days, or back. */
export function moveSelectedTasks(days: number, label: string): Command {
  const step = `Move ${days < 0 ? 'back' : 'forward'} ${counted(Math.abs(days), 'day')}`;
  return {
    label,
    icon: MoveHorizontal,
    enabled: hasTask,
    action: 'Move',
    run: () => patchSelectedTasks(step, (task, context) => movedByDays(task, days, context)),
  };
}
