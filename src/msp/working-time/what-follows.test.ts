/*
 * Checks the sentence about changed calendars: a new holiday or an added calendar gives none, one
 * calendar with other hours per day is named, and two are only counted.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../../core/calendar/calendar';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { whatFollows } from './what-follows';

// The standard calendars must not have 9 or 10 hours per day already.
test('calendars whose days count other hours now are named, or counted', () => {
  const [site, night] = [standardCalendar('1', 'Site'), standardCalendar('2', 'Night')];
  const before = exampleProject({}, [], { calendars: [site, night] });
  const news = (...calendars: typeof before.calendars) => whatFollows(before, { ...before, calendars });
  const longer = { ...site, hoursPerDay: 9 };
  expect(news({ ...site, holidays: [0] }, night, standardCalendar('3'))).toBe('');
  expect(news(longer, night)).toBe('A day of "Site" now counts 9 hours.');
  expect(news(longer, { ...night, hoursPerDay: 10 })).toMatch(/^In 2 calendars/);
});
