/*
 * Checks for each sample that applying an unedited task form gives back the very same schedule
 * object.
 */
import { expect, test } from 'vitest';
import { applyTaskForm } from '../../core/tasks/information/apply-task-form';
import { taskFormOf } from '../../core/tasks/information/task-form';
import { buildSampleProject, sampleOrder } from './registry';

test.each(sampleOrder)('%s: the form of a task, left as it opened, changes nothing', (key) => {
  const schedule = buildSampleProject(key).schedule!;
  for (const task of schedule.activities) {
    const form = taskFormOf(schedule, task);
    // The clone has equal values but another identity, so an unchanged form must be recognised by
    // its contents.
    expect(applyTaskForm(schedule, task.id, form, structuredClone(form)), task.code).toBe(schedule);
  }
});
