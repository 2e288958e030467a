/*
 * Tests the metrics of checkSchedule on small projects. One project triggers most of the share
 * metrics at once and pins down their order; the others look at single metrics around baseline
 * dates, float on different calendars and projects that are open together.
 */
import { expect, test } from 'vitest';
import { standardCalendar, twentyFourHourCalendar } from '../calendar/calendar';
import { mergeProjects } from '../merged-projects/merge';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { checkSchedule, shareText } from './schedule-check';

/**
 * Finds a metric by its id, so that the tests below don't depend on its place in the list.
 */
const metric = (schedule: Schedule, id: string) => checkSchedule(schedule).metrics.find((one) => one.id === id)!;

test('the fourteen points of a schedule', () => {
  // A has 50 days of float at 8 hours a day and B 50 days of duration, both above 44. The
  // milestone M has as many hours but must not count as long, and the summary S must not be
  // checked at all.
  const schedule = exampleProject(
    {
      A: { totalFloatHours: 400, critical: true },
      B: { totalFloatHours: -8, hours: 400, constraint: { type: 'start-on', date: null } },
      M: { type: 'milestone', hours: 400 },
      S: { type: 'wbs-summary' },
    },
    ['A FS+8 B', 'B SS-8 M'],
  );
  const { checked, metrics } = checkSchedule(schedule);
  expect(checked).toBe(3);
  // Logic finds A, which has no predecessor, and M, which has no successor: 2 of 3. CPLI is (8 −
  // 8) / 8 = 0, from a length of one day and a float of −8 hours.
  expect(metrics.map(({ id, value, percent, pass }) => [id, value, percent, pass])).toEqual([
    ['logic', 2, 66.7, false],
    ['leads', 1, 50, false],
    ['lags', 1, 50, false],
    ['relTypes', 1, 50, false],
    ['hardConstraints', 1, 33.3, false],
    ['highFloat', 1, 33.3, false],
    ['negFloat', 1, 33.3, false],
    ['highDuration', 1, 33.3, false],
    ['invalidDates', 0, 0, true],
    ['resources', 0, 0, true],
    ['missed', 0, 0, true],
    ['criticalPath', 0, null, null],
    ['cpli', 0, null, false],
    ['bei', 1, null, true],
  ]);
  // The lead is on the link from B to M, and a link is reported by its successor.
  expect(metrics[1].activityIds).toEqual(['id-M']);
  // One lead among thousands of links fails, and must not read as none.
  expect(shareText({ ...metrics[1], percent: 0 })).toBe('< 0.1%');
  expect(metrics.slice(3, 5).map(shareText)).toEqual(['50% not FS', '33.3%']);
});

// The limit is 05:00 on 5 March, twelve hours after the baseline. A keeps it and B misses it by an
// hour.
test('what was due by the baseline has to be finished within half a day of it', () => {
  const baselineFinish = at('2026-03-04 17:00');
  const finished = (time: string) => ({ status: 'complete', baselineFinish, actualFinish: at(time) }) as const;
  const schedule = exampleProject({
    A: finished('2026-03-05 04:00'),
    B: finished('2026-03-05 06:00'),
    C: { baselineFinish },
  });
  expect(metric(schedule, 'missed').activityIds).toEqual(['id-B', 'id-C']);
  // B is late but finished, so two of three count here. Without a data date nothing is due, and
  // the index is 1.
  expect(metric(schedule, 'bei').value).toBe(0.67);
  expect(metric({ ...schedule, dataDate: null }, 'bei').value).toBe(1);
});

// The remaining length is 80 working hours. Eight hours late leave 72 / 80 = 0.9. A week around
// the clock is 168 hours on its own calendar but 40 on the standard one, hence 40 / 80 = 0.5.
test.each([
  ['a day', -8, null, 0.9],
  ['a week of days and nights', -7 * 24, 'always', 0.5],
])('two weeks of work that are late by %s', (_, totalFloatHours, calendarId, index) => {
  const late = { finish: at('2026-03-11 17:00'), totalFloatHours, calendarId };
  // It finishes last and so sets length and calendar, while the least float comes from the other
  // activity.
  const last = { finish: at('2026-03-20 17:00'), totalFloatHours: 0 };
  const calendars = [standardCalendar(), twentyFourHourCalendar('always')];
  expect(metric(exampleProject({ late, last }, [], { calendars }), 'cpli')).toMatchObject({
    value: index,
    pass: false,
  });
});

test('several open projects are each held against their own data date', () => {
  const dates = {
    start: at('2026-03-09 08:00'),
    finish: at('2026-03-13 17:00'),
    baselineFinish: at('2026-03-13 17:00'),
  };
  const begun = { status: 'in-progress', actualStart: at('2026-03-10 08:00') } as const;
  const done = {
    status: 'complete',
    actualStart: at('2026-03-02 08:00'),
    actualFinish: at('2026-03-10 17:00'),
  } as const;
  // The first project keeps the data date of the fixture, the second gets one in May. The same
  // actual dates are therefore in the future for the first, and the same forecast is in the past
  // for the second.
  const projects = [undefined, { dataDate: at('2026-05-04 08:00') }].map((later) => ({
    schedule: exampleProject({ A: dates, begun, done }, [], later),
  }));
  const merged = mergeProjects(projects);
  expect(metric(merged, 'invalidDates').activityIds).toEqual(['p1~id-begun', 'p1~id-done', 'p2~id-A']);
  expect(metric(merged, 'missed').activityIds).toEqual(['p2~id-A']);
});
