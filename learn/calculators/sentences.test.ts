/*
 * Renders calculators to plain text and checks what a reader would see, in two passes. The first
 * sets chosen controls and looks for a sentence that must appear and wording that must not. The
 * second drives the controls of every listed calculator to their extremes and looks for figures
 * that can't be read. Both go through said, which runs work and Result as the page would.
 */
import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { afterAll, expect, test, vi } from 'vitest';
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

// This must come before the tables below: they call said while the file is still loading, before
// any test or hook runs, and Node has no such global.
vi.stubGlobal('devicePixelRatio', 1);
afterAll(() => void vi.unstubAllGlobals());

/** All that a calculator says with some controls set anew. */
function said<Set extends Controls>({ controls, work, Result }: Calculator<Set>, set: Partial<ValuesOf<Set>>): string {
  // A static render runs no effects, so this covers the text of a calculator and not what an
  // effect would draw.
  const html = renderToStaticMarkup(createElement(Result, work({ ...openingValues(controls), ...set })));
  // Each tag becomes a space, so that neighbouring tiles don't run together: two cells read “41 d
  // 41 d”. Attributes vanish with their tags, and characters that React escapes stay escaped.
  return html.replace(/<[^>]+>/g, ' ').replace(/\s+/g, ' ');
}

/**
 * No activity has a spread, so the path SD is 0 and any division by it would show.
 */
const equal = { o1: 9, m1: 9, p1: 9, o2: 9, m2: 9, p2: 9, o3: 9, m3: 9, p3: 9 };
const noDelay = Object.fromEntries(Object.keys(windows.controls).map((name) => [name, 0]));

test.each([
  { text: said(evm, { ev: 200 }), says: 'EV exceeds BAC.', not: /Quadrant|Recovery|within its/ },
  { text: said(evm, { pv: 200 }), says: 'PV exceeds BAC.', not: /Quadrant|Recovery/ },
  { text: said(evm, { ac: -5 }), says: 'AC is below 0.', not: /Quadrant|Recovery/ },
  {
    text: said(evm, { ev: 180 }),
    says: 'It has cost 96.0, 84.0 less than its budget of 180.0.',
    not: /Quadrant|rest of/,
  },
  { text: said(evm, { ev: 180, ac: 200 }), says: '20.0 more than its budget', not: /Quadrant|rest of|Ask for/ },
  { text: said(evm, { ev: 98, ac: 98 }), says: 'On time and on budget.', not: /Ahead|under budget/ },
  { text: said(es, { earned: 45, time: 11 }), says: 'Exactly on plan.', not: /Ahead|0\.0 more/ },
  { text: said(windows, { 'W1 contractor': 41 }), says: '41 d 41 d Both', not: /concurrent/ },
  { text: said(windows, noDelay), says: 'No window has slipped.', not: /0 days|NOT/ },
  { text: said(cal, { admin: 9 }), says: 'are reported as ten.', not: /mismatch/ },
  {
    text: said(cal, { start: 10, finish: 12, lunch: 120 }),
    says: 'The break takes up the whole day.',
    not: /mismatch/,
  },
  { text: said(pert, equal), says: 'No estimate has a range.', not: /WRONG|68%/ },
  { text: said(pert, { ...equal, p1: 90 }), says: 'from 27.0 to', not: /WRONG|overstates/ },
  { text: said(dcma, { pathFloat: -34 }), says: '(780 − 34) ÷ 780', not: /\+ -/ },
  { text: said(dcma, { finishToStart: 5000 }), says: 'No programme has such figures.', not: /trust/ },
  // What misses a limit by little is not rounded onto it.
  { text: said(dcma, { activities: 2000, openEnds: 101 }), says: '5.05% ≤ 5%', not: /5\.0%/ },
  { text: said(evm, { ev: 97.98, ac: 97.98 }), says: 'SPI 0.9998 EV', not: /1\.000 EV ÷ PV|\+0\.0 EV − PV/ },
  {
    text: said(hist, { peak: 370, limit: 360, position: 25, spread: 9 }),
    says: 'Spill below 1',
    not: /Peak demand 360 /,
  },
  { text: said(rel, { type: 'SS+FF', lag: 12, predecessor: 4 }), says: 'Nobody is left', not: /working front/ },
  { text: said(pct, { physical: 60 }), says: 'Duration % and physical % agree.', not: /0\.0 points/ },
])('a calculator says “$says”', ({ text, says, not }) => {
  expect(text).toContain(says);
  expect(text).not.toMatch(not);
});

test.each([wbs, rel, cpm, cal, hist, pct, dollar, evm, es, dcma, pert, crash, tia, windows, eot] as Calculator[])(
  'whatever the $t is set to, its figures can be read',
  (calculator) => {
    const { controls } = calculator;
    // Each control is tried alone at its extremes: every option of a select, both ends of a range,
    // and 0 and −5 for a typed number, which has no ends to stop at.
    const ends = Object.entries(controls).map(([name, control]) => {
      if (control.kind === 'select') return Object.keys(control.options).map((value) => ({ [name]: value }));
      return (control.kind === 'range' ? [control.min, control.max] : [0, -5]).map((value) => ({ [name]: value }));
    });
    // Then all controls move together, once to their first extreme and once to their second. A
    // select with a single option has no second, and Object.assign passes over the undefined.
    const together = [0, 1].map((place) => Object.assign({}, ...ends.map((sets) => sets[place])));
    for (const set of [...ends.flat(), ...together]) {
      // The last part catches a negative zero such as -0 or -0.0 but lets -0.05 through, because a
      // further digit makes it a real value.
      expect(said(calculator, set)).not.toMatch(/NaN|Infinity|—%|-0(\.0+)?(?!\.?\d)/);
    }
  },
);
