/*
 * Checks how the remaining units of an assignment are laid out over calendar months or a project's
 * financial periods. In the longer tests, presentPlan first moves a stored plan to where the work
 * lies now, futurePeriods then lists the periods to show, including later ones that the plan
 * reaches, and plannedByPeriod reads the units for each. That order matters, since the periods are
 * chosen from the moved plan. spreadEvenly gives the alternative that ignores the plan.
 */
import { expect, test } from 'vitest';
import { dayMs, hourMs } from '../../basics/time';
import { mergeProjects } from '../merged-projects/merge';
import { at, exampleAssignment, exampleProject } from '../schedule/example-project.fixture';
import type { Schedule } from '../schedule/schedule';
import { futurePeriods, plannedByPeriod, presentPlan, spreadEvenly } from './bucket-periods';

/**
 * Lies before the other dates used here, so it shows in the result only when neither a data date
 * nor a start is given.
 */
const now = at('2026-01-20 10:00');
const activity = (start: string | null, finish: string | null) =>
  exampleProject({ A: { start: start ? at(start) : null, finish: finish ? at(finish) : null } }).activities[0];
const period = (name: string, start: string, finish: string) => ({
  id: name,
  name,
  start: at(start),
  finish: at(finish),
});

// The first period holds the later of data date and start: a start in February is passed over for
// the data date in March, while a start on 30 April wins over it. Two more months follow the one
// of the finish, so a finish in May leads to July.
test.each<[string, string | null, string | null, string | null, string[]]>([
  ['the data date', '2026-03-09 08:00', '2026-02-02', '2026-03-20', ['Mar-26', 'Apr-26', 'May-26']],
  ['a later start', '2026-03-09 08:00', '2026-04-30', '2026-05-05', ['Apr-26', 'May-26', 'Jun-26', 'Jul-26']],
  ['today, without any date', null, null, null, ['Jan-26', 'Feb-26', 'Mar-26']],
])(
  'work can be planned by month from %s until two months after its finish',
  (_from, dataDate, start, finish, names) => {
    const periods = futurePeriods({ dataDate: dataDate ? at(dataDate) : null }, activity(start, finish), now);
    expect(periods.map(({ name }) => name)).toEqual(names);
  },
);

test('financial periods take the place of months where there are any ahead', () => {
  const week = period('Week 11', '2026-03-09', '2026-03-16');
  const before = period('Week 10', '2026-03-02', '2026-03-09');
  const names = (financialPeriods: (typeof week)[]) =>
    futurePeriods({ dataDate: at('2026-03-09'), financialPeriods }, activity('2026-03-09', '2026-03-10'), now).map(
      ({ name }) => name,
    );
  // The weeks are given out of order and must come back sorted. Week 10 ends at the very moment of
  // the data date and counts as past; when it is the only one, months are used instead.
  expect(names([{ ...week, name: 'Week 12', start: week.finish, finish: at('2026-03-23') }, week, before])).toEqual([
    'Week 11',
    'Week 12',
  ]);
  expect(names([before])).toEqual(['Mar-26', 'Apr-26', 'May-26']);
});

test('a plan by period moves along with the work, is shown whole, and can be spread evenly', () => {
  const month = (start: string, finish: string, qty: number) => ({ start: at(start), finish: at(finish), qty });
  const buckets = [
    month('2026-03-01', '2026-04-01', 20),
    month('2026-04-01', '2026-05-01', 12),
    month('2027-01-01', '2027-02-01', 8),
  ];
  const work = exampleAssignment('A', 'crew', { remainingQty: 40, buckets, bucketsFrom: at('2026-03-09 08:00') });
  const shown = (start: string, assignment = work, rest: Partial<Schedule> = {}) => {
    // The 24 hours take three days, from 08:00 on the first to 17:00 on the third.
    const project = exampleProject(
      { A: { hours: 24, start: at(start), finish: at(start) + 2 * dayMs + 9 * hourMs } },
      [],
      rest,
    );
    const [own] = project.activities;
    const planned = presentPlan(project, own, assignment, now);
    const periods = futurePeriods(project, own, now, planned);
    const units = plannedByPeriod(planned, periods);
    const evenly = spreadEvenly(project, own, assignment, periods);
    // A line holds the name of the period, the units planned there, and the units of an even
    // spread.
    return periods.map(({ name }, place) => `${name} ${units[place]} ${evenly[place]}`);
  };
  // Work still begins in March, so the plan stays put. Evenly, two of the three days lie in March
  // and get 40 × 2/3, or 26.67. January has no work by the dates, but is listed because 8 units
  // are planned there.
  expect(shown('2026-03-30 08:00')).toEqual([
    'Mar-26 20 26.67',
    'Apr-26 12 13.33',
    'May-26 0 0',
    'Jun-26 0 0',
    'Jan-27 8 0',
  ]);
  // From March to May the plan moves by two months as a whole, gaps included, so January becomes
  // March.
  expect(shown('2026-05-04 08:00')).toEqual(['May-26 20 40', 'Jun-26 12 0', 'Jul-26 0 0', 'Mar-27 8 0']);
  // Some days late are no whole period: what was planned until then is done first.
  const late = { ...work, bucketsFrom: at('2026-03-31 08:00') };
  // The start is one day late, yet in another month. The plan does not move; the 20 units of March
  // join the 12 of April.
  expect(shown('2026-04-01 08:00', late).slice(0, 2)).toEqual(['Apr-26 32 40', 'May-26 0 0']);
  // Plans of earlier builds do not say when their work was to begin: at the latest with what was planned first.
  const { bucketsFrom, ...older } = work;
  expect(shown('2026-05-04 08:00', older)[0]).toBe('May-26 20 40');
  // Here the first planned units lie after the start. The plan is not pulled forward to meet it,
  // so March shows 0.
  expect(shown('2026-03-30 08:00', { ...older, buckets: buckets.slice(1) }).slice(0, 2)).toEqual([
    'Mar-26 0 26.67',
    'Apr-26 12 13.33',
  ]);
  // Beyond the last financial period, plans go on by month.
  const financialPeriods = [period('March', '2026-03-01', '2026-04-01'), period('April', '2026-04-01', '2026-05-01')];
  expect(shown('2026-04-06 08:00', work, { financialPeriods })).toEqual(['April 20 40', 'May-26 12 0', 'Feb-27 8 0']);
});

test('a project that is open with others keeps its own periods', () => {
  const financialPeriods = [
    period('March I', '2026-03-01', '2026-03-16'),
    period('March II', '2026-03-16', '2026-04-01'),
    period('April I', '2026-04-01', '2026-04-16'),
  ];
  const [{ start, finish }] = financialPeriods;
  const plan = { buckets: [{ start, finish, qty: 40 }], bucketsFrom: at('2026-03-09 08:00') };
  const project = exampleProject({ A: { start: at('2026-03-16 08:00'), finish: at('2026-03-20 17:00') } }, [], {
    financialPeriods,
    assignments: [exampleAssignment('A', 'crew', { remainingQty: 40, ...plan })],
  });
  const both = mergeProjects([{ schedule: project }, { schedule: exampleProject({}) }]);
  const [own] = both.activities;
  const planned = presentPlan(both, own, both.assignments[0], now);
  const periods = futurePeriods(both, own, now, planned);
  expect(periods.map(({ name }) => name)).toEqual(['March II', 'April I']);
  expect(plannedByPeriod(planned, periods)).toEqual([40, 0]);
});
