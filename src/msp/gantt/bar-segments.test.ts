/*
 * Checks how barSegments shares finished work among the parts of a split bar, and when it falls
 * back to one whole bar.
 */
import { expect, test } from 'vitest';
import type { Activity } from '../../core/schedule/activity';
import type { DatedActivity } from '../../core/schedule/bar-dates';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import { scheduleCalendarContext } from '../../core/tasks/dates/calendar-context';
import { barSegments } from './bar-segments';

function segmentsOf(task: Partial<Activity>, calendars = exampleProject({}).calendars) {
  const schedule = exampleProject({ A: { hours: 24, ...task } }, [], { calendars });
  return barSegments(schedule.activities[0] as DatedActivity, scheduleCalendarContext(schedule));
}

const monday = at('2026-03-09 08:00');
/**
 * With 24 hours of work, the pause comes after 16 of them and lasts 8, so the rest is done on
 * Thursday.
 */
const split = { start: monday, finish: at('2026-03-12 17:00'), splits: [{ at: 16, gap: 8 }] };

test('work that is done fills the parts of an interrupted task one after the other', () => {
  // Half of 24 hours is 12, which fills 12/16 = 0.75 of the first part and leaves nothing for the
  // second.
  expect(segmentsOf({ ...split, percentComplete: 50 })).toEqual([
    { start: monday, finish: at('2026-03-10 17:00'), done: 0.75 },
    { start: at('2026-03-11 17:00'), finish: split.finish, done: 0 },
  ]);
  // All 16 hours are done before the pause would begin, so no second part arises.
  const beyond = { start: monday, finish: at('2026-03-10 17:00'), hours: 16, percentComplete: 50 };
  expect(segmentsOf({ ...split, ...beyond })).toEqual([{ start: monday, finish: beyond.finish, done: 0.5 }]);
});

test('a task on a calendar without working time has a bar all the same', () => {
  const [standard] = exampleProject({}).calendars;
  expect(segmentsOf(split, [{ ...standard, week: standard.week.map(() => []) }])).toHaveLength(1);
});
