/*
 * Checks which dates, floats and levelled places a resource-dependent activity gets when those who
 * work on it keep other hours than its own calendar. The tests build a project with pacedProject,
 * where A has ten-hour days, and mostly fill it with assignments from paced. Some then change a
 * copy of it before scheduleProject runs. datesOfA reads the first activity of the result, so A
 * has to stay at the head of the list.
 */
import { expect, test } from 'vitest';
import { standardCalendar, twentyFourHourCalendar, type WorkCalendar } from '../calendar/calendar';
import { at, exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { levelResources } from './leveling';
import { summarizeOverloads } from './overloads';
import { scheduleProject } from './schedule-project';

/** Monday to Friday, 08:00 to 18:00. */
const longDays: WorkCalendar = {
  ...standardCalendar('long', 'Long days'),
  week: standardCalendar().week.map((spans) => (spans.length > 0 ? [[8, 18]] : [])),
  hoursPerDay: 10,
};
/**
 * Only days 1 to 3 keep their hours, Monday to Wednesday, so 32 hours from 03-09 end on Monday
 * 03-16.
 */
const threeDays: WorkCalendar = {
  ...standardCalendar('three', 'Three days'),
  week: standardCalendar().week.map((spans, day) => (day > 3 ? [] : spans)),
};

/** An activity on long days, whose 47 hours the worker's usual days make five days at one unit an hour. */
function pacedProject(assignments: Assignment[], hours = 47): Schedule {
  // Long takes two weeks, to 03-20 17:00, and so sets the project finish against which the late
  // dates and floats of A are measured.
  const special = { type: 'resource-dependent', calendarId: 'long', hours } as const;
  return exampleProject({ A: special, Long: { hours: 80 } }, [], {
    calendars: [standardCalendar(), longDays, threeDays],
    resources: [
      exampleResource('worker', { calendarId: 'std', maxUnitsPerHour: 1 }),
      exampleResource('guest', { calendarId: 'three' }),
    ],
    assignments,
  });
}

/**
 * The paced duration equals the default hours of pacedProject, so units and pace can set the
 * dates. Other hours count as typed, unless more brings a pacedDurationHours to match.
 */
const paced = (resourceId: string, remainingQty: number, more: Partial<Assignment> = {}) =>
  exampleAssignment('A', resourceId, { remainingQty, remainingPerHour: 1, pacedDurationHours: 47, ...more });

function datesOfA(schedule: Schedule): string {
  const { start, finish } = scheduleProject(schedule).schedule.activities[0];
  return [start, finish].map((time) => new Date(time!).toISOString().slice(5, 16).replace('T', ' ')).join(' to ');
}

// Beside a pace, a typed duration counts in ten-hour days, each worked as one day of the resource:
// 32 hours are three days and two hours, to 03-12 10:00, and 47 are four days and seven hours, to
// 16:00 after the lunch break. Without any pace, 40 hours are five days of eight.
test.each<[name: string, assignments: Assignment[], hours: number, dates: string]>([
  ['units by pace on the calendar of the resource', [paced('worker', 40)], 47, '03-09 08:00 to 03-13 17:00'],
  ['more units take longer', [paced('worker', 80)], 47, '03-09 08:00 to 03-20 17:00'],
  ['the last to end sets the finish', [paced('worker', 40), paced('guest', 32)], 47, '03-09 08:00 to 03-16 17:00'],
  [
    'unless it does not drive',
    [paced('worker', 40), paced('guest', 32, { drivesDates: false })],
    47,
    '03-09 08:00 to 03-13 17:00',
  ],
  ['who is done holds nobody up', [paced('worker', 40), paced('guest', 0)], 47, '03-09 08:00 to 03-13 17:00'],
  ['a duration that was typed holds, in days', [paced('worker', 40)], 30, '03-09 08:00 to 03-11 17:00'],
  ['also where its last day is a part of one', [paced('worker', 40)], 32, '03-09 08:00 to 03-12 10:00'],
  ['also for more units', [paced('worker', 80)], 30, '03-09 08:00 to 03-11 17:00'],
  ['or for units that would take centuries', [paced('worker', 1e9)], 47, '03-09 08:00 to 03-13 16:00'],
  [
    'so does it when somebody has joined who has no pace',
    [paced('worker', 40), exampleAssignment('A', 'guest', { remainingQty: 8 })],
    40,
    '03-09 08:00 to 03-16 17:00',
  ],
  [
    'without any pace, the hours hold',
    [exampleAssignment('A', 'worker', { remainingQty: 40 })],
    40,
    '03-09 08:00 to 03-13 17:00',
  ],
])('%s', (_name, assignments, hours, dates) => {
  expect(datesOfA(pacedProject(assignments, hours))).toBe(dates);
});

test('resources begin with the day of their activity, neither before it nor in the night before', () => {
  const early = { ...standardCalendar('early'), week: standardCalendar().week.map(() => [[6, 14]]) } as WorkCalendar;
  const begin = (...ids: string[]) => beginWith(ids.map((id) => paced(id, 8)));
  const beginWith = (work: Assignment[]) => {
    const project = pacedProject(work, 8);
    return datesOfA({
      ...project,
      dataDate: at('2026-03-09 20:00'),
      calendars: [...project.calendars, early, twentyFourHourCalendar()],
      resources: [
        ...project.resources,
        exampleResource('early', { calendarId: 'early' }),
        exampleResource('machine', { calendarId: twentyFourHourCalendar().id }),
      ],
    });
  };
  // From 08:00, when the day of A begins, six hours are left until 14:00; the other two follow
  // from 06:00 the next morning.
  expect(begin('early')).toBe('03-10 08:00 to 03-11 08:00');
  // The machine could run from 20:00 on 03-09, yet it waits for 08:00 as well. The worker ends
  // last, at 17:00.
  expect(begin('machine', 'worker')).toBe('03-10 08:00 to 03-10 17:00');
  const typed = exampleAssignment('A', 'early', { remainingQty: 8 });
  expect(beginWith([typed]), 'without any pace').toBe('03-10 08:00 to 03-11 08:00');
});

test('late dates go by the resource, and the float by the calendar of the activity', () => {
  const [a] = scheduleProject(pacedProject([paced('worker', 40)])).schedule.activities;
  // From 03-13 17:00 to 03-20 17:00, long days hold 1 + 40 + 9 = 50 hours, where the worker's
  // calendar has 40.
  expect(a).toMatchObject({
    lateStart: at('2026-03-16 08:00'),
    lateFinish: at('2026-03-20 17:00'),
    totalFloatHours: 50,
    freeFloatHours: 50,
  });
});

test('levelling counts a resource at its own hours, and moves its work as a whole', () => {
  const project = pacedProject([paced('worker', 40)]);
  const scheduled = scheduleProject(project).schedule;
  expect(summarizeOverloads(scheduled)).toMatchObject([{ resourceId: 'worker', peak: 8, capacity: 8, days: 0 }]);
  expect(levelResources(scheduled)).toMatchObject({ delayed: 0, overloaded: [] });

  const twin = { ...project.activities[0], id: 'id-B', code: 'B' };
  const { schedule } = scheduleProject({
    ...project,
    activities: [...project.activities, twin],
    assignments: [...project.assignments, { ...project.assignments[0], id: 'of B', activityId: 'id-B' }],
  });
  // Both want the worker's single unit in the week of 03-09, so B moves a whole week, up to the
  // project finish, and has no float left.
  const leveled = levelResources(schedule);
  expect(leveled).toMatchObject({ delayed: 1, overloaded: [] });
  expect(leveled.schedule.activities[2]).toMatchObject({
    start: at('2026-03-16 08:00'),
    finish: at('2026-03-20 17:00'),
    totalFloatHours: 0,
  });
});

test('work that waits for its resources is driven by what came before', () => {
  const { activities, ...rest } = pacedProject([paced('guest', 8, { pacedDurationHours: 8 })], 8);
  const dig = exampleProject({ Dig: { hours: 30, calendarId: 'long' } }, ['Dig FS A']);
  const project = { ...rest, activities: [...activities, ...dig.activities], relationships: dig.relationships };
  // Dig ends on 03-11 at 18:00 and A's calendar has work on 03-12, but the guest is back only on
  // 03-16. The link drives despite that gap.
  expect(datesOfA(project)).toBe('03-16 08:00 to 03-16 17:00');
  expect(scheduleProject(project).schedule.relationships[0].driving).toBe(true);
});

test('resources that begin before the hours of their activity can keep a mandatory finish', () => {
  const early = { ...standardCalendar('std'), week: standardCalendar().week.map(() => [[6, 14]]) } as WorkCalendar;
  const project = pacedProject([paced('worker', 8, { pacedDurationHours: 8 })], 8);
  const constraint = { type: 'mandatory-finish', date: at('2026-03-13 14:00') } as const;
  const activities = project.activities.map((one) => (one.code === 'A' ? { ...one, constraint } : one));
  // Eight hours back from 14:00 lead to 06:00, before A's own day opens; a start at 08:00 would
  // miss the imposed finish.
  expect(datesOfA({ ...project, activities, calendars: [early, longDays] })).toBe('03-13 06:00 to 03-13 14:00');
});
