/*
 * Checks how `networkPages` divides a grid of equal boxes among pages. The areas handed to `draw`
 * are collected, then the boxes in them are counted and compared with the edges of their area.
 */
import { expect, test } from 'vitest';
import { layoutNetwork } from '../../core/layouts/network';
import { findWays } from '../../core/layouts/network-ways';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import type { Area } from '../gantt/link-routes';
import { boxesIn, cornerOf, placeNetwork } from '../network/placed-network';
import { networkPages } from './network-pages';

const form = { boxWidth: 150, boxHeight: 58, columnGap: 50, rowGap: 18, margin: 0 };

test.each([
  [3, 5, 1],
  [30, 40, 16],
])('%i columns of %i boxes are printed whole, each once, on %i pages', (cols, rows, pages) => {
  const places = Array.from({ length: cols * rows }, (_, place) => place);
  // Places run down one column after the other, so each box is linked to its neighbour in the next
  // column.
  const links = places.slice(rows).map((place) => `A${place - rows} FS A${place}`);
  const schedule = exampleProject(Object.fromEntries(places.map((place) => [`A${place}`, {}])), links);
  const layout = layoutNetwork(schedule);
  const network = placeNetwork(layout, findWays(layout, schedule), form);
  const areas: Area[] = [];
  const draw = (area: Area) => areas.push(area);
  // At the smallest print, 0.6, a page holds 1666 by 1000 pixels: 8 columns of 200 and 13 rows of
  // 76, so 30 by 40 boxes take 4 × 4 pages.
  expect(networkPages(network, { width: 1000, height: 600 }, draw)).toHaveLength(pages);
  const printed = areas.flatMap((area) =>
    boxesIn(network, area).map((box) => ({ area, corner: cornerOf(network, box) })),
  );
  expect(printed).toHaveLength(layout.boxes.size);
  for (const { area, corner } of printed) {
    expect(corner.x).toBeGreaterThanOrEqual(area.left);
    expect(corner.y).toBeGreaterThanOrEqual(area.top);
    expect(corner.x + form.boxWidth).toBeLessThanOrEqual(area.left + area.width);
    expect(corner.y + form.boxHeight).toBeLessThanOrEqual(area.top + area.height);
  }
});
