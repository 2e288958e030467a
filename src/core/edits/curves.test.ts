/*
 * Checks that a copy of a standard curve can be changed apart from its original, and that deleting
 * a curve frees its assignments.
 */
import { expect, test } from 'vitest';
import { standardCurves } from '../cost/curves';
import { exampleProject } from '../schedule/example-project.fixture';
import type { Assignment } from '../schedule/resources';
import { assignmentsPerCurve, copyOfCurve, deleteCurve, withCurveValue } from './curves';

test('a copied curve changes alone, and its assignments are spread evenly once it is gone', () => {
  const copy = copyOfCurve(standardCurves[1]);
  const changed = withCurveValue(copy, 20, -3);
  // Negative work becomes 0, which the last point of the bell has already, so the values stay
  // equal.
  expect([changed.name, changed.values]).toEqual(['Bell Shaped (copy)', standardCurves[1].values]);
  // A short list is filled up with zeros to the 21 points of a standard curve.
  expect(withCurveValue({ ...copy, values: [7] }, 1, 4).values).toEqual([7, 4, ...Array(19).fill(0)]);

  const on = (curveId: string) => ({ id: curveId, curveId }) as Assignment;
  const schedule = exampleProject({}, [], { curves: [copy], assignments: [on(copy.id), on('std-bell')] });
  const left = deleteCurve(schedule, copy.id);
  expect([left.curves, left.assignments.map(({ curveId }) => curveId)]).toEqual([[], [null, 'std-bell']]);
  // An assignment without a curve counts as linear.
  expect(assignmentsPerCurve(left.assignments).get('std-linear')).toBe(1);
});
