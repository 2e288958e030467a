/*
 * Checks the functions that reorder, copy, remove and resize the widgets of a dashboard. Each
 * takes a dashboard and returns one, so the tests can share a single example of three cards, A, B
 * and C.
 */
import { expect, it, test } from 'vitest';
import { exampleWidget } from '../widget.fixture';
import {
  resizedBy,
  type WidgetSize,
  withoutWidget,
  withWidgetAt,
  withWidgetCopied,
  withWidgetMoved,
  withWidgetSize,
} from './arrangement';
import type { Dashboard } from './dashboard';

const dashboard: Dashboard = {
  id: 'd',
  name: 'D',
  projectId: null,
  updatedAt: '',
  widgets: ['A', 'B', 'C'].map((id) => exampleWidget('text', { id, w: 3, h: 1 })),
};
const order = ({ widgets }: Dashboard) => widgets.map(({ id }) => id).join('');

test('a widget takes the place of another, and those between them make room', () => {
  // The target's place is taken before the removal, so A lands behind C when moving down, and C
  // before A when moving up.
  expect(order(withWidgetAt(dashboard, 'A', 'C'))).toBe('BCA');
  expect(order(withWidgetAt(dashboard, 'C', 'A'))).toBe('CAB');
  expect(order(withWidgetMoved(dashboard, 'B', -1))).toBe('BAC');
  expect(order(withWidgetCopied(dashboard, 'A', 'X'))).toBe('AXBC');
  expect(order(withoutWidget(dashboard, 'B'))).toBe('AC');
});

test('what changes nothing gives the very same dashboard, which is then no step of its history', () => {
  // Compared by identity, since an equal copy would pass a comparison by content.
  const isSame = (changed: Dashboard) => changed === dashboard;
  expect([
    withWidgetAt(dashboard, 'A', 'A'),
    withWidgetAt(dashboard, 'A', 'gone'),
    withWidgetMoved(dashboard, 'A', -1),
    withWidgetMoved(dashboard, 'C', 1),
    withWidgetCopied(dashboard, 'gone'),
    withoutWidget(dashboard, 'gone'),
    withWidgetSize(dashboard, 'A', { w: 3, h: 1 }),
  ]).toSatisfy((all: Dashboard[]) => all.every(isSame));
});

// Columns and tracks are the distance drawn, and a track is half a row: 1.6 tracks round to 2, so
// a height of 1 becomes 2.
it.each<[string, Partial<WidgetSize>, [number, number], [number, number]]>([
  ['by whole columns and half rows', {}, [2.4, 1.6], [5, 2]],
  ['up to the whole page and eight rows', {}, [40, 40], [12, 8]],
  ['down to one column and half a row', {}, [-40, -40], [1, 0.5]],
  ['from what is drawn of a size out of range', { w: 15, h: 0 }, [-1, 1], [11, 1.5]],
  ['a height between two tracks only when it is drawn out', { h: 1.3 }, [1, 0.2], [4, 1.3]],
])('a card is resized %s', (_, size, [columns, tracks], [w, h]) => {
  expect(resizedBy({ w: 3, h: 1, ...size }, columns, tracks)).toEqual({ w, h });
});
