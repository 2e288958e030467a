/*
 * Checks that fittingView keeps the right edge of the last box within the pane, from a single
 * column up to many.
 */
import { expect, test } from 'vitest';
import { layoutNetwork } from '../../core/layouts/network';
import { findWays } from '../../core/layouts/network-ways';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { placeNetwork } from '../../panes/network/placed-network';
import { fittingView, networkForm } from './network-view';

test.each([1, 6, 16, 60])('a network of %i columns is fitted with its last one', (cols) => {
  const codes = Array.from({ length: cols }, (_, place) => `A${place}`);
  // Chains the activities so that each gets a column of its own: 3 codes give A0 FS A1 and A1 FS
  // A2, and 1 code gives no link.
  const links = codes.slice(1).map((code, place) => `A${place} FS ${code}`);
  const schedule = exampleProject(Object.fromEntries(codes.map((code) => [code, {}])), links);
  const layout = layoutNetwork(schedule);
  const network = placeNetwork(layout, findWays(layout, schedule), networkForm(150));
  const { x, zoom } = fittingView(network, { width: 1100, height: 300 });
  expect(x + (network.lefts[cols - 1] + 150) * zoom).toBeLessThanOrEqual(1100);
});
