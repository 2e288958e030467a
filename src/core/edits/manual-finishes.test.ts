/*
 * Edits one activity that is scheduled by hand and checks whether its finish follows. A new
 * duration moves the finish unless the edit sets one itself; a new name leaves it alone, as does a
 * new duration for work that is under way or dated by a run.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../schedule/activity';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { withManualFinishes } from './manual-finishes';

const week = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
/**
 * Ten days of eight hours from Monday 9 March end on Friday the 20th; a pause of eight hours
 * pushes that over the weekend to Monday the 23rd.
 */
const twoWeeks = { originalDurationHours: 80, remainingDurationHours: 80 };

test.each<[what: string, special: Partial<Activity>, edit: Partial<Activity>, finish: string]>([
  ['its duration', {}, twoWeeks, '2026-03-20 17:00'],
  ['its duration, with pauses', { splits: [{ at: 8, gap: 8 }] }, twoWeeks, '2026-03-23 17:00'],
  ['its remaining duration alone', {}, { remainingDurationHours: 16 }, '2026-03-10 17:00'],
  ['its finish too', {}, { ...twoWeeks, finish: at('2026-03-18 17:00') }, '2026-03-18 17:00'],
  [
    'its status, as it has not begun after all',
    { status: 'in-progress', actualStart: week.start, finish: at('2026-03-20 17:00') },
    { status: 'not-started', actualStart: null },
    '2026-03-13 17:00',
  ],
  ['its name', { finish: at('2026-03-12 12:00') }, { name: 'Dig' }, '2026-03-12 12:00'],
  ['the duration of what a run dates', { taskMode: 'auto' }, twoWeeks, '2026-03-13 17:00'],
  ['the duration of work under way', { status: 'in-progress', actualStart: 1 }, twoWeeks, '2026-03-13 17:00'],
])('an edit of %s', (_, special, edit, finish) => {
  const before = exampleProject({ Z: {}, A: { ...week, taskMode: 'manual', ...special } });
  const [, activity] = before.activities;
  // Without Z, the activity has another place than before, so it cannot be matched by position.
  const after = { ...before, activities: [{ ...activity, ...edit }] };
  expect(withManualFinishes(before, after).activities[0].finish).toBe(at(finish));
});
