import type { DecisionScenario } from '../content/decisions';
import type { CourseSave } from '../state/course-save';

/** Records the place of the option that was chosen. The first choice is final. */
export function recordChoice(S: CourseSave, { id, opts }: DecisionScenario, place: number): CourseSave {
  if (S.decisions[id] !== undefined) return S;
  const strongDecisions = opts[place].v === 'strong' ? { ...S.M.strongDecisions, [id]: 1 } : S.M.strongDecisions;
  return { ...S, decisions: { ...S.decisions, [id]: place }, M: { ...S.M, strongDecisions } };
}
