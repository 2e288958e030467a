/*
 * Checks the arithmetic of the delay calculators by calling `work` directly, without rendering
 * anything. Where a calculator has controls with opening values, a case starts from those and
 * replaces only what it names.
 */
import { expect, test } from 'vitest';
import { openingValues } from '../kit/calculator';
import { eot } from './eot';
import { comparisonOfMethods, tia } from './tia';
import { windows } from './windows';

// The difference is that of the days left after float. In the first row, 55 − 0 = 55 against 55 −
// 20 = 35 gives 20; in the third, both floats exceed the event and nothing is left.
test.each([
  { event: 55, baselineFloat: 20, eventFloat: 0, diff: 20, lead: /understates the delay by 20 days/ },
  { event: 55, baselineFloat: 10, eventFloat: 30, diff: -20, lead: /overstates the delay by 20 days/ },
  { event: 10, baselineFloat: 20, eventFloat: 15, diff: 0, lead: /^Both floats absorb the event/ },
  { event: 55, baselineFloat: 20, eventFloat: 20, diff: 0, lead: /^With identical float/ },
])('$event days on $baselineFloat and on $eventFloat days of float', ({ diff, lead, ...values }) => {
  const worked = tia.work(values);
  expect(worked.diff).toBe(diff);
  expect(comparisonOfMethods(worked)).toMatch(lead);
});

test('the days of the windows by who caused them', () => {
  const opening = openingValues(windows.controls);
  expect(windows.work(opening)).toMatchObject({ employer: 96, contractor: 74, total: 170 });
  // Without the 55 employer days of W3, 96 falls to 41 and 170 to 115.
  expect(windows.work({ ...opening, 'W3 employer': 0 })).toMatchObject({ employer: 41, contractor: 74, total: 115 });
});

// In the last row only 55 employer days still drive completion, so an overlap of 117 is cut to 55
// and nothing is left to pay for.
test.each([
  {
    change: {},
    expected: { total: 209, eot: 135, compensable: 89, timeOnly: 46, prolongation: 5_518_000, damages: 10_730_000 },
  },
  { change: { path3: 'no', overlap: 42 }, expected: { eot: 117, compensable: 75, timeOnly: 42, offPath: 18 } },
  { change: { path1: 'no', overlap: 117 }, expected: { eot: 73, compensable: 0, timeOnly: 73, overlap: 55 } },
] as const)('entitlement with $change', ({ change, expected }) => {
  expect(eot.work({ ...openingValues(eot.controls), ...change })).toMatchObject(expected);
});
