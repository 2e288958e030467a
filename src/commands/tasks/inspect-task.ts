/*
 * Puts the start day of the focused task into the status line, with the reason that startReason
 * finds for it; the schedule is only read, so this adds no undo step.
 */
import { SearchCheck } from 'lucide-react';
import { formatDay } from '../../basics/dates';
import { startReason } from '../../core/tasks/dates/start-reason';
import { projectStore } from '../../state/project-store';
import { focusedActivity } from '../activities/selection';
import type { Command } from '../command';
import { setStatusText } from '../commit-schedule';
import { hasTask } from './selected-tasks';

/** Tells why the selected task starts when it does. */
export const inspectTask: Command = {
  label: 'Inspect Task',
  icon: SearchCheck,
  enabled: hasTask,
  action: 'Inspecting',
  run: () => {
    const { schedule } = projectStore.getState();
    const task = focusedActivity();
    // Without a project or a focused task, the status line keeps its text.
    if (!schedule || !task) return;
    const start = formatDay(task.start);
    setStatusText(`Task Inspector – ${task.name}: start ${start}. ${startReason(schedule, task)}`);
  },
};
