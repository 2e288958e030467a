/*
 * Checks that a calendar takes over the exceptions of its bases, and that exporting, storing and
 * updating keep them apart from its own. The tables come from a small builder: a chain of three
 * calendars and a ring of two. Each test reads them into a schedule, then exports that, edits and
 * rereads it, or opens it as a stored project. Results are compared as lists of exception days or
 * as the working time of each day in March.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../basics/time';
import { exceptionDays, standardWeek, type WorkCalendar } from '../../core/calendar/calendar';
import { withHoliday, withoutHoliday, withWeekday, withWorkday } from '../../core/edits/calendars';
import { at } from '../../core/schedule/example-project.fixture';
import type { Schedule, XerTables } from '../../core/schedule/schedule';
import { openStoredSchedule } from '../stored-schedule';
import { withCarriedOver } from '../update/carry-over';
import { exampleTables, rows } from './example-file.fixture';
import { openXerFile, readXerSchedule } from './read-schedule';
import { headerRow } from './tables';
import { exportXer } from './write-schedule';

const march = (day: number) => at(`2026-03-${String(day).padStart(2, '0')}`);

/** The day before the first of that month, as P6 counts days. */
const dayZero = 46081;

/** What P6 keeps of a calendar that has only exceptions of its own: free days of March 2026, and mornings that are worked. */
function exceptions(free: number[], mornings: number[] = []): string {
  // The second parentheses of an entry hold its working spans. Empty ones make a free day: 17
  // becomes (d|46098)(). The index runs on through both lists.
  const days = [
    ...free.map((day) => `(d|${dayZero + day})()`),
    ...mornings.map((day) => `(d|${dayZero + day})((0||0(s|08:00|f|12:00)()))`),
  ];
  const entries = days.map((day, place) => `(0||${place}${day})`).join('');
  // There is no DaysOfWeek in this text, which is why ownCalendar gives a calendar with a base the
  // week of 8 to 16.
  return `(0||CalendarData()((0||VIEW(ShowTotal|Y)())(0||Exceptions()(${entries}))))`;
}

/** The site has the region for its base, and that the country. */
function fileWith(ofCountry: number[]): XerTables {
  const calendar = (clndr_id: string, clndr_name: string, base_clndr_id: string, clndr_data: string) => ({
    ...{ clndr_id, clndr_name, base_clndr_id, clndr_data },
    clndr_type: 'CA_Base',
    day_hr_cnt: '8',
  });
  // Calendars 13 and 14 name each other as base, so a walk along the bases has to end there too.
  // The 5th is worked at the site but free in the region, which shows whose exception wins.
  return {
    ...exampleTables,
    ERMHDR: [headerRow()],
    CALENDAR: [
      calendar('10', 'Site', '11', exceptions([17], [5])),
      calendar('11', 'Region', '12', exceptions([5])),
      calendar('12', 'Country', '', exceptions(ofCountry)),
      calendar('13', 'Ring', '14', exceptions([3])),
      calendar('14', 'Other half', '13', exceptions([])),
    ],
    SCHEDOPTIONS: rows('schedoptions_id|proj_id|sched_retained_logic|sched_progress_override', '1|1|Y|Y'),
  };
}

const exported = (schedule: Schedule) => openXerFile(exportXer(schedule).bytes);
const daysOf = ({ holidays, workdays = [] }: WorkCalendar) => [holidays, workdays.map(({ date }) => date)];
const withCalendar = (schedule: Schedule, place: number, edit: (calendar: WorkCalendar) => WorkCalendar): Schedule => ({
  ...schedule,
  calendars: schedule.calendars.with(place, edit(schedule.calendars[place])),
});

test('a calendar has the exceptions of its bases beside its own, but not their week', () => {
  const file = fileWith([4, 5]);
  const read = readXerSchedule(file);
  const [ofSite, , ofCountry] = read.calendars;
  // The site gets the 4th from the country by way of the region, and its own morning on the 5th
  // wins over their free day.
  expect(read.calendars.slice(0, 4).map(daysOf)).toEqual([
    [[march(4), march(17)], [march(5)]],
    [[march(4), march(5)], []],
    [[march(4), march(5)], []],
    [[march(3)], []],
  ]);
  expect([ofSite.week[1], ofSite.week[6], ofCountry.week]).toEqual([[[8, 16]], [], standardWeek()]);
  // Without an edit, the inherited 4th must not end up in the site's own row.
  expect(exported(read).CALENDAR).toEqual(file.CALENDAR);
});

/** The working time of each day of the month. */
function monthOf(calendar: WorkCalendar) {
  // Exceptions are keyed by whole days since 1970, hence the division. A day without one has the
  // hours of its UTC weekday.
  const days = Array.from({ length: 31 }, (_, index) => march(index + 1));
  return days.map((day) => exceptionDays(calendar).get(day / dayMs) ?? calendar.week[new Date(day).getUTCDay()]);
}

const [site, region] = [0, 1];
// The country is free on the 4th and 11th here. Work on the 4th has to be written, as the site
// would otherwise inherit the free day; the 11th is the same in both and is left out. Once the
// region is free on the 19th, the site needs an exception to go on working then.
test.each<[string, number, (calendar: WorkCalendar) => WorkCalendar, ownDays: number[]]>([
  ['a holiday of the site', site, (one) => withHoliday(one, march(18)), [5, 17, 18]],
  ['work on a holiday of the country', site, (one) => withoutHoliday(one, march(4)), [4, 5, 17]],
  ['the usual week', site, (one) => ({ ...one, week: standardWeek() }), [5, 17]],
  ['a holiday of the region, on which the site works', region, (one) => withHoliday(one, march(19)), [5, 17, 19]],
])('%s comes back from P6, and the site has no more exceptions there than it needs', (_, place, edit, ownDays) => {
  const edited = withCalendar(readXerSchedule(fileWith([4, 11])), place, edit);
  const written = exported(edited);
  expect(readXerSchedule(written).calendars.map(monthOf)).toEqual(edited.calendars.map(monthOf));
  const inFile = [...written.CALENDAR[site].clndr_data.matchAll(/d\|(\d+)/g)].map(([, day]) => Number(day) - dayZero);
  expect(inFile).toEqual(ownDays);
});

test('a project that was stored without what its calendars have from their bases gets it, and the next update brings more', () => {
  const file = fileWith([4, 11]);
  const withoutBases = file.CALENDAR.map((row) => ({ ...row, base_clndr_id: '' }));
  const { rules, ...header } = headerRow();
  const earlier = readXerSchedule({ ...file, CALENDAR: withoutBases });
  // The calendars were read as if they had no bases, but the tables kept beside them have these.
  // With no rules in the header, isOfToday is false and opening catches up.
  const storedWith = (edit: (calendar: WorkCalendar) => WorkCalendar): Schedule => ({
    ...withCalendar(earlier, site, edit),
    scheduleOptions: { ...earlier.scheduleOptions, outOfSequence: 'retained-logic' },
    sourceXer: { ...file, ERMHDR: [header] },
  });
  const untouched = openStoredSchedule(structuredClone(storedWith((one) => one)));
  expect(untouched).toEqual(readXerSchedule(file));
  const { CALENDAR, SCHEDOPTIONS } = exported(untouched);
  expect([CALENDAR, SCHEDOPTIONS]).toEqual([file.CALENDAR, file.SCHEDOPTIONS]);

  const opened = openStoredSchedule(
    structuredClone(storedWith((one) => withWeekday(withWorkday(one, march(11), [[8, 10]]), 6, [[8, 12]]))),
  );
  // The edited 11th stays worked although the country is free then, and the 4th is added.
  expect(daysOf(opened.calendars[site])).toEqual([
    [march(4), march(17)],
    [march(5), march(11)],
  ]);
  // Friday was not edited and takes the hours of a calendar with a base; the edited Saturday
  // stays.
  expect(opened.calendars[site].week.slice(5)).toEqual([[[8, 16]], [[8, 12]]]);
  // In the new file the country is free on the 11th and 25th: the 4th goes, the 25th comes, and
  // the edit of the 11th holds.
  const updated = withCarriedOver(opened, readXerSchedule(fileWith([11, 25])));
  expect(daysOf(updated.calendars[site])).toEqual([
    [march(17), march(25)],
    [march(5), march(11)],
  ]);
});
