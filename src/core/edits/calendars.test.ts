/*
 * Checks that edits of work calendars keep their rules: how holidays and working exceptions of a
 * day affect each other, how typed hours are limited, and what becomes of records that name a
 * deleted calendar. Checks with toBe demand the very same object back from an edit that changes
 * nothing, while toEqual compares contents only. The last test merges two projects, where a
 * deletion can also be refused by an error.
 */
import { expect, test } from 'vitest';
import { standardCalendar, type WorkCalendar } from '../calendar/calendar';
import { mergeProjects } from '../merged-projects/merge';
import { at, exampleProject } from '../schedule/example-project.fixture';
import {
  addCalendar,
  deleteCalendar,
  holidayDays,
  withHoliday,
  withHoursPerDay,
  withoutHoliday,
  withoutWorkday,
  withWeekday,
  withWorkday,
} from './calendars';
import { changeRecord } from './change-records';

const [monday, tuesday] = [at('2026-04-06'), at('2026-04-07')];
/**
 * The holiday lies at 08:00 and not at the start of its day, so comparing exact times instead of
 * days would fail the first test.
 */
const calendar: WorkCalendar = {
  ...standardCalendar(),
  holidays: [at('2026-04-06 08:00')],
  exceptionNames: { [monday]: 'Easter' },
};
const night: WorkCalendar = { ...standardCalendar('night', 'Night'), hoursPerDay: 10 };

test('holidays and working exceptions of one day give way to each other, whatever time they hold', () => {
  expect(withHoliday(calendar, monday)).toBe(calendar);
  const worked = withWorkday(calendar, monday, [[8, 12]]);
  expect(worked).toEqual({ ...calendar, holidays: [], workdays: [{ date: monday, spans: [[8, 12]] }] });
  // Tuesday goes in first, so the expected order also shows that holidays are sorted. The
  // exception on Monday survives the new holiday.
  const both = withHoliday(withHoliday(worked, tuesday), monday);
  expect([holidayDays(both), both.workdays]).toEqual([[monday, tuesday], worked.workdays]);
  expect(withWorkday(both, monday, []).workdays).toEqual([{ date: monday, spans: [] }]);
  // The holiday comes back at the start of Monday, no longer at 08:00, and the emptied exceptions
  // remain as an empty list.
  expect(withoutWorkday(withoutHoliday(both, tuesday), monday)).toEqual({
    ...calendar,
    holidays: [monday],
    workdays: [],
  });
});

// 0 is replaced by 8 before the limits of 1 and 24 apply, whereas -3 counts as a typed number and
// is raised to 1.
test.each([
  [10, 10],
  [0.5, 1],
  [-3, 1],
  [0, 8],
  [99999, 24],
])('%d hours per day are stored as %d', (typed, stored) => {
  expect(withHoursPerDay(night, typed).hoursPerDay).toBe(stored);
});

test('a copy has all but the name of its source, and an edit that changes nothing is none', () => {
  const project = exampleProject({}, [], { calendars: [calendar] });
  const copied = addCalendar(project, 'new', calendar);
  expect(copied.calendars).toEqual([calendar, { ...calendar, id: 'new', name: 'Standard 5-day (copy)' }]);
  expect(changeRecord(copied, 'calendars', 'new', (one) => withWeekday(one, 0, []))).toBe(copied);
  const changed = changeRecord(copied, 'calendars', 'new', (one) => withWeekday(one, 0, [[8, 12]]));
  // The source keeps its free Sunday: the edit makes a new week instead of writing into the one
  // that the copy took over.
  expect(changed.calendars.map(({ week }) => week[0])).toEqual([[], [[8, 12]]]);
  expect(addCalendar({ ...project, calendars: [] }, 'new', undefined).calendars).toEqual([
    standardCalendar('new', 'New calendar'),
  ]);
});

test('what named a deleted calendar follows the default one', () => {
  const crew = { id: 'r', code: 'R', name: 'Crew', type: 'labor', unit: 'h', pricePerUnit: 0 } as const;
  const project = exampleProject({ A: { calendarId: 'night' }, B: { calendarId: 'std' } }, [], {
    calendars: [night, calendar],
    defaultCalendarId: 'night',
    resources: [{ ...crew, calendarId: 'night' }, crew],
    projectDefaults: { calendarId: 'night', idPrefix: 'X' },
  });
  const left = deleteCalendar(project, 'night');
  expect(left).toMatchObject({
    calendars: [calendar],
    defaultCalendarId: 'std',
    activities: [{ calendarId: null }, { calendarId: 'std' }],
    projectDefaults: { calendarId: null, idPrefix: 'X' },
  });
  expect(left.resources).toEqual([{ ...crew, calendarId: null }, crew]);
  // The last calendar cannot go, since nothing would be left to become the default.
  expect(deleteCalendar(left, 'std')).toBe(left);
});

test('of several projects open as one, none loses its default calendar', () => {
  const open = (calendars: WorkCalendar[]) => ({
    schedule: exampleProject({}, [], { calendars, defaultCalendarId: calendars[0].id }),
  });
  // The second project has another calendar under the id that the first one's default has.
  const both = mergeProjects([open([calendar, night]), open([{ ...night, id: 'std' }])]);
  const ids = both.calendars.map(({ id }) => id);
  expect(ids).toHaveLength(3);
  // A refusal takes two forms: an error when the calendar is a default of one of the projects, or
  // the unchanged schedule.
  const refused = ids.filter((id) => {
    try {
      return deleteCalendar(both, id) === both;
    } catch {
      return true;
    }
  });
  expect(refused).toEqual(ids.filter((id) => id !== 'night'));
});
