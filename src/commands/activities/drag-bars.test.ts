/*
 * Checks bar drags, the keys that move bars and the adding of links against the shared project
 * store. Each test loads a small project, mostly through open, then acts on A and compares dates,
 * undo labels or status text. The store outlives a test, so one that loads no schedule would start
 * from what the previous test left.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../../core/calendar/calendar';
import type { Activity } from '../../core/schedule/activity';
import {
  at,
  exampleCalendar,
  exampleProject,
  linkTexts,
  nightShifts,
} from '../../core/schedule/example-project.fixture';
import { projectStore } from '../../state/project-store';
import { runCommand } from '../command';
import { runSchedule } from '../run-schedule';
import { addLink, moveBar, moveBarEarlier, moveBarLater, resizeBar } from './drag-bars';

const idle = { ...standardCalendar('idle', 'Idle'), week: [] };

/** A lasts from Monday 9 to Friday 13 March; the data date is its first morning. */
function open(fields: Partial<Activity> = {}): void {
  const A = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00'), ...fields };
  const schedule = exampleProject({ A, B: {}, C: {} }, ['A FF C'], { calendars: [standardCalendar(), idle] });
  projectStore.getState().setSchedule(schedule);
  // An empty status lets a test tell a silent refusal from one that gives a reason.
  projectStore.getState().setStatus('');
}

function outcome() {
  const { schedule, past, status } = projectStore.getState();
  return { activity: schedule!.activities[0], undo: past.map(({ label }) => label), status };
}

// Five days on from Monday 9 is Saturday 14, so the start goes to Monday 16. The 48 hours are six
// days of eight: five up to Friday 20 and the sixth on Monday 23.
test('a bar moved onto a weekend starts on Monday, keeps its working hours and is held there', () => {
  open({ remainingDurationHours: 48 });
  moveBar('id-A', 5);
  const start = at('2026-03-16 08:00');
  expect(outcome()).toMatchObject({
    activity: { start, finish: at('2026-03-23 17:00'), constraint: { type: 'start-on-or-after', date: start } },
    undo: ['Move A'],
    status: 'A moved to 16-Mar-26 with a Start On or After constraint. Press F9 to reschedule.',
  });
});

test('a bar that is scheduled by hand is moved without a constraint', () => {
  open({ taskMode: 'manual' });
  moveBar('id-A', 7);
  const dates = { start: at('2026-03-16 08:00'), finish: at('2026-03-20 17:00') };
  expect(outcome()).toMatchObject({
    activity: { ...dates, constraint: null },
    status: 'A moved to 16-Mar-26. Press F9 to reschedule.',
  });
});

// A start on the 2nd lies before the data date of the 9th, so scheduling puts it later. SS+40
// holds A back until five working days after B starts, the 16th: the 13th is too early, the 16th
// is not. FF+80 wants a finish on the 27th, while the moved bar ends on the 20th.
test.each([
  ['', -7, true],
  ['', 7, false],
  ['B SS+40 A', 4, true],
  ['B SS+40 A', 7, false],
  ['B FF A', 7, false],
  ['B FF+80 A', 7, true],
])('whether scheduling will put a moved bar later is told: behind "%s", by %i days', (link, days, isLater) => {
  const dates = { start: at('2026-03-09 08:00'), finish: at('2026-03-13 17:00') };
  projectStore.getState().setSchedule(exampleProject({ A: dates, B: dates }, link ? [link] : []));
  moveBar('id-A', days);
  expect(/put it later/.test(outcome().status)).toBe(isLater);
  const asked = outcome().activity.start!;
  runSchedule();
  expect(outcome().activity.start! > asked).toBe(isLater);
});

test('the constraint that gives way to the one of a moved start is named', () => {
  open({ constraint: { type: 'finish-on-or-before', date: at('2026-03-20 17:00') } });
  moveBar('id-A', 7);
  expect(outcome().status).toContain('with a Start On or After constraint in place of Finish On or Before 20-Mar-26.');
  // The constraint replaced this time is the one the first move set, of the same type, so none is
  // named.
  moveBar('id-A', 1);
  expect(outcome().status).toBe('A moved to 17-Mar-26 with a Start On or After constraint. Press F9 to reschedule.');
});

// Hours are listed from Monday on, and an empty text is a day off. In the last row the working day
// before Monday is Saturday, so the start takes that day's own opening, 08:00.
test.each<[what: string, hours: string[], monday: string, before: string]>([
  ['days', Array(5).fill('8-17'), '08:00', '2026-03-06 08:00'],
  ['nights', nightShifts, '20:00', '2026-03-06 20:00'],
  ['afternoons, and a Saturday morning', ['13-21', '', '', '', '', '8-12'], '13:00', '2026-03-07 08:00'],
])('the keys move a bar from working day to working day: %s', async (_, hours, monday, before) => {
  const start = at(`2026-03-09 ${monday}`);
  const A = { start, finish: at('2026-03-14 04:00') };
  projectStore.getState().setSchedule(exampleProject({ A }, [], { calendars: [exampleCalendar(hours)] }));
  projectStore.getState().selectActivity('id-A');
  await runCommand(moveBarEarlier);
  expect(outcome().activity.start).toBe(at(before));
  await runCommand(moveBarLater);
  expect(outcome().activity.start).toBe(start);
});

const started = { status: 'in-progress', start: at('2026-03-02 08:00'), originalDurationHours: 80 } as const;

// At eight hours a day, Friday 13 plus four days is Tuesday 17: seven working days, 56 hours. An
// end at 10:20 on the 12th drops to 10:00, which leaves 26. Once started, the remaining hours run
// from the data date, so an end on the 11th leaves 24 and the original 80 stays.
test.each<[string, Partial<Activity>, number, string, number, number]>([
  ['over a weekend', {}, 4, '2026-03-17 17:00', 56, 56],
  ['to whole hours', { finish: at('2026-03-13 10:20') }, -1, '2026-03-12 10:00', 26, 26],
  ['in progress', started, -2, '2026-03-11 17:00', 24, 80],
  ['to before the data date', started, -9, '2026-03-09 08:00', 0, 80],
  ['that a new data date will put off', { ...started, finish: at('2026-03-06 17:00') }, -1, '2026-03-12 17:00', 32, 80],
])('a bar resized %s', (_, fields, days, finish, remainingDurationHours, originalDurationHours) => {
  open(fields);
  const { start } = outcome().activity;
  resizeBar('id-A', days);
  expect(outcome()).toMatchObject({
    activity: { start, finish: at(finish), remainingDurationHours, originalDurationHours, constraint: null },
    undo: ['Duration of A'],
  });
});

const noWork = 'A was not changed: its calendar "Idle" has no working time.';

// Where a reason is expected the change itself was refused; zero days, a missing finish or an
// unknown id end in changeBar before any commit, so the status stays empty.
test.each<[Partial<Activity>, typeof moveBar, number, string]>([
  [started, moveBar, 2, 'A has started; change its actual dates instead.'],
  [{ status: 'complete' }, resizeBar, 2, 'A is complete; change its actual dates instead.'],
  [{ calendarId: 'idle' }, moveBar, 2, noWork],
  [{ calendarId: 'idle' }, resizeBar, 2, noWork],
  [{}, moveBar, 0, ''],
  [{ finish: null }, moveBar, 2, ''],
  [{ id: 'another' }, resizeBar, 2, ''],
])('a drag that cannot apply changes nothing: %j', (fields, drag, days, status) => {
  open(fields);
  drag('id-A', days);
  expect(outcome()).toMatchObject({ undo: [], status });
});

test('a link is added once, and never to the activity itself', () => {
  open();
  addLink('id-A', 'id-A', 'FS');
  expect(outcome().status).toBe('');
  // A FF C already joins this pair, so a link of another type between the two is refused as well.
  addLink('id-A', 'id-C', 'FS');
  expect(outcome().status).toBe('A is already a predecessor of C.');
  addLink('id-A', 'id-B', 'SS');
  expect(outcome()).toMatchObject({ undo: ['Link A → B'], status: 'Linked A → B (SS). Press F9 to reschedule.' });
  expect(linkTexts(projectStore.getState().schedule!)).toEqual(['A FF C', 'A SS B']);
});
