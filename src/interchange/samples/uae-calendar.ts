import type { Span, WorkCalendar } from '../../core/calendar/calendar';

const holidays = {
  2025: '12-02 12-03',
  2026: '01-01 03-19 03-20 03-21 05-26 05-27 05-28 05-29 06-16 08-25 12-02 12-03',
  2027: '01-01 03-09 03-10 03-11 05-15 05-16 05-17 05-18',
};

/** Monday to Saturday, 7 to 12 and 13 to 16, with the public holidays of the years in which the samples are built. */
export function uaeSixDayCalendar(): WorkCalendar {
  const workday = (): Span[] => [
    [7, 12],
    [13, 16],
  ];
  return {
    id: '2',
    name: 'UAE 6-day (Mon–Sat)',
    week: [[], ...Array.from({ length: 6 }, workday)],
    holidays: Object.entries(holidays).flatMap(([year, days]) =>
      days.split(' ').map((day) => Date.parse(`${year}-${day}`)),
    ),
    hoursPerDay: 8,
  };
}
