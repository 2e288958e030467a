import { expect, test } from 'vitest';
import { at, exampleProject } from '../schedule/example-project.fixture';
import { futurePeriods, plannedByPeriod, spreadOverPeriods } from './bucket-periods';

const now = at('2026-01-20 10:00');
const activity = (start: string | null, finish: string | null) =>
  exampleProject({ A: { start: start ? at(start) : null, finish: finish ? at(finish) : null } }).activities[0];
const period = (name: string, start: string, finish: string) => ({
  id: name,
  name,
  start: at(start),
  finish: at(finish),
});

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
  expect(names([{ ...week, name: 'Week 12', start: week.finish, finish: at('2026-03-23') }, week, before])).toEqual([
    'Week 11',
    'Week 12',
  ]);
  expect(names([before])).toEqual(['Mar-26', 'Apr-26', 'May-26']);
});

test('remaining units are spread by the remaining time in each period, and a stored plan is found again', () => {
  const periods = [
    period('Mar', '2026-03-01', '2026-04-01'),
    period('Apr', '2026-04-01', '2026-05-01'),
    period('May', '2026-05-01', '2026-06-01'),
  ];
  const dataDate = at('2026-03-17');
  const units = spreadOverPeriods(100, { dataDate }, activity('2026-03-02', '2026-05-01'), periods);
  expect(units).toEqual([33.33, 66.67, 0]);
  expect(spreadOverPeriods(100, { dataDate }, activity('2026-03-02', '2026-03-09'), periods)).toEqual([0, 0, 0]);

  const buckets = [{ start: at('2026-04-01'), finish: at('2026-05-01'), qty: 7 }];
  expect(plannedByPeriod({ buckets }, periods)).toEqual([0, 7, 0]);
});
