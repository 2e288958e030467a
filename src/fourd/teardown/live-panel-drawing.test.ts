import { expect, test } from 'vitest';
import type { LivePanelRecord } from '../../core/model/playback/live-panel';
import { at } from '../../core/schedule/example-project.fixture';
import { drawLivePanel } from './live-panel-drawing';

/** Draws a panel on a canvas that only writes down its texts, and its bars with their colours. */
function drawn(special: Partial<LivePanelRecord>) {
  const texts: string[] = [];
  const bars: string[] = [];
  const pen = {
    fillStyle: '',
    fillText: (text: string) => texts.push(text),
    fillRect: (_x: number, y: number, width: number) => bars.push(`${y} ${Math.round(width)} ${pen.fillStyle}`),
  };
  // Properties that the pen lacks read as functions that do nothing, so paths and transforms pass
  // unnoticed. Assignments still reach the pen, which is how a bar knows its colour.
  const ignored = { get: (target: object, name: string) => Reflect.get(target, name) ?? (() => {}) };
  const canvas = { width: 300, height: 150, getContext: () => new Proxy(pen, ignored) };
  const panel: LivePanelRecord = {
    date: at('2026-09-05'),
    day: 11,
    days: 5,
    planned: 0,
    earned: 0,
    hasBaseline: true,
    active: [],
    activeCount: 0,
    placed: 0,
    total: 3,
    mode: 'A project with a name of forty-two letters',
    ...special,
  };
  drawLivePanel(canvas as unknown as HTMLCanvasElement, panel, 1);
  return { texts, bars, size: [canvas.width, canvas.height] };
}

test('it grows with the activities under way, and says how many more there are', () => {
  const rows = ['A', 'B', 'C', 'D'].map((code) => ({ code, name: 'Pour', progress: 0.5, critical: code === 'A' }));
  const empty = drawn({});
  expect(empty.size).toEqual([320, 196]);
  expect(empty.texts).toEqual([
    'A PROJECT WITH A NAME OF FORTY-TWO LETTERS',
    '05 Sept 2026',
    'Day 11 of 5',
    'Planned by duration (baseline)',
    '0.0%',
    'Earned by duration',
    '0.0%',
    'Elements in place: 0 of 3',
    'No work under way',
  ]);
  // Four rows of 34 on top of 196 make 332; a fifth activity that is only counted adds 18 for its
  // line.
  expect(drawn({ active: rows, activeCount: 4 }).size).toEqual([320, 332]);
  const full = drawn({ active: rows, activeCount: 5, mode: 'n'.repeat(43) });
  expect(full.size).toEqual([320, 350]);
  expect(full.texts[0]).toBe(`${'N'.repeat(41)}…`);
  expect(full.texts.slice(8, 11)).toEqual(['Under way (5)', 'A  Pour', '50%']);
  expect(full.texts.at(-1)).toBe('+1 more');
  // The first four bars are track and fill of the two shares. A row's bar lies 7 below its text:
  // 204 + 7 = 211, then 34 further down.
  expect(full.bars.slice(4, 8)).toEqual(['211 250 #e6eaef', '211 125 #e10600', '245 250 #e6eaef', '245 125 #355b7d']);
});

// The tolerance is 0.005, so the colour changes between these two values, at 0.405 planned.
test.each([
  [0.404, '#31752f'],
  [0.406, '#d97706'],
])('what is earned turns amber when it lies behind: 0.4 of %d planned', (planned, color) => {
  expect(drawn({ planned, earned: 0.4 }).bars[3]).toBe(`132 115 ${color}`);
});
