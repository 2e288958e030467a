/*
 * Checks the corners of link lines, and the SVG pieces made of them, on a small project that goes
 * through the real layout, plan and scale.
 */
import { expect, test } from 'vitest';
import { layoutLogicDiagram } from '../../core/layouts/logic-diagram';
import { at, exampleProject } from '../../core/schedule/example-project.fixture';
import { timescaleOver } from '../../panes/gantt/timescale';
import { planDiagram } from './diagram-plan';
import { linkCorners, pathOf } from './link-paths';

/** Ten pixels a day. */
const scale = timescaleOver(at('2026-03-01'), 40, 10, 0);

/** A, B and C follow each other in the first row; D lies in the second one, below B. */
function cornersOf(link: string): number[][] {
  // At ten pixels a day from 1 March, A ends on the 5th at x = 40 and B starts on the 11th at x =
  // 100.
  const days = (start: string, finish: string) => ({ start: at(`2026-03-${start}`), finish: at(`2026-03-${finish}`) });
  const activities = { A: days('01', '05'), B: days('11', '15'), C: days('21', '25'), D: days('12', '16') };
  const diagram = layoutLogicDiagram(exampleProject(activities, [link]), { groupByWbs: false });
  return linkCorners(diagram.links[0], planDiagram(diagram, false), scale).map(({ x, y }) => [x, y]);
}

// In B SS D, running on by 5 would turn at 105, one pixel past the last turn at 110 - 6 = 104, so
// the line turns at 104 instead.
test('a link runs along the row of its successor', () => {
  expect(cornersOf('A FS B').join(' ')).toBe('40,16 100,16');
  expect(cornersOf('A FS D').join(' ')).toBe('40,16 45,16 45,46 110,46');
  expect(cornersOf('B SS D').join(' ')).toBe('100,16 104,16 104,46 110,46');
  expect(cornersOf('C FF D').join(' ')).toBe('240,16 245,16 245,46 150,46');
});

// Both lines use the strip at y = 25 under the first row, the upper of the two rows for D FS B.
test('where a bar stands in its way, or it has to go back, it passes between the rows', () => {
  expect(cornersOf('A FS C').join(' ')).toBe('40,16 45,16 45,25 194,25 194,16 200,16');
  expect(cornersOf('D FS B').join(' ')).toBe('150,46 155,46 155,25 94,25 94,16 100,16');
});

test('a line and its arrowhead are pieces of SVG paths', () => {
  const corners = cornersOf('A FS D').map(([x, y]) => ({ x, y }));
  expect(pathOf(corners)).toEqual({ line: 'M40 16H45V46H110', head: 'M110 46l-5 -3v6z' });
});
