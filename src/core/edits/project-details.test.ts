/*
 * Checks the edits for values that belong to the whole project: its days, priority, defaults,
 * settings and codes. Each edit takes a schedule and returns one, and it gives back the very same
 * object when nothing has changed. That is why some checks use toBe, which compares identity,
 * where others compare content.
 */
import { expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project.fixture';
import {
  shownProjectDay,
  withPriority,
  withProjectCode,
  withProjectDay,
  withProjectDefaults,
  withProjectSettings,
} from './project-details';

const project = exampleProject({ A: {} });

test('days of the project begin and end it at working hours, and can be taken away', () => {
  const day = at('2025-03-03');
  const started = withProjectDay(project, 'plannedStart', day);
  expect(started.plannedStart).toBe(at('2025-03-03 08:00'));
  // The same midnight value turns into 08:00 as a start and 17:00 as a finish: the field decides
  // which edge of the working day is meant.
  expect(withProjectDay(started, 'mustFinishBy', day).mustFinishBy).toBe(at('2025-03-03 17:00'));
  expect(withProjectDay(started, 'plannedStart', null).plannedStart).toBeNull();
  expect(withProjectDay(project, 'plannedStart', null)).toBe(project);
});

test.each([
  ['2025-03-03 05:30', '2025-03-03 05:30'],
  ['2025-03-03 17:00', '2025-03-03'],
])('a project that must finish by %s does so by that hour, and %s is shown', (typed, shown) => {
  // 05:30 is not the end that the day alone would mean, so the hour stays visible; 17:00 is, so
  // only the day is shown.
  const due = withProjectDay(project, 'mustFinishBy', at(typed));
  expect([due.mustFinishBy, shownProjectDay(due, 'mustFinishBy')]).toEqual([at(typed), at(shown)]);
});

test.each([
  [0, 500],
  [20_000, 10_000],
  [-3, 1],
  [2.6, 3],
])('a strategic priority of %d is stored as %d', (typed, stored) => {
  // 0 is falsy and becomes 500 before any clamping, while -3 is clamped to 1 and 2.6 is rounded to
  // 3.
  expect(withPriority(project, typed).strategicPriority).toBe(stored);
});

test('settings are stored beside each other; defaults all at once, and a code that is left open too', () => {
  // Five days is the default already, so no defaults get stored.
  expect(withProjectDefaults(project, { durationDays: 5 })).toBe(project);
  const { projectDefaults } = withProjectDefaults(project, { durationDays: 2 });
  expect(projectDefaults).toMatchObject({ durationDays: 2, idPrefix: 'A', idIncrement: 10, calendarId: null });
  expect(Object.keys(projectDefaults!)).toHaveLength(9);

  const euro = { ...project, projectSettings: { currency: 'EUR' } };
  expect(withProjectSettings(euro, { wbsSeparator: '-' }).projectSettings).toEqual({
    currency: 'EUR',
    wbsSeparator: '-',
  });
  // The emptied code keeps its key.
  const classified = withProjectCode(withProjectCode(project, 'Region', 'North'), 'Region', '');
  expect(classified.projectCodes).toEqual({ Region: '' });
});
