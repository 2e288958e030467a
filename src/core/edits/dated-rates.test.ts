import { expect, test } from 'vitest';
import { at } from '../schedule/example-project.fixture';
import type { Role } from '../schedule/resources';
import { addRate, replaceRate, withMaxUnits } from './dated-rates';

const welder: Role = { id: 'w', code: 'W', name: 'Welder', pricePerUnit: 30 };

test('rates are added from the data date on and then year by year, at the last price', () => {
  const one = addRate(welder, at('2025-03-10 14:00'));
  expect(one.rates).toEqual([{ from: at('2025-03-10'), pricePerUnit: 30 }]);
  const dearer = replaceRate(one, one.rates![0], { ...one.rates![0], pricePerUnit: 35, maxUnitsPerHour: 2 });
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
  expect(replaceRate(last, early, null)).toBe(last);
  expect(replaceRate(last, last.rates![0], null)).toStrictEqual(welder);
});
