import { expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { progressToDate, removeProgress, withoutActuals } from './progress';

test('progress as planned, up to a date', () => {
  const week = { start: at('2026-03-09 08:00'), finish: at('2026-03-20 17:00'), hours: 80 };
  const schedule = exampleProject({
    half: week,
    ahead: { ...week, status: 'in-progress', percentComplete: 70, actualStart: week.start },
    done: { ...week, finish: at('2026-03-13 17:00') },
    later: { ...week, start: at('2026-03-16 08:00') },
    effort: { ...week, type: 'loe' },
  });
  const date = at('2026-03-13 17:00');
  const result = progressToDate(schedule, date);
  expect(result).toMatchObject({ started: 2, finished: 1, progressed: 2, schedule: { dataDate: date } });
  expect(result.schedule.activities.map(({ percentComplete }) => percentComplete)).toEqual([50, 70, 100, 0, 0]);
  expect(result.schedule.activities[0].remainingDurationHours).toBe(40);
  expect(progressToDate(result.schedule, date).schedule).toBe(result.schedule);
  const undone = removeProgress(result.schedule, ['id-half', 'id-later']);
  expect([undone.changed, undone.schedule.activities[0]]).toMatchObject([
    1,
    { status: 'not-started', remainingDurationHours: 80 },
  ]);
});

test('work that is taken back remains to be done, and is no longer planned by period', () => {
  const names = { id: 'w', activityId: 'id-A', resourceId: 'r' };
  const planned = { ...names, budgetQty: 80, budgetCost: 800, actualQty: 0, actualCost: 0 };
  const buckets = [{ start: 0, finish: 1, qty: 50 }];
  const begun = { ...planned, actualQty: 30, actualCost: 300, remainingQty: 50, remainingCost: 500, buckets };
  const fresh = { ...planned, remainingQty: 80, remainingCost: 800 };
  expect(withoutActuals(begun)).toStrictEqual(fresh);
  const whole = { ...fresh, buckets: [{ start: 0, finish: 1, qty: 80 }] };
  expect(withoutActuals({ ...whole, actualCost: 5 })).toEqual(whole);
});
