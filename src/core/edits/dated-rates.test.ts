/*
 * Checks how dated rates follow edits of the resource, role or rate that holds them. Rates are
 * added, replaced and removed first, then edits of plain prices and limits are carried into the
 * dated rates that repeat them. The last cases show which edits bring a resource back into
 * levelling. Rates are found by identity and absent keys matter, hence the many strict
 * comparisons.
 */
import { expect, test } from 'vitest';
import { withPriceLevel } from '../cost/rates';
import { at, exampleResource } from '../schedule/example-project.fixture';
import type { Resource, Role } from '../schedule/resources';
import { addRate, replaceRate, withMaxUnits, withRepeatedRates } from './dated-rates';
import { withShift } from './shifts';

const welder: Role = { id: 'w', code: 'W', name: 'Welder', pricePerUnit: 30 };

test('rates are added from the data date on and then year by year, at the last price', () => {
  const one = addRate(welder, at('2025-03-10 14:00'));
  expect(one.rates).toEqual([{ from: at('2025-03-10'), pricePerUnit: 30 }]);
  const dearer = replaceRate(one, one.rates![0], { ...one.rates![0], pricePerUnit: 35, maxUnitsPerHour: 2 });
  // The next rate starts 365 days after the last one and takes its price of 35, but not its limit
  // of 2.
  expect(addRate(dearer, null).rates?.[1]).toEqual({ from: at('2026-03-10'), pricePerUnit: 35 });
  expect(addRate(welder, null, at('2027-01-05 08:00')).rates?.[0].from).toBe(at('2027-01-05'));
});

test('a change finds its rate in whatever order they are stored, and the last one to go leaves no list', () => {
  const late = { from: at('2027-01-01'), pricePerUnit: 2 };
  const early = { from: at('2026-01-01'), pricePerUnit: 1 };
  const changed = replaceRate({ ...welder, rates: [late, early] }, late, withMaxUnits(late, 3));
  expect(changed.rates).toEqual([early, { ...late, maxUnitsPerHour: 3 }]);
  const last = replaceRate(changed, early, null);
  expect(last.rates).toHaveLength(1);
  // A rate that is no longer in the list changes nothing, and the very same holder comes back.
  expect(replaceRate(last, early, null)).toBe(last);
  // Strict equality also tells an undefined key from an absent one, so the emptied list has to be
  // deleted.
  expect(replaceRate(last, last.rates![0], null)).toStrictEqual(welder);
});

const priced = (pricePerUnit: number, level3 = 0, maxUnitsPerHour?: number) => ({
  pricePerUnit,
  ...(level3 !== 0 && { prices: [pricePerUnit, 0, level3, 0, 0] }),
  ...(maxUnitsPerHour !== undefined && { maxUnitsPerHour }),
});

// In the price case, 90 becomes 150 in the first two rates. The third says 95 and ends the run, so
// the fourth keeps its 90 although it matches. A rate without a word on the edited term, like the
// second one for level 2, is passed over without ending the run.
test.each<[string, edit: (role: Role) => Role, expected: Pick<Role, 'pricePerUnit'>[]]>([
  [
    'price',
    (one) => withPriceLevel(one, 0, 150),
    [priced(150, 70, 8), priced(150), priced(95, 70, 8), priced(90, 60, 4)],
  ],
  [
    'price level',
    (one) => withPriceLevel(one, 2, 0),
    [priced(90, 0, 8), priced(90), priced(95, 0, 8), priced(90, 60, 4)],
  ],
  ['limit', (one) => withMaxUnits(one, 10), [priced(90, 70, 10), priced(90), priced(95, 70, 10), priced(90, 60, 4)]],
  ['missing limit', (one) => withMaxUnits(one, null), [priced(90, 70), priced(90), priced(95, 70), priced(90, 60, 4)]],
])('another %s reaches the dated rates that repeat it, up to the first that does not', (_, edit, expected) => {
  const rates = [priced(90, 70, 8), priced(90), priced(95, 70, 8), priced(90, 60, 4)];
  const dated = (terms: typeof expected) => terms.map((one, year) => ({ ...one, from: at(`202${year}-01-01`) }));
  // Stored latest first, so the run has to be followed by date and not by place in the list.
  const before: Role = { ...welder, ...priced(90, 70, 8), rates: dated(rates).reverse() };
  expect(withRepeatedRates(before, edit(before))).toStrictEqual({ ...edit(before), rates: dated(expected) });
});

test('a price that passes a dated one while it is typed leaves that alone', () => {
  const before: Role = { ...welder, rates: [{ from: at('2026-01-01'), pricePerUnit: 15 }] };
  const type = (one: Role, price: number) => withRepeatedRates(one, withPriceLevel(one, 0, price), before);
  // On the way from 15 to 150 the plain price equals the dated one. Only the comparison with the
  // 30 from before typing keeps the dated 15.
  expect([1, 15, 150].reduce(type, before)).toStrictEqual({ ...before, pricePerUnit: 150 });
});

const rates = [{ from: at('2026-01-01'), pricePerUnit: 15 }];
const leftAlone = exampleResource('Rig', { maxUnitsPerHour: 2, rates, notLeveled: true });

// Giving a limit counts even when it is the same number; removing one or changing just a price
// does not.
test.each<[given: string, isLeveled: boolean, edit: (one: Resource) => Resource]>([
  ['the limit that it has', true, (one) => withMaxUnits(one, 2)],
  ['a limit from a day on', true, (one) => replaceRate(one, rates[0], withMaxUnits(rates[0], 3))],
  ['a shift', true, (one) => withShift(one, 'nights')],
  ['no limit', false, (one) => withMaxUnits(one, null)],
  ['another price from a day on', false, (one) => replaceRate(one, rates[0], { ...rates[0], pricePerUnit: 16 })],
])('a resource that levelling leaves alone is given %s: it takes part then: %s', (_, isLeveled, edit) => {
  expect('notLeveled' in edit(leftAlone)).toBe(!isLeveled);
});
