import { CircleCheckBig, Percent } from 'lucide-react';
import { formatDay } from '../../basics/dates';
import { counted } from '../../basics/texts';
import type { Activity } from '../../core/schedule/activity';
import { membersOf, openProjects, statusDateOf } from '../../core/schedule/own-project';
import { scheduleCalendarContext } from '../../core/tasks/dates/calendar-context';
import { doneTo } from '../../core/tasks/dates/task-dates';
import { projectStore } from '../../state/project-store';
import type { Command } from '../command';
import { setStatusText } from '../commit-schedule';
import { recordProgressToDataDate } from '../update-progress';
import { hasTask, neededTasks, patchTasks, type TaskChange } from './selected-tasks';

/** Each task is an undo step of its own, but for so many that they would push out all that was done before. */
const mostSteps = 20;

/** Sets the percent complete of the selected tasks. */
export function setSelectedPercent(percent: number): Command {
  const isSet = (task: Activity) => task.percentComplete === percent && (percent < 100 || task.status === 'complete');
  return {
    label: `${percent}%`,
    icon: Percent,
    enabled: hasTask,
    action: '% complete',
    run: () => {
      const ids = neededTasks();
      const { schedule } = projectStore.getState();
      if (!schedule || ids.length === 0) return;
      // All go by the project before the first of them, whose plan is worked out only once.
      const context = scheduleCalendarContext(schedule);
      const change: TaskChange = (task) => (isSet(task) ? {} : doneTo(task, percent, context));
      const steps = ids.length > mostSteps ? [ids] : ids.map((id) => [id]);
      const isTaken = steps.every((step) => patchTasks(step, 'Edit pct', change));
      if (isTaken) setStatusText(`${counted(ids.length, 'task')} set to ${percent}% complete.`);
    },
  };
}

/** Records the progress that the selected tasks should have at the status date. */
export const markOnTrack: Command = {
  label: 'Mark on Track',
  icon: CircleCheckBig,
  enabled: hasTask,
  action: 'Mark on track',
  run: () => {
    const ids = neededTasks();
    const { schedule } = projectStore.getState();
    if (!schedule || ids.length === 0) return;
    const concerned = openProjects(schedule, membersOf(schedule, ids));
    const dates = concerned.map(statusDateOf).filter((date) => date !== null);
    const [day, ...others] = new Set(dates.map((date) => formatDay(date)));
    if (day === undefined) {
      setStatusText('Set the status date first (Project › Status Date).');
      return;
    }
    const result = recordProgressToDataDate(ids, 'Mark on track');
    if (!result) return;
    const { started, finished } = result;
    const until = others.length > 0 ? 'the status dates of their projects' : day;
    setStatusText(`Marked on track to ${until}: ${started} started, ${finished} finished.`);
  },
};
