/*
 * Applies the edits that set how a project is scheduled (the days of a run, the options with their
 * float path end, the limit of a resource) to small fixture projects and compares the results.
 * Several tests merge two projects into one, edit that and split or inspect it, to see that each
 * member gets its own right value. Some also compare identity, since a new object and the old one
 * mean different things to the caller.
 */
import { expect, test } from 'vitest';
import { hourMs } from '../../basics/time';
import { mergeProjects } from '../merged-projects/merge';
import { splitProjects } from '../merged-projects/split';
import { at, exampleCalendar, exampleProject } from '../schedule/example-project.fixture';
import { defaultScheduleOptions } from '../schedule/options';
import type { Schedule } from '../schedule/schedule';
import { floatPathEndSuggestions, withResourceLimit, withRunDays, withScheduleOptions } from './schedule-settings';

const together = (...schedules: Schedule[]) => mergeProjects(schedules.map((schedule) => ({ schedule })));

// A day given as midnight takes its time from the present date, so 07:00 on 2 March becomes 07:00
// on 9 March, and without a present date it begins at 08:00. A time such as 14:00 is taken as it
// stands.
test.each([
  ['2026-03-02 00:00', '2026-03-02', '2026-03-02 00:00'],
  ['2026-03-02 00:00', '2026-03-09', '2026-03-09 00:00'],
  ['2026-03-02 07:00', '2026-03-09', '2026-03-09 07:00'],
  [null, '2026-03-09', '2026-03-09 08:00'],
  ['2026-03-02 07:00', '2026-03-09 14:00', '2026-03-09 14:00'],
  ['2026-03-02 07:00', '2026-03-02 08:00', '2026-03-02 08:00'],
])('the data date %s, set to %s, becomes %s', (present, day, expected) => {
  const project = exampleProject({}, [], { dataDate: present === null ? null : at(present) });
  const changed = withRunDays(project, { dataDate: at(day), forecastStart: null });
  expect(changed).toEqual({ ...project, dataDate: at(expected) });
  // The first row sets the very date the project has, and even then a new object must come back.
  expect(changed).not.toBe(project);
});

test('only the days that are given are set; the data date reaches every open project', () => {
  const project = exampleProject({});
  expect(withRunDays(project, { dataDate: null, forecastStart: null })).toBe(project);
  expect(withRunDays(project, { dataDate: null, forecastStart: at('2026-04-01') })).toEqual({
    ...project,
    plannedStart: at('2026-04-01 08:00'),
  });
  const afternoon = at('2026-04-01 13:00');
  expect(withRunDays(project, { dataDate: null, forecastStart: afternoon }).plannedStart).toBe(afternoon);
  const both = together(project, { ...project, dataDate: at('2026-01-05 08:00') });
  const members = splitProjects(withRunDays(both, { dataDate: project.dataDate, forecastStart: null }));
  expect(members.map(({ schedule }) => schedule.dataDate)).toEqual([project.dataDate, project.dataDate]);
});

test('chosen again, the data date begins a stored day with the hours of the site, for each open project', () => {
  const calendars = [exampleCalendar(['7-12, 13-16'])];
  const [eight, seven] = [at('2026-03-02 08:00'), at('2026-03-02 07:00')];
  const stored = exampleProject({}, [], { calendars, dataDate: eight, plannedStart: eight });
  for (const opened of [stored, together(stored, stored)]) {
    // Both dates are stored as 08:00 while the calendar begins at 07:00, so choosing the same day
    // anew has to move the planned start along with the data date.
    const chosen = withRunDays(opened, { dataDate: at('2026-03-02'), forecastStart: null });
    const begun = splitProjects(chosen).map(({ schedule }) => [schedule.dataDate, schedule.plannedStart]);
    expect(new Set(begun.flat())).toEqual(new Set([seven]));
  }
});

test('chosen for projects that begin at other hours, a day begins with those of each', () => {
  // The calendars work from 7 to 11 and from 20 to 24 on all seven weekdays, so one shared time
  // could not suit both projects.
  const [early, late] = [7, 20].map((hour) =>
    exampleProject({}, [], {
      calendars: [exampleCalendar(Array(7).fill(`${hour}-${hour + 4}`))],
      dataDate: at('2026-03-02') + hour * hourMs,
    }),
  );
  const chosen = withRunDays(together(early, late), { dataDate: at('2026-03-03'), forecastStart: null });
  expect(chosen.projects!.map(({ rest }) => rest.dataDate)).toEqual([at('2026-03-03 07:00'), at('2026-03-03 20:00')]);
});

// Merged IDs begin with p1~ or p2~, so the code A fits two activities. The end that is already set
// wins, hence p2~id-A, while B was not the end and gets the first match, in p1.
test.each([
  ['A', 'p2~id-A'],
  [' b ', 'p1~id-B'],
  ['C', null],
  ['', null],
])('float paths that ended with A of the second project end, after "%s" is typed, with %s', (typed, expected) => {
  const project = exampleProject({ A: {}, B: {} });
  const both = { ...together(project, project), scheduleOptions: { floatPaths: { endActivityId: 'p2~id-A' } } };
  const options = { ...defaultScheduleOptions, floatPaths: { endActivityId: null, count: 3 } };
  expect(withScheduleOptions(both, options, typed).scheduleOptions).toEqual({
    ...options,
    floatPaths: { endActivityId: expected, count: 3 },
  });
});

test('finish milestones and the longest path are suggested as the end, 300 at most', () => {
  const { activities } = exampleProject({ A: { longestPath: true }, B: {}, C: { type: 'finish-milestone' } });
  expect(floatPathEndSuggestions(activities).map(({ code }) => code)).toEqual(['A', 'C']);
  // Of these 600 activities 400 qualify, so the cut at 300 is really reached.
  expect(floatPathEndSuggestions(Array(200).fill(activities).flat())).toHaveLength(300);
});

test('a limit of a resource holds at all times, whatever its dated rates said', () => {
  const crew = { id: 'r', code: 'R', name: 'Crew', type: 'labor', unit: 'h', pricePerUnit: 10 } as const;
  const from = at('2026-01-01');
  const dated = { ...crew, maxUnitsPerHour: 2, rates: [{ from, pricePerUnit: 12, maxUnitsPerHour: 4 }] };
  const limited = (limit: number | null) =>
    withResourceLimit(exampleProject({}, [], { resources: [dated] }), 'r', limit).resources;
  const rates = [{ from, pricePerUnit: 12 }];
  // A strict comparison also fails on keys that are present but undefined. The dated rate must
  // lose its limit of 4 and keep its price of 12, and a null limit must remove the key altogether.
  expect(limited(3)).toStrictEqual([{ ...crew, maxUnitsPerHour: 3, rates }]);
  expect(limited(-1)).toStrictEqual([{ ...crew, maxUnitsPerHour: 0, rates }]);
  expect(limited(null)).toStrictEqual([{ ...crew, rates }]);
});
