/*
 * Checks that settling a calendar gives what one gets by repeating the edits of here on the newer
 * issue. Each edit is a pair, one for P6 and one for here, and both start from the same older
 * calendar with one holiday. The pairs touch different days, so neither side may lose anything.
 */
import { expect, test } from 'vitest';
import { standardCalendar, type WorkCalendar } from '../../core/calendar/calendar';
import { withHoliday, withoutHoliday, withWeekday, withWorkday } from '../../core/edits/calendars';
import { at } from '../../core/schedule/example-project.fixture';
import { settledCalendar } from './settled-calendar';

const [epiphany, flood, strike, saturday] = ['2026-01-06', '2026-02-03', '2026-03-05', '2026-03-07'].map(at);
const older = withHoliday(standardCalendar(), epiphany);

const edits: Record<
  string,
  [inP6: (calendar: WorkCalendar) => WorkCalendar, here: (calendar: WorkCalendar) => WorkCalendar]
> = {
  'a closed weekday beside a Saturday that works here': [
    (one) => withWeekday(one, 5, []),
    (one) => withWeekday(one, 6, [[8, 12]]),
  ],
  'a holiday of each side, and one that was removed here': [
    (one) => withHoliday(one, strike),
    (one) => withHoliday(withoutHoliday(one, epiphany), flood),
  ],
  'a working day that was entered here': [
    (one) => withHoliday(one, flood),
    (one) => withWorkday(one, saturday, [[8, 12]]),
  ],
};

test.each(Object.entries(edits))('an update keeps %s', (_, [inP6, here]) => {
  expect(settledCalendar(older, inP6(older), here(older))).toEqual(here(inP6(older)));
});

test('what both sides have changed is as P6 has it', () => {
  // The Saturday was changed on both sides, as a single date and as a weekday, so the hours from 7
  // to 10 replace those from 8 to 12 and are not merged with them.
  const newer = withWeekday(withHoliday(older, saturday), 6, [[7, 10]]);
  const own = withWeekday(withWorkday(older, saturday, [[8, 12]]), 6, [[8, 12]]);
  expect(settledCalendar(older, newer, own)).toEqual(newer);
});
