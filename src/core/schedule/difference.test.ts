/*
 * Checks that a correction to one entry of a large stored period yields a difference with little
 * more than that entry, and that applying it restores the earlier schedule.
 */
import { expect, test } from 'vitest';
import { differenceFrom, withDifference } from './difference';
import { exampleProject } from './example-project.fixture';
import type { StoredPeriod } from './schedule';

test('of a stored period, what is said of other activities than the corrected one is not kept again', () => {
  // All entries share this one object, because they are compared by identity: equal but separate
  // ones would each count as changed.
  const nothingDone = { pct: 0, actualCost: 0, actualUnits: 0 };
  const ids = ['__proto__', ...Array.from({ length: 1000 }, (_, place) => `id-${place}`)];
  const storing = (corrected: StoredPeriod['actuals']) => {
    const actuals = { ...Object.fromEntries(ids.map((id) => [id, nothingDone])), ...corrected };
    return exampleProject({}, [], { periods: [{ id: 'per', name: 'Mar-26', date: 0, actuals }] });
  };
  const before = storing({});
  const after = storing({ 'id-7': { pct: 40, actualCost: 580, actualUnits: 8 } });
  const difference = differenceFrom(after, before);
  expect(JSON.stringify(difference.lists).length).toBeLessThan(1000);
  expect(withDifference(after, difference)).toEqual(before);
});
