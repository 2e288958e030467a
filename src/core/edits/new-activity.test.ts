/*
 * Checks what addActivityAfter gives a new activity from its anchor, the project's defaults or,
 * among merged projects, the anchor's own member. Each test builds a small project, adds to it and
 * compares the activity and links that come back.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../calendar/calendar';
import { mergeProjects } from '../merged-projects/merge';
import { at, exampleProject, linkTexts } from '../schedule/example-project.fixture';
import { addActivityAfter } from './new-activity';

const now = at('2026-01-01');

test('a new activity follows another one, in its WBS element and on its calendar', () => {
  const finish = at('2026-03-13 17:00');
  // No project defaults are set, so the built-in five days apply: 5 × 10 hours a day make the 50
  // expected below.
  const project = exampleProject({ A1000: { wbsId: 'w', calendarId: 'long', finish } }, [], {
    calendars: [standardCalendar(), { ...standardCalendar(), id: 'long', hoursPerDay: 10 }],
  });
  const { schedule, activity } = addActivityAfter(project, project.activities[0], now);
  expect(activity).toMatchObject({ wbsId: 'w', calendarId: 'long', start: finish, finish, remainingDurationHours: 50 });
  expect(linkTexts(schedule)).toEqual(['A1000 FS A1010']);
});

test('on its own it starts at the data date, and a milestone takes no time', () => {
  const project = exampleProject({}, [], { projectDefaults: { activityType: 'finish-milestone', durationDays: 3 } });
  const { schedule, activity } = addActivityAfter(project, null, now);
  // Without activities to count on from, the code is the default prefix and first number. The
  // three days do not count, as a milestone gets 0 hours whatever they are.
  expect(activity).toMatchObject({ code: 'A1000', wbsId: null, start: project.dataDate, originalDurationHours: 0 });
  expect(schedule.relationships).toEqual([]);
});

test('while several projects are open, it starts as its own project has it', () => {
  const members = [2, 3].map((durationDays) => {
    const calendars = [{ ...standardCalendar(`${durationDays}`), hoursPerDay: 4 * durationDays }];
    const own = { calendars, defaultCalendarId: calendars[0].id, projectDefaults: { durationDays } };
    return { schedule: exampleProject({ A1000: {} }, [], own) };
  });
  const project = mergeProjects(members);
  // Each call starts from the same merged project, so neither addition sees the other.
  const added = project.activities.map((one) => addActivityAfter(project, one, now).activity);
  expect(added.map((one) => [one.calendarId, one.originalDurationHours])).toEqual([
    ['2', 2 * 8],
    ['3', 3 * 12],
  ]);
});
