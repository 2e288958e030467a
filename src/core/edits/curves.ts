import { countedBy } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { remembered } from '../../basics/remembered';
import { linearCurveId, standardCurves } from '../cost/curves';
import type { Assignment, ResourceCurve } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';

/** How many assignments each curve spreads. */
export const assignmentsPerCurve = remembered((assignments: readonly Assignment[]) =>
  countedBy(assignments, ({ curveId }) => curveId ?? linearCurveId),
);

/** Standard curves are the same in every project and cannot be changed. */
export function isStandardCurve({ id }: ResourceCurve): boolean {
  return id.startsWith('std-');
}

export function copyOfCurve({ name, values }: ResourceCurve): ResourceCurve {
  return { id: makeId('curve'), name: `${name} (copy)`, values: [...values] };
}

/** The curve with another amount of work at one of its points. */
export function withCurveValue(curve: ResourceCurve, point: number, value: number): ResourceCurve {
  const values = standardCurves[0].values.map((_, place) => curve.values[place] ?? 0);
  return { ...curve, values: values.with(point, Math.max(0, value)) };
}

/** The schedule without a curve. Its assignments are spread evenly again. */
export function deleteCurve(schedule: Schedule, id: string): Schedule {
  if (!schedule.curves?.some((curve) => curve.id === id)) return schedule;
  return {
    ...schedule,
    curves: schedule.curves.filter((curve) => curve.id !== id),
    assignments: schedule.assignments.map((assignment) =>
      assignment.curveId === id ? { ...assignment, curveId: null } : assignment,
    ),
  };
}
