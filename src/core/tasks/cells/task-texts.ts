import { inPlaceOf } from '../../../basics/lists';
import type { Activity } from '../../schedule/activity';
import type { Schedule } from '../../schedule/schedule';
import type { MspColumn } from '../sheet/records';
import { applyTaskCellEdit, repeatsTaskCell } from './cell-edits';
import { applyTaskField, repeatsTaskField } from './custom-field';

/** What a text in a cell of a task makes of the project, as `applyTaskCellEdit` does, also in that of a custom field. */
export function withTaskText(
  schedule: Schedule,
  taskId: string,
  { edit, udf }: MspColumn,
  text: string,
  before: Schedule,
): Schedule {
  if (udf !== undefined) return applyTaskField(schedule, taskId, udf, text);
  return edit === undefined ? schedule : applyTaskCellEdit(schedule, taskId, edit, text, before);
}

/** Whether a text from a spreadsheet only repeats what stands in the cell. A date is also given as it is typed here. */
export function repeatsTaskText(
  schedule: Schedule,
  task: Activity,
  { edit, udf }: MspColumn,
  text: string,
  date: string,
): boolean {
  try {
    if (udf !== undefined) return repeatsTaskField(schedule, task, udf, date);
    return edit !== undefined && repeatsTaskCell(schedule, task, edit, text, date);
  } catch {
    return false;
  }
}

/**
 * What edits of one column make of a project. Each copies the list that it changes, which is long in a large project, so they
 * are given only the tasks that they are about. Only lists of links need the others.
 */
export function withTasksEdited(
  schedule: Schedule,
  ids: ReadonlySet<string>,
  key: MspColumn['edit'],
  edit: (schedule: Schedule) => Schedule,
): Schedule {
  if (key === 'pred') return edit(schedule);
  const activities = schedule.activities.filter(({ id }) => ids.has(id));
  const assignments = schedule.assignments.filter(({ activityId }) => ids.has(activityId));
  const few = { ...schedule, activities, assignments };
  const edited = edit(few);
  if (edited === few) return schedule;
  return {
    ...edited,
    activities: inPlaceOf(schedule.activities, activities, edited.activities),
    assignments: inPlaceOf(schedule.assignments, assignments, edited.assignments),
  };
}
