import type { CourseSave } from '../state/course-save';

/** How many items stand exactly where they belong. A right run that is shifted by one place counts nothing. */
export function countInPlace(order: string[], items: string[]): number {
  return order.filter((item, place) => item === items[place]).length;
}

/** Records an attempt at a sequence. One that has been perfect once stays so, and counts once. */
export function recordSequence(S: CourseSave, id: string, isPerfect: boolean): CourseSave {
  const wasPerfect = S.seqs[id]?.perfect === true;
  const seqs = { ...S.seqs, [id]: { done: true, perfect: isPerfect || wasPerfect } };
  const M = isPerfect && !wasPerfect ? { ...S.M, seqPerfect: S.M.seqPerfect + 1 } : S.M;
  return { ...S, seqs, M };
}
