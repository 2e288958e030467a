/*
 * Tests what a unit costs and how many units a resource can give. Prices and limits are looked up
 * by date and level, an assignment's holder is chosen by its rate source, and supply is limits
 * multiplied by working hours. The curve test checks shares of a quantity by shares of a duration.
 */
import { expect, test } from 'vitest';
import { standardCalendar } from '../calendar/calendar';
import { at, exampleCalendar, exampleProject, exampleResource } from '../schedule/example-project.fixture';
import type { Assignment, Resource } from '../schedule/resources';
import { curveDistribution, standardCurves } from './curves';
import { maxUnitsAt, priceAt, pricesOf, supplyOf, withPriceLevel } from './rates';

const crane: Resource = { id: 'c', code: 'C', name: 'Crane', type: 'equipment', unit: 'h', pricePerUnit: 100 };
const change = at('2026-03-01');

test('the latest rate that has begun sets the price and the limit', () => {
  // Listed latest first, since the lookup has to sort them before it stops at the first rate yet
  // to begin.
  const rates = [
    { from: at('2026-05-01'), pricePerUnit: 150 },
    { from: change, pricePerUnit: 120, maxUnitsPerHour: 2 },
  ];
  const dated = { ...crane, maxUnitsPerHour: 1, prices: [100, 90], rates };
  const before = change - 1;
  expect([priceAt(dated, before), priceAt(dated, change), priceAt(dated, at('2026-06-01'))]).toEqual([100, 120, 150]);
  // Levels count from 1 here. The March rate has no price list, so level 2 keeps the holder's 90,
  // and level 3, which is not listed, is 0.
  expect([priceAt(dated, change, 2), priceAt(dated, change, 3), priceAt(null, change)]).toEqual([90, 0, 0]);
  // The May rate sets no limit, so the 2 from March still holds in June.
  expect([maxUnitsAt(dated, before), maxUnitsAt(dated, at('2026-06-01'))]).toEqual([1, 2]);
});

test('the prices of all levels are kept only while one beyond the first is set', () => {
  // Places count from 0 here, so 2 is the third price.
  const levelled = withPriceLevel(crane, 2, 40);
  expect(levelled.prices).toEqual([100, 0, 40, 0, 0]);
  expect(withPriceLevel(levelled, 0, 120)).toMatchObject({ pricePerUnit: 120, prices: [120, 0, 40, 0, 0] });
  // Strict equality also requires the prices key to be gone, not merely undefined.
  expect(withPriceLevel(levelled, 2, 0)).toStrictEqual(crane);
  expect(withPriceLevel(crane, 3, 0)).toBe(crane);
});

test('an assignment is charged by its override, its role or its resource', () => {
  const roles = [{ id: 'r', code: 'R', name: 'Rigger', pricePerUnit: 30 }];
  const schedule = exampleProject({}, [], { resources: [crane], roles });
  const priceOf = (fields: Partial<Assignment>) =>
    pricesOf(schedule, { resourceId: 'c', roleId: 'r', ...fields } as Assignment)?.holder.pricePerUnit;
  expect(priceOf({})).toBe(100);
  expect(priceOf({ resourceId: '' })).toBe(30);
  expect(priceOf({ rateSource: 'role' })).toBe(30);
  // A role that cannot be found falls back to the resource.
  expect(priceOf({ rateSource: 'role', roleId: 'gone' })).toBe(100);
  expect(priceOf({ rateSource: 'override' })).toBe(0);
  expect(priceOf({ resourceId: '', roleId: null })).toBeUndefined();
});

test('curves spread a quantity over the duration', () => {
  const bell = curveDistribution(standardCurves[1]);
  expect(bell(0.5)).toBeCloseTo(0.5);
  expect(bell(0.25)).toBeCloseTo(13.5 / 132);
  // Equal values spread evenly whatever their sum, here 180.
  const cutOff = curveDistribution({ id: 'x', name: '', values: Array(20).fill(9) });
  expect(cutOff(0.3)).toBeCloseTo(0.3);
});

test('a resource can give what its shift or its dated limits allow, while its own calendar works', () => {
  // Out of order on purpose: sorted, 3 units hold from 0 to 12 and 1 from 12 to 24.
  const periods = [
    { start: 12, maxUnits: 1 },
    { start: 0, maxUnits: 3 },
  ];
  const schedule = exampleProject({}, [], {
    calendars: [standardCalendar(), exampleCalendar(Array<string>(4).fill('7-17'), 'four')],
    shifts: [{ id: 's', name: '', periods }],
  });
  const given = (fields: Partial<Resource>) =>
    supplyOf(schedule, exampleResource('R', fields))(at('2026-03-09'), at('2026-03-16'));
  expect(given({})).toBe(40);
  expect(given({ maxUnitsPerHour: 2, calendarId: 'four' })).toBe(80);
  // The shift takes precedence over the resource's own limit of 2.
  expect(given({ maxUnitsPerHour: 2, shiftId: 's' })).toBe(5 * (4 * 3 + 4 * 1));
  // A limit that changes during a day holds from the next one.
  const rates = [{ from: at('2026-03-11 12:00'), pricePerUnit: 0, maxUnitsPerHour: 3 }];
  // The new limit starts at midnight on the 12th: three days give 24 units at 1 per hour, two give
  // 48 at 3.
  expect(given({ rates })).toBe(3 * 8 + 2 * 8 * 3);
});
