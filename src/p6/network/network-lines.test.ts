import { expect, test } from 'vitest';
import { layoutNetwork } from '../../core/layouts/network';
import { exampleProject } from '../../core/schedule/example-project.fixture';
import { leftEdgeOf, networkLines, rightEdgeOf, turnOf } from './network-lines';

test('lines that lie upon each other are one, and those between critical activities are apart', () => {
  const links = ['A FS B', 'A FS C', 'A FS D', 'C FS E', 'A FS E', 'B FS B'];
  const schedule = exampleProject({ A: { critical: true }, B: {}, C: {}, D: { critical: true }, E: {} }, links);
  const { critical, others } = networkLines(layoutNetwork(schedule), schedule);
  // A stands before B, C and D, and E behind C in the uppermost row.
  const fromA = { from: rightEdgeOf(0), to: turnOf(0) };
  expect(critical.alongGaps).toEqual([[{ from: 0, to: 2 }], [], []]);
  expect(critical.alongRows).toEqual([[fromA], [], [{ from: turnOf(0), to: leftEdgeOf(1) }]]);
  expect(others.alongGaps).toEqual([[{ from: 0, to: 1 }], [{ from: 0, to: 1 }], []]);
  // From A to E the line passes behind B, whose link to itself it covers.
  expect(others.alongRows[0]).toEqual([{ from: rightEdgeOf(0), to: leftEdgeOf(2) }]);
  expect(others.alongRows[1]).toEqual([
    { from: turnOf(0), to: leftEdgeOf(1) },
    { from: rightEdgeOf(1), to: turnOf(1) },
  ]);
});
