/*
 * Checks that saving the options form writes only what was edited, apart from slack, which is
 * brought to the whole days that the form shows. The helper opens the form, overlays the edits and
 * applies them, as a user would.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../../schedule/example-project.fixture';
import type { Schedule } from '../../schedule/schedule';
import { applyProjectOptions, type ProjectOptionsForm, projectOptionsOf } from './project-options';

function saved(schedule: Schedule, fields: Partial<ProjectOptionsForm>): Schedule {
  const opened = projectOptionsOf(schedule);
  return applyProjectOptions(schedule, opened, { ...opened, ...fields });
}

test('only the options that were changed are written; slack is kept in whole days', () => {
  // With eight hours to a day, 16 hours show as 2 days.
  const project = exampleProject({}, [], {
    scheduleOptions: { criticalFloatHours: 16 },
    projectSettings: { wbsSeparator: '/' },
  });
  expect(saved(project, {})).toBe(project);
  // 12 hours are 1.5 days and show as 2, so even an untouched form writes 16 hours.
  const halfDay = { ...project, scheduleOptions: { criticalFloatHours: 12 } };
  expect(saved(halfDay, {})).toEqual(project);
  expect(saved(project, { criticalDays: '1' }).scheduleOptions).toEqual({ criticalFloatHours: 8 });
  // Text that is no number counts as no slack.
  expect(saved(project, { criticalDays: 'few' }).scheduleOptions).toEqual({ criticalFloatHours: 0 });
  // The blank after the currency is kept, and the separator beside it in the settings is not lost.
  expect(saved(project, { newTaskMode: 'manual', currency: 'AED ' })).toEqual({
    ...project,
    newTaskMode: 'manual',
    projectSettings: { wbsSeparator: '/', currency: 'AED ' },
  });
});

test('projects that are open together have critical paths of their own while the box is ticked', () => {
  const unset = exampleProject({});
  const ticked = saved(unset, { hasPathPerProject: true });
  // The slack of 0 equals what a project without options has, so it is not written along.
  expect(ticked.scheduleOptions).toEqual({ floatBasis: 'each-project' });
  expect(projectOptionsOf(ticked).hasPathPerProject).toBe(true);
  // Unticking stores the other basis by name and does not remove the option.
  expect(saved(ticked, { hasPathPerProject: false }).scheduleOptions).toEqual({ floatBasis: 'opened-projects' });
});
