/*
 * Follows working time on its way from a calendar to an editable form and back: exceptions are
 * read, changed and applied, rows of typed times become the hours of weekdays, and the result is
 * saved to a project. Several tests use toBe, since an edit that changes nothing must hand back
 * the very same object. The dates lie in December 2026, where the 20th is a Sunday.
 */
import { expect, test } from 'vitest';
import { dayMs } from '../../../basics/time';
import { type Span, standardCalendar, standardWeek, type WorkCalendar } from '../../calendar/calendar';
import { at, exampleProject } from '../../schedule/example-project.fixture';
import {
  applyWorkingTime,
  type WorkingTimeException,
  withFinish,
  withStart,
  withWorking,
  workingTimeOf,
} from './exceptions';
import { calendarsInUse, saveWorkingTime } from './save-working-time';
import { isHalfTyped, timeRowsOf, typedTimeRow, withTimeRows } from './time-rows';
import { classifyWorkingDay } from './working-day';

const december = (day: number) => at(`2026-12-${day}`);
const morning: Span[] = [[8, 12]];
const [sunday, monday, tuesday, saturday] = [0, 1, 2, 6];

/**
 * Without spans the exception is nonworking, so a test chooses between the two kinds by giving
 * hours or leaving them out.
 */
function exception(name: string, from: number, to: number, spans: Span[] = []): WorkingTimeException {
  return { key: name, name, from: december(from), to: december(to), working: spans.length > 0, spans };
}

/** The exceptions of a calendar as its table shows them: "Christmas 24-26", "Stocktaking 28 08-12". */
function listed(calendar: WorkCalendar): string[] {
  return workingTimeOf(calendar).exceptions.map(({ name, from, to, working, spans }) => {
    const [first, last] = [from, to].map((day) => new Date(day).getUTCDate());
    return `${name} ${first}${last > first ? `-${last}` : ''}${working ? ` ${spans.join()}` : ''}`;
  });
}

test('holidays in a row are one exception; days without hours are holidays, not working days', () => {
  const calendar: WorkCalendar = {
    ...standardCalendar(),
    holidays: [26, 24, 25, 24, 31].map((day) => december(day) + dayMs / 3),
    workdays: [
      { date: december(28), spans: morning },
      { date: december(27), spans: [] },
    ],
    exceptionNames: { [december(28)]: 'Stocktaking' },
  };
  // The holidays come unsorted, at 08:00 and with the 24th twice, yet form one run, which the 27th
  // joins because its workday has no spans.
  expect(listed(calendar)).toEqual(['Nonworking 24-27', 'Stocktaking 28 8,12', 'Nonworking 31']);
  // The clone has equal content but another identity, so the comparison has to go by content.
  expect(applyWorkingTime(calendar, structuredClone(workingTimeOf(calendar)))).toBe(calendar);
});

test('what was edited reads the same when it is opened again', () => {
  const calendar: WorkCalendar = {
    ...standardCalendar(),
    holidays: [december(24)],
    exceptionNames: { [december(25)]: 'Old' },
  };
  const exceptions = [
    exception('Christmas', 24, 26),
    exception('Between the years', 27, 31),
    exception('Stocktaking', 28, 30, morning),
  ];
  const edited = applyWorkingTime(calendar, { week: calendar.week, exceptions });
  // Days 28 to 30 are stored both as holidays and as workdays. The run to the 31st stays whole
  // because the name on the 28th belongs to the work. A name is kept for the first day of an
  // exception, so the 29th and 30th come back as 'Working'. 'Old' would have split Christmas on
  // the 25th, but the names are built anew.
  expect(listed(edited)).toEqual([
    'Christmas 24-26',
    'Between the years 27-31',
    'Stocktaking 28 8,12',
    'Working 29 8,12',
    'Working 30 8,12',
  ]);
});

test('the ends of an exception never cross, and a typed year that passes through others moves only its own end', () => {
  const run = exception('Christmas', 24, 26);
  expect(withFinish(run, december(20)).to).toBe(run.from);
  // A start in 2027 drags the finish along. Passing the earlier finish as third argument, as the
  // last step does, brings it back once the year is right.
  const passing = withStart(run, at('2027-12-24'));
  expect(passing.to).toBe(passing.from);
  expect(withStart(passing, at('2026-12-23'), run.to)).toMatchObject({ from: december(23), to: run.to });
});

test('an exception gets the usual hours only when it has none', () => {
  expect(withWorking(exception('Holiday', 24, 24), true).spans).toEqual(standardWeek()[monday]);
  const stocktaking = exception('Stocktaking', 28, 28, morning);
  // Switching work off leaves the spans in place, which is why switching it on again restores the
  // morning.
  expect(withWorking(withWorking(stocktaking, false), true)).toEqual(stocktaking);
});

test('a day is what the exceptions make of it, and else the week', () => {
  const time = {
    exceptions: [exception('Christmas', 21, 23), exception('Stocktaking', 22, 22, morning)],
    week: standardWeek().with(saturday, morning),
  };
  // The 20th is a Sunday without hours. The 22nd lies in both exceptions, and the one with work
  // wins. The 26th is a Saturday whose morning differs from Monday, the first day with hours.
  const kinds = [20, 21, 22, 24, 26].map((day) => {
    const { kind, exception: deciding } = classifyWorkingDay(time, december(day));
    return [kind, deciding?.name];
  });
  expect(kinds).toEqual([
    ['off', undefined],
    ['exception-off', 'Christmas'],
    ['exception-work', 'Stocktaking'],
    ['work', undefined],
    ['edited', undefined],
  ]);
});

test.each([
  ['1', [[8, 12]]],
  ['13:0', [[8, 12]]],
  ['13:00', [[8, 13]]],
  ['7:00', [[8, 12]]],
  ['24:00', [[8, 24]]],
  ['24:30', [[8, 12]]],
  ['', [[8, 12]]],
])('a row from 08:00 to 12:00 whose end becomes "%s" means %j', (to, spans) => {
  // The start stays 08:00, so an empty end leaves the row half typed, not empty, and the former
  // span holds. The same goes for 7:00, which is not after the start, while 24:00 is allowed as
  // the end of a day.
  const row = typedTimeRow(timeRowsOf(morning)[0], { to });
  expect([row.span]).toEqual(spans);
  expect(isHalfTyped(row)).toBe(!['13:00', '24:00'].includes(to));
});

test('typed rows go to the chosen days, which keep what they have beyond them; an emptied row takes its hours away', () => {
  const shifts: Span[] = [
    [0, 2],
    [4, 6],
    [8, 10],
    [12, 14],
  ];
  const week = standardWeek().with(tuesday, shifts);
  const rows = timeRowsOf(shifts);
  const typed = rows.with(1, typedTimeRow(rows[1], { from: '', to: '' }));
  // Three rows cover the first three shifts. The second was emptied and drops out; the fourth lies
  // beyond the rows, so Tuesday keeps it and Sunday never gets it.
  const changed = withTimeRows(week, new Set([sunday, tuesday]), typed);
  expect([changed[sunday], changed[tuesday], changed[monday]]).toEqual([
    [shifts[0], shifts[2]],
    [shifts[0], shifts[2], shifts[3]],
    week[monday],
  ]);
});

test('OK takes what was edited, and nothing from a dialog in which nothing was', () => {
  const [day, night] = [standardCalendar(), { ...standardCalendar('night', 'Night'), hoursPerDay: 10 }];
  const project = exampleProject({}, [], { calendars: [day, night], defaultCalendarId: 'night' });
  const { week } = day;
  const save = (exceptions: WorkingTimeException[], changed = week) =>
    saveWorkingTime(project, { added: [], edited: new Map([[day.id, { exceptions, week: changed }]]) });
  expect(save([])).toBe(project);
  const saved = save([exception('Holiday', 24, 24)]);
  expect(saved).toMatchObject({ defaultCalendarId: 'night', calendars: [{ holidays: [december(24)] }, {}] });

  // The hours of a day follow a week that was changed, unless that has no working day.
  const hoursPerDay = ({ calendars }: typeof project) => calendars.map((calendar) => calendar.hoursPerDay);
  // Five days of 8 hours and a Saturday of 4 make 44 hours on 6 days, or 7.33.
  expect(hoursPerDay(save([], week.with(saturday, morning)))).toEqual([7.33, 10]);
  const idle = saveWorkingTime(project, {
    added: [],
    edited: new Map([[night.id, { exceptions: [], week: week.map(() => []) }]]),
  });
  expect(hoursPerDay(idle)).toEqual([8, 10]);
  const withHoliday = new Map([[night.id, { exceptions: [exception('Holiday', 24, 24)], week }]]);
  // The night calendar keeps its 10 hours although its week would average 8: a holiday alone does
  // not set off the averaging.
  expect(hoursPerDay(saveWorkingTime(project, { added: [], edited: withHoliday }))).toEqual([8, 10]);
});

test('a project without calendars works on the standard one, which a new one does not push aside', () => {
  const bare = exampleProject({}, [], { calendars: [], defaultCalendarId: null });
  const night = standardCalendar('night', 'Night');
  // The standard calendar is not written into the project as long as nothing else changes.
  expect(saveWorkingTime(bare, { added: [], edited: new Map() })).toBe(bare);
  const [standard] = calendarsInUse(bare);
  // With a new calendar the standard one is stored too, in first place, and that place makes it
  // the default where none was set.
  expect(saveWorkingTime(bare, { added: [night], edited: new Map() })).toMatchObject({
    calendars: [standard, night],
    defaultCalendarId: standard.id,
  });
});
