import type { DrillSet } from '../content/drills';
import type { CourseSave } from '../state/course-save';

/** The most right answers in one run of a set. */
export function bestOf({ drills }: CourseSave, { id }: DrillSet): number {
  return drills[id] ?? 0;
}

/** Records a run that is better than all before; any other leaves the record as it is. */
export function recordRun(S: CourseSave, set: DrillSet, right: number): CourseSave {
  return right > bestOf(S, set) ? { ...S, drills: { ...S.drills, [set.id]: right } } : S;
}
