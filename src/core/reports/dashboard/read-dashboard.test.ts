/*
 * Checks that reading a stored dashboard leaves a sound one unchanged and mends or drops the rest
 * field by field. Most cases spread a sound dashboard or tile and add fields to it, so that what
 * is expected is the same base with the mended fields laid over it. A dashboard is refused as a
 * whole only when its id or its list of widgets cannot be used.
 */
import { expect, it } from 'vitest';
import { newWidget, widgetKinds } from '../widget-kinds';
import type { Dashboard } from './dashboard';
import { readDashboard } from './read-dashboard';
import { dashboardTemplates } from './templates';

/**
 * Has just the fields that a read dashboard is given in any case, so it comes back equal to
 * itself.
 */
const plain = { id: 'd', name: 'Board', projectId: null, widgets: [], updatedAt: '2026-01-01T00:00:00.000Z' };
const tile = { id: 'w1', kind: 'kpi', title: 'SPI', w: 3, h: 1 };

/** A widget as it is read from a dashboard that holds it. */
const readWidget = (fields: object) => readDashboard({ ...plain, widgets: [{ ...tile, ...fields }] })!.widgets[0];

it('takes every dashboard that the application makes as it is', () => {
  const made: Dashboard[] = dashboardTemplates.map(({ make }) => make('p1'));
  for (const dashboard of [...made, { ...plain, widgets: widgetKinds.map(newWidget) }]) {
    expect(readDashboard(JSON.parse(JSON.stringify(dashboard)))).toEqual(dashboard);
  }
});

it('keeps what a later version may know', () => {
  // An unknown kind or metric passes because any text will do there; `mood` and `rays` have no
  // shape at all and are handed on untouched.
  const later = { ...plain, mood: 'calm', widgets: [{ ...tile, kind: 'radar', metric: 'joy', rays: 7 }] };
  expect(readDashboard(later)).toEqual(later);
});

it.each([null, 'text', [], {}, { ...plain, widgets: 'none' }, { ...plain, id: 5 }])('refuses %j', (value) => {
  expect(readDashboard(value)).toBeUndefined();
});

it('leaves out what could not be drawn', () => {
  const broken = {
    ...plain,
    name: { first: 'Board' },
    projectId: 7,
    slices: 5,
    theme: 'neon',
    page: { gap: 1e9, accent: 'url(https://a.example/x)', background: '', logo: 'https://a.example/logo.png' },
    widgets: [null, 'text', { title: 'no kind' }, tile, tile, { kind: 'text' }],
  };
  const { widgets, ...others } = readDashboard(broken)!;
  // `widgets: undefined` takes the empty list of `plain` out of the comparison, as toEqual treats
  // an undefined field like a missing one. A gap too large becomes the largest offered, 28, while
  // the empty background is kept as a choice of its own.
  expect(others).toEqual({ ...plain, name: '', widgets: undefined, page: { gap: 28, background: '' } });
  // Three entries have no kind and are dropped. The second tile repeats an id and the text has
  // none, so both get a new one; the first tile keeps its own.
  expect(widgets).toEqual([
    tile,
    { ...tile, id: expect.any(String) },
    { id: expect.any(String), kind: 'text', title: '', w: 6, h: 1 },
  ]);
  expect(new Set(widgets.map(({ id }) => id)).size).toBe(3);
});

it('keeps a page within what is offered for it', () => {
  const logoOf = (length: number) => 'data:image/png;base64,'.padEnd(length, 'A');
  const read = (page: object) => readDashboard({ ...plain, page })!.page;
  // The longest logo is still taken, and 13.2 goes to 14, which is 0.8 away, rather than to 12,
  // which is 1.2 away.
  expect(read({ gap: 13.2, logo: logoOf(400_000) })).toEqual({ gap: 14, logo: logoOf(400_000) });
  expect(read({ logo: logoOf(400_001) })).toEqual({});
});

it('keeps the utmost that can be set beside a card', () => {
  // The counts stand at the top of their ranges, whereas `good` and `bad` may be any finite
  // number.
  const numbers = { limit: 500, days: 3650, decimals: 3, weeks: 12, cardCols: 8, good: -0.5, bad: 9e99 };
  const texts = { prefix: 'AED ', suffix: ' h', totalLabel: '', text: '', quantityKey: '(count)' };
  const others = { showDone: true, showLabels: false, weightage: { Civil: 0.5 }, rows: [], projectId: 'p' };
  const widget = { ...tile, ...numbers, ...texts, ...others };
  expect(readWidget(widget)).toEqual(widget);
});

it('keeps no more widgets than can be drawn', () => {
  // The list is cut before its items are read, and the repeated ids do not make it any shorter.
  expect(readDashboard({ ...plain, widgets: Array(10_000).fill(tile) })!.widgets).toHaveLength(500);
});

// Each pair holds the fields given to the tile and those it comes back with; one missing on the
// right was dropped. Five weeks lie as near to 4 as to 6, and the earlier offer wins a tie.
// JSON.parse makes `__proto__` an ordinary key, which an object literal would not, so the last
// pair shows that such a key survives as data.
it.each([
  [{ weeks: 1e9 }, { weeks: 12 }],
  [{ weeks: 5 }, { weeks: 4 }],
  [
    { limit: -3, days: 1e300, decimals: 2.4, cardCols: 70 },
    { limit: 0, days: 3650, decimals: 2, cardCols: 8 },
  ],
  [
    { w: '7.6', h: 99 },
    { w: 8, h: 8 },
  ],
  [{ image: 'data:image/svg+xml,<svg/>' }, { image: 'data:image/svg+xml,<svg/>' }],
  [{ image: 'http://a.example/pixel.gif', text: ['a'], columns: ['code', 3] }, { columns: ['code'] }],
  [
    { style: { accent: '#12345', background: '#0b2a8a', fontScale: 40 } },
    { style: { background: '#0b2a8a', fontScale: 1.5 } },
  ],
  [
    { where: [{ dimension: 'wbs1' }, { dimension: 'wbs2', values: ['A', null] }] },
    { where: [{ dimension: 'wbs2', values: ['A'] }] },
  ],
  [{ rows: [{ metric: 'spi', label: 5 }, 'x'] }, { rows: [{ label: '', metric: 'spi', value: '' }] }],
  [{ weightage: JSON.parse('{"__proto__":40,"B":"x"}') }, { weightage: JSON.parse('{"__proto__":40}') }],
])('reads %j as %j', (fields, expected) => {
  expect(readWidget(fields)).toEqual({ ...tile, ...expected });
});
