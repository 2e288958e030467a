import type { DecisionScenario } from '../content/decisions';
import type { CourseSave } from '../state/course-save';

/** The place of the option that was chosen; none where the save holds no option of this scenario. */
export function choiceIn({ decisions }: CourseSave, { id, opts }: DecisionScenario): number | undefined {
  return opts[decisions[id]] && decisions[id];
}

/** Records the choice, which is final. */
export function recordChoice(S: CourseSave, scenario: DecisionScenario, place: number): CourseSave {
  if (choiceIn(S, scenario) !== undefined) return S;
  const { id, opts } = scenario;
  const strongDecisions = opts[place].v === 'strong' ? { ...S.M.strongDecisions, [id]: 1 } : S.M.strongDecisions;
  return { ...S, decisions: { ...S.decisions, [id]: place }, M: { ...S.M, strongDecisions } };
}
