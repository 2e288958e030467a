import { mapActivities, withPatch } from '../../core/edits/change-activities';
import type { Activity, ActivityPatch } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';
import { type ScheduleCalendarContext, scheduleCalendarContext } from '../../core/tasks/dates/calendar-context';
import { mspUiStore } from '../../state/msp-ui-store';
import { hasTasksInSight, showsNewTasks } from '../../state/msp-views';
import { type ProjectStoreState, projectStore } from '../../state/project-store';
import { selectedTasksInRowOrder } from '../../state/task-selection';
import { commitSchedule, setStatusText } from '../commit-schedule';

/** The rule of all commands that work on tasks: what nobody sees, a view of resources must not change. */
export function canWorkOnTasks({ schedule }: ProjectStoreState): boolean {
  return schedule !== null && hasTasksInSight(mspUiStore.getState());
}

/** The same for those that add tasks: nobody has work on them yet, and so a view of that would not show them. */
export function canAddTasks({ schedule }: ProjectStoreState): boolean {
  return schedule !== null && showsNewTasks(mspUiStore.getState());
}

/** The same for those that need a selected one. */
export function hasTask(project: ProjectStoreState): boolean {
  return canWorkOnTasks(project) && project.selectedActivity !== null;
}

/** The selected tasks in row order. Without one, the status line asks for it. */
export function neededTasks(): string[] {
  const ids = selectedTasksInRowOrder();
  if (projectStore.getState().schedule && ids.length === 0) setStatusText('Select a task first.');
  return ids;
}

/** What a command changes in a task; fields that it does not name stay. */
export type TaskChange = (task: Activity, context: ScheduleCalendarContext) => ActivityPatch;

/** Changes all selected tasks as one undo step. */
export function patchSelectedTasks(label: string, change: TaskChange): void {
  const ids = neededTasks();
  if (ids.length > 0) patchTasks(ids, label, change);
}

/** The same for other tasks. Tells whether the change was taken. */
export function patchTasks(ids: readonly string[], label: string, change: TaskChange): boolean {
  return commitSchedule((schedule) => withTasksChanged(schedule, new Set(ids), change), label);
}

function withTasksChanged(schedule: Schedule, ids: ReadonlySet<string>, change: TaskChange): Schedule {
  const context = scheduleCalendarContext(schedule);
  return mapActivities(schedule, (task) => (ids.has(task.id) ? withPatch(task, change(task, context)) : task));
}
