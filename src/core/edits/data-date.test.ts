/*
 * Checks how a data date is set and shown, both as a plain data date and as a status date, for
 * single projects and for several open as one. A date shown at midnight stands for the day alone,
 * and an hour appears only where the day alone would mean another. One case sets days and shows
 * them again, as the two directions must agree.
 */
import { expect, test } from 'vitest';
import { givenTime, typedDateIn } from '../../basics/dates';
import { dayMs } from '../../basics/time';
import { mergeProjects } from '../merged-projects/merge';
import { splitProjects } from '../merged-projects/split';
import { at, exampleCalendar, exampleProject, nightShifts } from '../schedule/example-project.fixture';
import { statusDateOf } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';
import {
  shownDataDate,
  shownStatusDate,
  withDataDate,
  withDataDay,
  withoutStatusDate,
  withStatusDay,
} from './data-date';

test('projects that are open as one each take the data date, and keep their imported tables', () => {
  const latest = at('2026-04-06 08:00');
  const sourceXer = { PROJECT: [{ proj_id: '1' }] };
  const merged = mergeProjects(
    [
      exampleProject({ A: {} }, [], { projectCode: 'ONE', sourceXer }),
      exampleProject({ B: {} }, [], { projectCode: 'TWO', dataDate: latest }),
    ].map((schedule) => ({ schedule })),
  );
  // The date that the merged schedule shows already is still new to the first project.
  for (const dataDate of [at('2026-05-04 08:00'), latest]) {
    const moved = withDataDate(merged, dataDate);
    const [one, two] = splitProjects(moved).map(({ schedule }) => schedule);
    expect([moved.dataDate, one.dataDate, two.dataDate]).toEqual([dataDate, dataDate, dataDate]);
    // The imported tables must come through merging, moving and splitting as the very same object,
    // not as an equal copy.
    expect(one.sourceXer).toBe(sourceXer);
    // Setting the date that every member has already gives back the same schedule object.
    expect(withDataDate(moved, dataDate)).toBe(moved);
  }
});

test('of several projects, those lose their status dates that can do without', () => {
  const datesWithout = (...formats: ('mspdi' | 'xer')[]) => {
    const members = formats.map((sourceFormat) => ({ schedule: exampleProject({ A: {} }, [], { sourceFormat }) }));
    return splitProjects(withoutStatusDate(mergeProjects(members))).map(({ schedule }) => statusDateOf(schedule));
  };
  expect(datesWithout('mspdi', 'mspdi')).toEqual([null, null]);
  // Each project goes by its own format: the `xer` one keeps its date although its neighbour loses
  // the status date.
  expect(datesWithout('mspdi', 'xer')).toEqual([null, at('2026-03-09 08:00')]);
});

const monday = at('2026-03-09');
const inProject = { noStatusDate: false };
const worked = (hours: string) => ({ calendars: [exampleCalendar(Array(7).fill(hours))] });

// Each row ends with the clock times expected of `shownDataDate` and `shownStatusDate`, in this
// order. With `noStatusDate: false`, 17:00 needs no hour in either, but 08:00 needs one as a
// status date, because the day alone means its end there.
test.each<[what: string, project: Partial<Schedule>, hour: string, shown: [inP6: string, inProject: string]]>([
  ['where the day begins', {}, '08:00', ['', '']],
  ['where all days began once', worked('7-16'), '08:00', ['', '']],
  ['in the morning of work day and night', worked('0-24'), '08:00', ['08:00', '08:00']],
  ['at midnight, as P6 has it', { sourceFormat: 'xer' }, '00:00', ['', '']],
  ['at noon', {}, '12:00', ['12:00', '12:00']],
  ['at the end of the day', {}, '17:00', ['17:00', '17:00']],
  ['at the end of the day, as a status date', inProject, '17:00', ['', '']],
  ['where the day of a status date begins', inProject, '08:00', ['', '08:00']],
])('a data date %s is shown with its hour only where the day alone would mean another', (_, project, hour, shown) => {
  const schedule = exampleProject({ A: {} }, [], { ...project, dataDate: at(`2026-03-09 ${hour}`) });
  const times = shown.map((clock) => (clock ? at(`2026-03-09 ${clock}`) : monday));
  // A merge of one project must show the same as the project alone.
  for (const several of [schedule, mergeProjects([{ schedule }])])
    expect([shownDataDate(several), shownStatusDate(several)]).toEqual(times);
});

test('midnight that is typed holds, though midnight that is given means the day', () => {
  const noon = exampleProject({ A: {} }, [], { dataDate: at('2026-03-02 12:00') });
  const typed = givenTime(typedDateIn('09-Mar-26 00:00')!);
  // Only the typed date sets midnight. The plain day takes over the clock time of the old data
  // date, here 12:00.
  expect([typed, monday].map((date) => withDataDay(noon, date).dataDate)).toEqual([monday, at('2026-03-09 12:00')]);
  const planned = { ...noon, ...inProject };
  // As a status day, the plain day means the end of work at 17:00 and not the old 12:00.
  expect([typed, monday].map((date) => withStatusDay(planned, date).dataDate)).toEqual([
    monday,
    at('2026-03-09 17:00'),
  ]);
});

test('where nights are worked, a day that is typed is shown again in either layout, and the plan begins when it did', () => {
  const plannedStart = at('2026-03-09 20:00');
  const calendars = [exampleCalendar(nightShifts)];
  const planned = exampleProject({ A: {} }, [], { calendars, plannedStart, noStatusDate: true });
  // Seven starts from Monday on try each weekday once.
  for (const start of [0, 1, 2, 3, 4, 5, 6]) {
    const [first, next] = [start, start + 1].map((days) => monday + days * dayMs);
    const told = withStatusDay(planned, first);
    // The planned start lies on the first of these days at 20:00, and telling a status day must
    // not move it, whether that day is the same or a later one.
    expect([shownStatusDate(told), told.plannedStart]).toEqual([first, plannedStart]);
    // The day after is set as a data date on top of the status date, and both ways of showing must
    // give that day back.
    expect([shownDataDate(withDataDay(told, next)), shownStatusDate(withDataDay(told, next))]).toEqual([next, next]);
  }
});

test('the date of several projects has an hour only where all have it, so that none gets that of another', () => {
  const shownAt = (...hours: string[]) => {
    const projects = hours.map((hour) => exampleProject({ A: {} }, [], { dataDate: at(`2026-03-09 ${hour}`) }));
    return shownDataDate(mergeProjects(projects.map((schedule) => ({ schedule }))));
  };
  // Alone, the project at 14:00 would show its hour and the one at 08:00 would not, so together
  // they show just the day.
  expect([shownAt('08:00', '00:00'), shownAt('14:00', '08:00')]).toEqual([monday, monday]);
  expect(shownAt('14:00', '14:00')).toBe(at('2026-03-09 14:00'));
});
