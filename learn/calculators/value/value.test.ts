/*
 * Runs the earned value and earned schedule calculators on tables of inputs and compares the
 * results with expected figures. Each row goes through a calculator's work method, and shown then
 * picks out and formats the figures that the row names. The comparison is therefore between
 * strings of three decimals, and a figure that a row leaves out is not checked there.
 */
import { expect, test } from 'vitest';
import { num } from '../../pieces/numbers';
import { openingValues } from '../kit/calculator';
import { es } from './es';
import { evm } from './evm';

// In the first row, 96 of work remains for 84 of budget, so tcpi is 96 / 84 = 1.143 against a cpi
// of 0.875. The row with ev and ac both at 180 must read as done although its budget is spent too,
// so completion takes precedence.
test.each([
  {
    of: { bac: 180, pv: 98, ev: 84, ac: 96 },
    figures: {
      spi: '0.857',
      cpi: '0.875',
      eacOneOff: '192.000',
      eac: '205.714',
      eacPessimistic: '224.000',
      tcpi: '1.143',
    },
    recovery: 'unrealistic',
  },
  {
    of: { bac: 250, pv: 100, ev: 96, ac: 96 },
    figures: {
      spi: '0.960',
      cpi: '1.000',
      eacOneOff: '250.000',
      eac: '250.000',
      eacPessimistic: '256.417',
      tcpi: '1.000',
    },
    recovery: 'plausible',
  },
  // The gap is 0.1, but not for a computer.
  { of: { bac: 200, pv: 100, ev: 95, ac: 100 }, figures: { cpi: '0.950', tcpi: '1.050' }, recovery: 'plausible' },
  { of: { bac: 180, pv: 98, ev: 84, ac: 200 }, figures: { tcpi: '—' }, recovery: 'budget spent' },
  { of: { bac: 180, pv: 98, ev: 84, ac: 180 }, figures: { tcpi: '—' }, recovery: 'budget spent' },
  { of: { bac: 180, pv: 180, ev: 180, ac: 180 }, figures: { cpi: '1.000', tcpi: '—' }, recovery: 'done' },
  {
    of: { bac: 180, pv: 0, ev: 84, ac: 0 },
    figures: { spi: '—', cpi: '—', eac: '—', eacPessimistic: '—' },
    recovery: 'unknown',
  },
  {
    of: { bac: 180, pv: 98, ev: 0, ac: 96 },
    figures: { cpi: '0.000', eac: '—', eacPessimistic: '—', tcpi: '2.143' },
    recovery: 'unrealistic',
  },
])('earned value of $of', ({ of, figures, recovery }) => {
  const worked = evm.work(of);
  expect(shown(worked, figures)).toEqual(figures);
  expect(worked.recovery).toBe(recovery);
});

// Earned 41 lies a fifth of the way from 40 in month 10 to 45 in month 11, hence an es of 10.2. At
// month 14 that is 3.8 months behind, and 24 planned months become 24 × 14 / 10.2 = 32.941. Month
// 13.6 covers a time between two points of the curve.
test.each([
  { earned: 41, time: 14, figures: { es: '10.200', svt: '-3.800', spit: '0.729', spi: '0.641', forecast: '32.941' } },
  { earned: 41, time: 13.6, figures: { es: '10.200', svt: '-3.400', spit: '0.750', spi: '0.668', forecast: '32.000' } },
  { earned: 36, time: 9, figures: { es: '9.000', svt: '0.000', spit: '1.000', spi: '1.000', forecast: '24.000' } },
])('earned schedule with $earned earned at month $time', ({ earned, time, figures }) => {
  const worked = es.work({ ...openingValues(es.controls), earned, time });
  expect(shown(worked, figures)).toEqual(figures);
});

/** Some figures with three decimals. */
function shown(worked: object, wanted: object): Record<string, string> {
  const figures = new Map<string, number>(Object.entries(worked));
  return Object.fromEntries(Object.keys(wanted).map((name) => [name, num(figures.get(name) ?? 0, 3)]));
}
