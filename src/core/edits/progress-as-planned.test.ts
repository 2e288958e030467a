/*
 * Checks what is recorded when all work is taken to have gone as planned up to the data date. Each
 * case first sets that date with withDataDate, since progressToDataDate reads it from the schedule
 * and records nothing without one. The cases cover percentages and counts, milestones on the edge
 * of a day, and work with pauses.
 */
import { expect, test } from 'vitest';
import { scheduleProject } from '../engine/schedule-project';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { withDataDate } from './data-date';
import { progressToDataDate } from './progress-as-planned';

test('progress as planned, up to a date', () => {
  const week = { start: at('2026-03-09 08:00'), finish: at('2026-03-20 17:00'), hours: 80 };
  const schedule = exampleProject({
    half: week,
    ahead: { ...week, status: 'in-progress', percentComplete: 70, actualStart: week.start },
    done: { ...week, finish: at('2026-03-13 17:00'), hours: 40 },
    longer: { ...week, finish: at('2026-03-13 17:00') },
    later: { ...week, start: at('2026-03-16 08:00') },
    effort: { ...week, type: 'loe' },
  });
  const date = at('2026-03-13 17:00');
  const result = progressToDataDate(withDataDate(schedule, date));
  // The one already under way counts as progressed but not as started, and the one that is
  // completed counts as started and finished.
  expect(result).toMatchObject({ started: 4, finished: 1, progressed: 4, schedule: { dataDate: date } });
  // By Friday evening 40 of 80 hours are done, which gives 50. The recorded 70 stays, as a
  // percentage is not lowered. With 80 hours, "longer" gets 50 although its finish is the data
  // date, because its hours decide when it ends.
  expect(result.schedule.activities.map(({ percentComplete }) => percentComplete)).toEqual([50, 70, 100, 50, 0, 50]);
  expect(result.schedule.activities[0].remainingDurationHours).toBe(40);
  expect(progressToDataDate(withDataDate(result.schedule, date)).schedule).toBe(result.schedule);
});

test('a milestone is reached with the end of a day, but not by waiting for the next one', () => {
  // Both milestones lie exactly on the data date. Only the first is at an hour where work ends;
  // the second would begin with the next day's work.
  for (const [time, status] of [
    ['2026-03-13 17:00', 'complete'],
    ['2026-03-16 08:00', 'not-started'],
  ] as const) {
    const reached = { type: 'finish-milestone', hours: 0, start: at(time), finish: at(time) } as const;
    expect(progressToDataDate(withDataDate(exampleProject({ reached }), at(time))).schedule.activities[0].status).toBe(
      status,
    );
  }
});

test('pauses are no work that is left', () => {
  // Splits count hours of work, without the gaps before them: work on Monday, a pause on Tuesday,
  // work on Wednesday and Thursday, a pause until Monday evening, then the last two days.
  const split = {
    hours: 40,
    splits: [
      { at: 8, gap: 8 },
      { at: 24, gap: 16 },
    ],
    start: at('2026-03-09 08:00'),
  };
  const { schedule } = scheduleProject(exampleProject({ A: split }));
  const [{ finish }] = schedule.activities;
  // Friday the 13th lies in the second pause, so the same 16 hours are left as on Thursday.
  for (const [day, left] of [
    ['11', 24],
    ['12', 16],
    ['13', 16],
    ['17', 8],
  ] as const) {
    const updated = progressToDataDate(withDataDate(schedule, at(`2026-03-${day} 17:00`))).schedule;
    expect([day, updated.activities[0].remainingDurationHours]).toEqual([day, left]);
    // The second pause is still ahead here, and the next run must keep it, or the finish would
    // move forward.
    if (day === '11') expect(scheduleProject(updated).schedule.activities[0].finish).toBe(finish);
  }
});
