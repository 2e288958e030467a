import { runOfRightAnswers } from '../lesson/check-attempts';
import type { CourseSave, SkillCounters } from '../state/course-save';

/** Counts a stage, by its place from 0, that was answered right, at the first try or not. */
export function recordStage(S: CourseSave, reviewId: string, place: number): CourseSave {
  if (reviewId === 'B3') return { ...S, M: { ...S.M, ...runOfRightAnswers(S.M, true) } };
  const skill = skillsShown[reviewId]?.[place];
  return skill ? { ...S, M: { ...S.M, [skill]: S.M[skill] + 1 } } : S;
}

/** Records that a review has been completed, and the seconds of this time. */
export function recordReview(S: CourseSave, reviewId: string, secs: number): CourseSave {
  return { ...S, bosses: { ...S.bosses, [reviewId]: { done: true, hearts: 3, secs } } };
}

type Skill = keyof Pick<SkillCounters, 'floatRight' | 'pathRight' | 'dcmaRight' | 'calRight'>;

/** What the stages of a review show of the learner's skills, in their order. */
const skillsShown: Record<string, (Skill | undefined)[]> = {
  B1: [undefined, 'pathRight', 'floatRight', 'floatRight', 'pathRight', 'pathRight'],
  B2: ['dcmaRight', 'calRight'],
};
