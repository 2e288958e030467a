import type { Activity } from '../../../core/schedule/activity';
import type { Schedule } from '../../../core/schedule/schedule';
import type { TaskForm } from '../../../core/tasks/information/task-form';

/** What each page of the dialog is given: the form as it was changed so far, and the way to change it. */
export interface PageProps {
  schedule: Schedule;
  task: Activity;
  form: TaskForm;
  change: (fields: Partial<TaskForm>) => void;
}
