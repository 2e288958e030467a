/*
 * Checks which time a bare day stands for: where days begin and end for a whole project, and what
 * becomes of a constraint or a finish that gets another type or day. Small fixture projects go
 * through the functions of day-edges, by way of projectAlone where no activity is named.
 */
import { expect, test } from 'vitest';
import { formatClockTime, hourMs, timeOfDay } from '../../basics/time';
import { standardCalendar, twentyFourHourCalendar, type WorkCalendar } from '../calendar/calendar';
import type { ConstraintType } from './activity';
import { constraintOfType, finishBy, finishOn, onOtherDay, startOn, statusOn } from './day-edges';
import {
  at,
  exampleAssignment,
  exampleCalendar,
  exampleProject,
  exampleResource,
  nightShifts,
} from './example-project.fixture';
import { projectAlone } from './project-alone';

/* 2 March 2026 is a Monday. */

const calendar = (...days: string[]) => exampleCalendar(days, days.join());

/** When a day begins and ends, until when it lasts, and up to when its status date tells, for a project on some calendars. */
function edges(calendars: WorkCalendar[], day: string): string {
  // One activity on each calendar, as a project's working calendars are gathered from its
  // activities and its default, not from the list.
  const activities = Object.fromEntries(calendars.map(({ id }) => [id, { calendarId: id }]));
  const site = projectAlone(exampleProject(activities, [], { calendars }), null);
  const times = [startOn, finishOn, finishBy, statusOn].map((edge) => edge(site, at(day)));
  return times.map((time) => formatClockTime((time - at(day)) / hourMs)).join();
}

const nights = calendar(...nightShifts);
/**
 * The break runs over midnight: on Tuesday the hours from 0:30 to 5 still end Monday's shift, so
 * finishOn gives 05:00, but finishBy 23:30.
 */
const withBreaks = calendar('19-21, 22-23:30', '0:30-5, 19-21, 22-23:30', '0:30-5');

// Of several calendars the earliest start and the latest end count: 7-16 and 9-18 give 07:00 and
// 18:00. One that goes on day and night is left out beside others, so the last row ends at 16:00.
// On the first night no shift is over yet, and statusOn falls back to 17:00.
test.each<[what: string, calendars: WorkCalendar[], day: string, edges: string]>([
  ['a lunch break', [standardCalendar()], '2026-03-02', '08:00,17:00,17:00,17:00'],
  ['a free day', [calendar('7-16')], '2026-03-03', '08:00,17:00,17:00,17:00'],
  ['the first night', [nights], '2026-03-02', '20:00,23:59,23:59,17:00'],
  ['the second night', [nights], '2026-03-03', '20:00,04:00,23:59,04:00'],
  ['the morning after', [nights], '2026-03-07', '08:00,04:00,04:00,04:00'],
  ['a night with breaks', [withBreaks], '2026-03-03', '19:00,05:00,23:30,05:00'],
  ['two shifts', [calendar('6-24', '0-2, 6-24', '0-2')], '2026-03-03', '06:00,02:00,23:59,23:59'],
  ['work that stops at midnight', [calendar('16-24')], '2026-03-02', '16:00,23:59,23:59,23:59'],
  ['work day and night', [twentyFourHourCalendar()], '2026-03-03', '00:00,23:59,23:59,23:59'],
  ['a night crew beside the day crew', [standardCalendar(), nights], '2026-03-03', '08:00,17:00,23:59,17:00'],
  ['two calendars', [calendar('7-16'), calendar('9-18')], '2026-03-02', '07:00,18:00,18:00,18:00'],
  [
    'one beside work day and night',
    [calendar('7-16'), twentyFourHourCalendar()],
    '2026-03-02',
    '07:00,16:00,16:00,16:00',
  ],
])('a day begins and ends with its shifts: %s', (_, calendars, day, expected) => {
  expect(edges(calendars, day)).toBe(expected);
});

test('in a project from Microsoft Project, the day of those at work counts too', () => {
  // Only the crew works on this calendar, so the 18:00 expected below can come from nowhere else.
  const late = calendar('9-18');
  const project = exampleProject({ A: {} }, [], {
    sourceFormat: 'mspdi',
    calendars: [calendar('7-16'), late],
    resources: [exampleResource('crew', { calendarId: late.id })],
    assignments: [exampleAssignment('A', 'crew')],
  });
  const site = projectAlone(project, null);
  const monday = at('2026-03-02');
  expect([startOn(site, monday), finishBy(site, monday)]).toEqual([monday + 7 * hourMs, monday + 18 * hourMs]);
});

// A typed hour holds only while the constraint stays at the same end: 10:00 passes from start-on
// to start-on-or-after, but gives way to 17:00 at a finish.
test.each<[from: [ConstraintType, string], to: ConstraintType, date: string]>([
  [['start-on', '08:00'], 'finish-on', '17:00'],
  [['start-on', '10:00'], 'finish-on', '17:00'],
  [['start-on', '10:00'], 'start-on-or-after', '10:00'],
  [['finish-on', '17:00'], 'start-on', '08:00'],
  [['finish-on', '12:00'], 'finish-on-or-before', '12:00'],
])('the constraint %s becomes %s: the day stays, and the hour for the same end', ([type, hour], to, expected) => {
  const project = exampleProject({ A: {} });
  const before = { type, date: at(`2026-03-12 ${hour}`) };
  const date = at(`2026-03-12 ${expected}`);
  expect(constraintOfType(project, project.activities[0], to, before)).toEqual({ type: to, date });
});

test('a finish constraint of an activity that no run has placed means the end of its day', () => {
  const start = at('2026-03-12 08:00');
  // Start and finish coincide at 08:00, where no work ends; by that presentEnd tells that the
  // activity is unscheduled.
  const project = exampleProject({ A: { start, finish: start } });
  const date = at('2026-03-12 17:00');
  expect(constraintOfType(project, project.activities[0], 'finish-on', null)).toEqual({ type: 'finish-on', date });
});

test('a finish that links have held until work begins is at the end of another day, and any other keeps its hour', () => {
  const project = exampleProject({ A: {} });
  // The edge must be finishOn itself, as onOtherDay compares it by identity. At 08:00 work begins
  // and none ends, so that finish goes to 17:00; at 19:00 none begins, so the hour stays.
  const onFriday = (before: string) =>
    onOtherDay(finishOn, project, at('2026-03-06'), at(`2026-03-09 ${before}`), project.activities[0]);
  expect(['08:00', '12:00', '19:00'].map((hour) => formatClockTime(timeOfDay(onFriday(hour)) / hourMs))).toEqual([
    '17:00',
    '12:00',
    '19:00',
  ]);
});
