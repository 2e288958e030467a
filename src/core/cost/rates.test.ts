import { expect, test } from 'vitest';
import { standardCalendar } from '../calendar/calendar';
import { at, exampleProject } from '../schedule/example-project.fixture';
import type { Assignment, Resource } from '../schedule/resources';
import { curveDistribution, spreadInPeriod, standardCurves } from './curves';
import { costOverTime, maxUnitsAt, priceAt, rateHolder, shiftCapacity, withPriceLevel } from './rates';

const crane: Resource = { id: 'c', code: 'C', name: 'Crane', type: 'equipment', unit: 'h', pricePerUnit: 100 };
const change = at('2026-03-01');

test('the latest rate that has begun sets the price and the limit', () => {
  const rates = [
    { from: at('2026-05-01'), pricePerUnit: 150 },
    { from: change, pricePerUnit: 120, maxUnitsPerHour: 2 },
  ];
  const dated = { ...crane, maxUnitsPerHour: 1, prices: [100, 90], rates };
  const before = change - 1;
  expect([priceAt(dated, before), priceAt(dated, change), priceAt(dated, at('2026-06-01'))]).toEqual([100, 120, 150]);
  expect([priceAt(dated, change, 2), priceAt(dated, change, 3), priceAt(null, change)]).toEqual([90, 0, 0]);
  expect([maxUnitsAt(dated, before), maxUnitsAt(dated, at('2026-06-01'))]).toEqual([1, 2]);
});

test('the prices of all levels are kept only while one beyond the first is set', () => {
  const levelled = withPriceLevel(crane, 2, 40);
  expect(levelled.prices).toEqual([100, 0, 40, 0, 0]);
  expect(withPriceLevel(levelled, 0, 120)).toMatchObject({ pricePerUnit: 120, prices: [120, 0, 40, 0, 0] });
  expect(withPriceLevel(levelled, 2, 0)).toStrictEqual(crane);
  expect(withPriceLevel(crane, 3, 0)).toBe(crane);
});

test('work is charged at the price of each day', () => {
  const holder = { pricePerUnit: 10, rates: [{ from: change, pricePerUnit: 20 }] };
  const cost = (from: string, to: string) => costOverTime(holder, 8, at(from), at(to));
  expect(cost('2026-02-28', '2026-03-02')).toBe(4 * 10 + 4 * 20);
  expect(cost('2026-03-01', '2026-03-02')).toBe(160);
  expect(cost('2026-02-28', '2026-02-28')).toBe(80);
  // A change during a day holds from the next one.
  const atNoon = { pricePerUnit: 10, rates: [{ from: at('2026-03-01 12:00'), pricePerUnit: 20 }] };
  expect(costOverTime(atNoon, 3, at('2026-02-28'), at('2026-03-03'))).toBeCloseTo(10 + 10 + 20);
});

test('an assignment is charged by its override, its role or its resource', () => {
  const roles = [{ id: 'r', code: 'R', name: 'Rigger', pricePerUnit: 30 }];
  const schedule = exampleProject({}, [], { resources: [crane], roles });
  const priceOf = (fields: Partial<Assignment>) =>
    rateHolder(schedule, { resourceId: 'c', roleId: 'r', ...fields } as Assignment)?.pricePerUnit;
  expect(priceOf({})).toBe(100);
  expect(priceOf({ resourceId: '' })).toBe(30);
  expect(priceOf({ rateSource: 'role' })).toBe(30);
  expect(priceOf({ rateSource: 'role', roleId: 'gone' })).toBe(100);
  expect(priceOf({ rateSource: 'override' })).toBe(0);
  expect(priceOf({ resourceId: '', roleId: null })).toBeUndefined();
});

test('curves spread a quantity over the duration', () => {
  const bell = curveDistribution(standardCurves[1]);
  expect(bell(0.5)).toBeCloseTo(0.5);
  expect(bell(0.25)).toBeCloseTo(13.5 / 132);
  const cutOff = curveDistribution({ id: 'x', name: '', values: Array(20).fill(9) });
  expect(cutOff(0.3)).toBeCloseTo(0.3);
  expect(spreadInPeriod(10, 5, 5, 0, 10, bell)).toBe(10);
  expect(spreadInPeriod(10, 5, 5, 10, 20, bell)).toBe(0);
});

test('a shift offers its units in the working hours of each of its periods', () => {
  const periods = [
    { start: 12, maxUnits: 1 },
    { start: 0, maxUnits: 3 },
  ];
  expect(shiftCapacity({ id: 's', name: '', periods }, standardCalendar(), at('2026-03-09'))).toBe(4 * 3 + 4 * 1);
});
