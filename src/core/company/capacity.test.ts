/*
 * Checks how the demand of several projects is held against the capacity of their resources or
 * roles, month by month. Small schedules are built around one activity in June 2026 and one in
 * August, turned into demands by projectDemand and combined by capacityOfProjects. Most
 * expectations are read as short texts such as "180/176!", which put demand, capacity and overload
 * side by side. The last test uses a far-off date to show that figures are worked out when asked
 * for.
 */
import { expect, test } from 'vitest';
import { standardCalendar, type WorkCalendar } from '../calendar/calendar';
import { at, exampleAssignment, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Assignment, Resource } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { type CapacityMode, capacityOfProjects, isOverCapacity, projectDemand } from './capacity';

/** June 2026 has 22 working days of 8 hours. */
const june = 176;
const roles = ['RIG', 'WELD'].map((code) => ({ id: `id-${code}`, code, name: code.toLowerCase(), pricePerUnit: 0 }));

/** A project with one activity in June, and one in August when work is put there. */
function project(projectCode: string, resources: Resource[], work: Assignment[], rest: Partial<Schedule> = {}) {
  const activities = {
    june: { start: at('2026-06-01 08:00'), finish: at('2026-06-30 17:00') },
    august: { start: at('2026-08-03 08:00'), finish: at('2026-08-04 17:00') },
  };
  return exampleProject(activities, [], { projectCode, resources, roles, assignments: work, ...rest });
}

/**
 * The month is the key of an activity in project(), so it decides where the quantity falls.
 */
const hours = (remainingQty: number, resourceId: string, month = 'june') =>
  exampleAssignment(month, resourceId, { remainingQty });
const openRole = (remainingQty: number, roleId: string) => ({ ...hours(remainingQty, ''), roleId });

const capacityByMonth = (schedules: Schedule[], mode: CapacityMode) =>
  capacityOfProjects(schedules.map(projectDemand), mode);

/** Of each row, its label, and for each month what is asked of how much; "!" stands where that is too much. */
function shown(schedules: Schedule[], mode: CapacityMode): string[] {
  const { months, rows } = capacityByMonth(schedules, mode);
  return rows.map((row) => {
    // Demand is rounded for reading, since spreading work over months can leave fractions; the
    // overload mark is still taken from the unrounded figure.
    const figures = months.map(
      (_, month) => `${Math.round(row.demand(month))}/${row.capacity(month)}${isOverCapacity(row, month) ? '!' : ''}`,
    );
    return [row.label, ...figures].join(' ');
  });
}

test('projects that share a resource by its code add up their demand, and its capacity counts once', () => {
  const crew = exampleResource('1', { code: 'CREW', name: 'Crew', maxUnitsPerHour: 1 });
  const north = project('N', [crew, exampleResource('idle')], [hours(100, '1')]);
  // The limit of 5 must not show: the first project's record of CREW counts, so June stays at 176.
  const south = project('S', [{ ...crew, id: '9', maxUnitsPerHour: 5 }], [hours(80, '9'), hours(8, '9', 'august')]);
  // The copy has another projectId but the same code, and byProject groups by code. S therefore
  // shows 2 × 80 = 160 in June and 2 × 8 = 16 in August.
  const plan = capacityByMonth([north, south, { ...south, projectId: 'copy' }], 'resource');
  expect(plan.months.map(({ label }) => label)).toEqual(['Jun-26', 'Jul-26', 'Aug-26']);
  expect(plan.rows.map(({ key }) => key)).toEqual(['res:CREW']);
  const parts = [...plan.rows[0].byProject].map(([code, units]) => [code, ...[0, 1, 2].map(units).map(Math.round)]);
  expect(parts).toEqual([
    ['N', 100, 0, 0],
    ['S', 160, 0, 16],
  ]);
  // July has 23 working days and August 21, hence 184 and 168. The idle resource gets no row
  // because nothing is asked of it.
  expect(shown([north, south], 'resource')).toEqual(['CREW – Crew 180/176! 0/184 8/168']);
  // Without demand there is no extent, so the plan has neither months nor rows.
  expect(capacityByMonth([project('E', [crew], [])], 'resource')).toEqual({ months: [], rows: [] });
});

test('people with the same initials are told apart by their names, also where another project has but one of them', () => {
  // All three share the code R. The variable roofer holds "Rigger 9", and idle holds "Roofer".
  const [rigger, roofer, idle] = ['Rigger 10', 'Rigger 9', 'Roofer'].map((name) =>
    exampleResource(name, { code: 'R', name }),
  );
  const north = project('N', [rigger, roofer, idle], [hours(100, rigger.id), hours(june, roofer.id)]);
  const south = project('S', [rigger], [hours(80, rigger.id)]);
  // South knows a single R and would not need a name to tell it apart. It comes first here, so the
  // names must be gathered from all projects before rows are formed; otherwise its 80 hours would
  // miss the 100 of north.
  expect(shown([south, north], 'resource')).toEqual(['R – Rigger 9 176/176', 'R – Rigger 10 180/176!']);
  expect(capacityByMonth([south, north], 'resource').rows.map(({ key }) => key)).toEqual([
    'res:Rigger 9',
    'res:Rigger 10',
  ]);
  // Among roles the idle one still adds capacity, so three people stand against 100 + 176 + 80
  // hours.
  expect(shown([south, north], 'role')).toEqual([`(no role) 356/${3 * june}`]);
});

test('resources count for their first role, beside work that waits for somebody', () => {
  const people = [
    exampleResource('A', { roleIds: ['id-RIG', 'id-WELD'] }),
    exampleResource('B', { roleIds: ['id-RIG'] }),
    exampleResource('C', { roleIds: ['gone'] }),
    exampleResource('M', { type: 'material', roleIds: ['id-RIG'] }),
  ];
  const one = project('1', people, [hours(june, 'A'), hours(5, 'C'), hours(999, 'M'), openRole(june, 'id-RIG')]);
  const other = project('2', people.slice(0, 1), [openRole(7, 'id-WELD'), openRole(3, 'gone')]);
  // RIG has the 176 hours of A plus 176 open ones, against A and the idle B: equal is not over.
  // WELD has no capacity, as it is merely A's second role. C's unknown role puts it under "(no
  // role)", while the material and the open work for an unknown role are left out.
  expect(shown([one, other], 'role')).toEqual(['(no role) 5/176', 'RIG – rig 352/352', 'WELD – weld 7/0!']);
  expect(shown([one, other], 'resource')).toEqual(['A 176/176', 'C 5/176']);
});

test('capacity follows the calendar of the resource, else that of the project', () => {
  const shorter = (id: string, to: number): WorkCalendar => ({
    ...standardCalendar(id),
    week: standardCalendar().week.map((spans) => (spans.length > 0 ? [[8, to]] : [])),
  });
  const calendars = [shorter('2h', 10), shorter('4h', 12)];
  // Over 22 working days, 4 hours give 88 and 2 hours give 44. An unknown calendar falls back to
  // the project's default, a missing default to the first calendar in the list, and an empty list
  // to 8-hour days.
  const cases: [calendarId: string | null, rest: Partial<Schedule>, capacity: number][] = [
    ['4h', { calendars, defaultCalendarId: '2h' }, 88],
    ['gone', { calendars, defaultCalendarId: '4h' }, 88],
    [null, { calendars, defaultCalendarId: null }, 44],
    [null, { calendars: [], defaultCalendarId: null }, june],
  ];
  for (const [calendarId, rest, capacity] of cases) {
    const schedule = project('1', [exampleResource('A', { calendarId })], [hours(1, 'A')], rest);
    expect(capacityByMonth([schedule], 'resource').rows[0].capacity(0)).toBe(capacity);
  }
});

test('one date that is centuries away leaves all other figures as they are, and is no long work', () => {
  const crews = Array.from({ length: 500 }, (_, index) => exampleResource(`C${index + 100}`));
  const work = crews.map(({ id }) => hours(june, id));
  // The 200 hours exceed the 184 that December 9999 offers with its 23 working days, so C100 is
  // over in that month alone of the two compared.
  const buckets = [{ start: at('9999-12-01'), finish: at('9999-12-31'), qty: 200 }];
  const mistyped = { ...hours(200, 'C100'), id: 'mistyped', buckets };
  const { months, rows } = capacityByMonth([project('1', crews, [...work, mistyped])], 'resource');
  const last = months.length - 1;
  // Counting from June 2026 as 0, 7973 years lead to June 9999 and 6 more months to December.
  // Working out that many months for 500 rows in advance would be slow.
  expect([months[0].label, months[last].label, last]).toEqual(['Jun-26', 'Dec-9999', 7973 * 12 + 6]);
  expect(rows.slice(0, 2).map((row) => [0, last].map((month) => isOverCapacity(row, month)))).toEqual([
    [false, true],
    [false, false],
  ]);
  expect(rows[1].capacity(last)).toBe(184);
});
