/*
 * Checks the exercises of the calculators without rendering them, by feeding control values
 * through work and judging the figures with chal. The first table holds exercises that must fail
 * with the opening values and pass with a solution; the second holds those that pass as they open.
 */
import { expect, it } from 'vitest';
import { eot } from './delay/eot';
import { tia } from './delay/tia';
import { windows } from './delay/windows';
import { type Calculator, openingValues } from './kit/calculator';
import type { Controls, ValuesOf } from './kit/controls';
import { cal } from './logic/cal';
import { cpm } from './logic/cpm';
import { rel } from './logic/rel';
import { wbs } from './logic/wbs';
import { dollar } from './progress/dollar';
import { hist } from './progress/hist';
import { pct } from './progress/pct';
import { crash } from './risk/crash';
import { dcma } from './risk/dcma';
import { pert } from './risk/pert';
import { es } from './value/es';
import { evm } from './value/evm';

/** Whether the exercise is passed with some controls set anew, each to a value that it can take. */
function passes<Set extends Controls>({ controls, work, chal }: Calculator<Set>, set: Partial<ValuesOf<Set>>): boolean {
  // Sliders alone are checked for range and step. An unknown name throws when its kind is read.
  for (const [name, value] of Object.entries(set)) {
    const control = controls[name];
    if (control.kind !== 'range') continue;
    // Counted from the minimum: 55 on a slider from 10 in steps of 5 is step 9. The comparison is
    // approximate because fractional steps bring rounding errors.
    const steps = (Number(value) - control.min) / control.step;
    expect(steps, control.label).toBeCloseTo(Math.round(steps), 6);
    expect(Number(value)).toBeGreaterThanOrEqual(control.min);
    expect(Number(value)).toBeLessThanOrEqual(control.max);
  }
  return chal.test(work({ ...openingValues(controls), ...set }));
}

/**
 * Runs while the tables are being built, so a value that a slider cannot take fails before any
 * case starts.
 */
function solved<Set extends Controls>(calculator: Calculator<Set>, solution: Partial<ValuesOf<Set>>) {
  return { name: calculator.t, isOpen: !passes(calculator, {}), isPassed: passes(calculator, solution) };
}

it.each([
  solved(wbs, { packages: 13 }),
  solved(rel, { type: 'SS+FF' }),
  solved(cpm, { c: 8 }),
  solved(hist, { peak: 200 }),
  solved(dollar, { supply: 48 }),
  solved(evm, { bac: 250, pv: 100, ac: 96, ev: 96 }),
  solved(es, { time: 13.6 }),
  solved(dcma, { openEnds: 107, leads: 0, finishToStart: 3492, highFloat: 107 }),
  solved(pert, { m1: 30 }),
  solved(crash, { piling: 8, steel: 4 }),
  solved(windows, { 'W3 employer': 0 }),
  solved(eot, { path3: 'no', overlap: 42 }),
])('the exercise of the $name is open at first, and passed by doing what it says', ({ isOpen, isPassed }) => {
  expect({ isOpen, isPassed }).toEqual({ isOpen: true, isPassed: true });
});

// For tia the opening values give 55 - 35 = 20, just what its exercise asks for.
it.each([solved(cal, {}), solved(pct, {}), solved(tia, {})])('the $name opens with its case', ({ isPassed }) => {
  expect(isPassed).toBe(true);
});
