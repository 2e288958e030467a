/*
 * Compares the exact path text that diagramLinks gives for small example projects, so the numbers
 * follow from the lengths in the diagram geometry. A schedule is laid out first, and the function
 * made from both is then called with an area. Coordinates count from the corner of that area,
 * shifted by half a pixel.
 */
import { expect, test } from 'vitest';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { layoutNetworkDiagram } from '../../core/tasks/views/network-diagram';
import { boxesIn, cellsIn, drawingSize } from './diagram-geometry';
import { diagramLinks } from './diagram-links';

const everything = { left: 0, top: 0, width: 5000, height: 5000 };

test('a link runs through the gap behind its predecessor, and back to an earlier column below both boxes', () => {
  // The loop is entered at C: B stands in column 1, C in column 2.
  const loop = exampleProject({ C: { critical: true }, B: { critical: true } }, ['B FS C', 'C FS B']);
  const layout = layoutNetworkDiagram(loop);
  const { critical, plain } = diagramLinks(loop, layout)(everything);
  expect(plain.lines).toBe('');
  // B begins at 20 + 250 = 270 and is 190 wide, so the line leaves it at 460, turns 30 further on
  // and ends at C, at 520. As both stand in one row, the vertical part has no length.
  const forth = 'M460.5 62.5H490.5M490.5 62.5V62.5M490.5 62.5H520.5';
  // It runs at 20 + 84 + 13 = 117, half a row gap below the boxes, and rises 12 before B, at 258.
  const back = 'M710.5 62.5H740.5M740.5 62.5V117.5M258.5 117.5H740.5M258.5 62.5V117.5M258.5 62.5H270.5';
  expect(critical.lines).toBe(forth + back);
  expect(critical.arrowheads).toBe('M520.5 62.5l-6 -3v6zM270.5 62.5l-6 -3v6z');
});

test('only boxes that reach into an area are drawn, and only lines that touch one of them', () => {
  const schedule = exampleProject({ A: {}, B: {}, C: {}, D: {} }, ['A FS B', 'B FS C', 'C FS D', 'A FS D']);
  const layout = layoutNetworkDiagram(schedule);
  expect(drawingSize(layout)).toEqual({ width: 1000, height: 144 });
  const drawnIn = (left: number, width: number) =>
    boxesIn(layout, cellsIn({ left, width, top: 0, height: 50 }))
      .map(({ id }) => id.slice(3))
      .join('');
  // A reaches from 20 to 210 and B begins at 270. An edge that is merely touched does not count.
  expect([drawnIn(0, 20), drawnIn(0, 21), drawnIn(209, 100), drawnIn(210, 100), drawnIn(-300, 100)]).toEqual([
    '',
    'A',
    'AB',
    'B',
    '',
  ]);
  // Beside C, only its own two lines are seen; that from A to D would pass behind it.
  const area = { left: 520, width: 190, top: 0, height: 144 };
  // C fills the area from 0 to 190. Its lines are cut one pixel outside, at -1 and 191.
  expect(diagramLinks(schedule, layout)(area).plain.lines).toBe('M-1 62.5H0.5M190.5 62.5H191');
});

test('a line to a box far away leaves the area at its edge', () => {
  const codes = Array.from({ length: 60 }, (_, place) => `B${place}`);
  const links = codes.map((code) => `A FS ${code}`);
  const schedule = exampleProject(Object.fromEntries(['A', ...codes].map((code) => [code, {}])), links);
  const area = { left: 0, width: 250, top: 0, height: 100 };
  const { lines } = diagramLinks(schedule, layoutNetworkDiagram(schedule))(area).plain;
  // The lines to lower rows share one way down, so their stretch to the cut at 101 is there once.
  expect(lines).toBe('M210.5 62.5H240.5M240.5 62.5V62.5M240.5 62.5H251M240.5 62.5V101');
});
