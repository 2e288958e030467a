import { expect, test } from 'vitest';
import { cornerOf, fittingView } from './network-view';

test.each([1, 6, 16, 60])('a network of %i columns is fitted with its last one', (cols) => {
  const { x, zoom } = fittingView({ boxes: new Map(), columns: [], cols, rows: 1 }, 150, { width: 1100, height: 300 });
  expect(x + (cornerOf({ id: 'last', col: cols - 1, row: 0 }, 150).x + 150) * zoom).toBeLessThanOrEqual(1100);
});
