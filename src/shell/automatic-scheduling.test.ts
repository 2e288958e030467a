/*
 * Edits go through the real project store while the automatic scheduling listens, and the schedule
 * report tells whether a run took place. Fake timers stand in for the quiet time after an edit.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { commitSchedule } from '../commands/commit-schedule';
import { levelProject } from '../commands/level-project';
import { exampleProject } from '../core/schedule/example-project.fixture';
import { defaultLevelingOptions } from '../core/schedule/options';
import { projectStore } from '../state/project-store';
import { startAutomaticScheduling } from './automatic-scheduling';

test('an edit of an activity is followed by a run; one of a register or a name and a levelling are not', () => {
  // Must come before the first edit, or the wait would use the real clock.
  vi.useFakeTimers();
  onTestFinished(startAutomaticScheduling());
  const { setSchedule, updateActivity } = projectStore.getState();
  setSchedule(exampleProject({ A: {} }, [], { scheduleOptions: { autoSchedule: true } }));

  commitSchedule((schedule) => ({ ...schedule, registers: { issues: [] } }), 'Edit issues');
  commitSchedule((schedule) => ({ ...schedule, projectName: 'Bridge' }), 'Project details');
  levelProject(defaultLevelingOptions);
  vi.runAllTimers();
  expect(projectStore.getState().scheduleReport).toBeNull();

  updateActivity('id-A', { remainingDurationHours: 8 });
  // This edit wants no run itself, but must not cancel the one that the activity is waiting for.
  commitSchedule((schedule) => ({ ...schedule, registers: { risks: [] } }), 'Edit risks');
  vi.runAllTimers();
  expect(projectStore.getState().scheduleReport).not.toBeNull();
});
