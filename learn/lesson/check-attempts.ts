import type { CourseLesson } from '../content/records';
import type { CheckAttempt, CourseSave, SkillCounters } from '../state/course-save';

/** The attempt at the check of a lesson, as far as it has got. */
export function attemptAt({ ans }: CourseSave, { id }: CourseLesson): CheckAttempt {
  return ans[id] ?? noAttempt;
}

const noAttempt: CheckAttempt = { tries: 0, ok: false, revealed: false };

/** Whether a check counts as answered. After two misses it does not: it is asked again at the next visit. */
export function isAnswered({ ok, revealed }: CheckAttempt): boolean {
  return ok || revealed;
}

/**
 * Records an answer. The first miss brings a hint and says nothing yet of the learner's skills. A check that another window
 * has settled meanwhile stays so.
 */
export function recordAnswer(S: CourseSave, lesson: CourseLesson, isRight: boolean): CourseSave {
  const attempt = attemptAt(S, lesson);
  if (isAnswered(attempt)) return S;
  const tries = attempt.tries + 1;
  const recorded = withAttempt(S, lesson, { ...attempt, tries, ok: isRight });
  return isRight || tries > 1 ? trackQuestion(recorded, lesson, isRight, tries) : recorded;
}

/** Records that the answer was shown on request, while the check is open. */
export function recordReveal(S: CourseSave, lesson: CourseLesson): CourseSave {
  const attempt = attemptAt(S, lesson);
  if (isAnswered(attempt)) return S;
  const tries = Math.max(1, attempt.tries);
  const { M, ...recorded } = withAttempt(S, lesson, { ...attempt, tries, revealed: true });
  const revealsByLevel = { ...M.revealsByLevel, [lesson.lvl]: (M.revealsByLevel[lesson.lvl] ?? 0) + 1 };
  return trackQuestion({ ...recorded, M: { ...M, revealsByLevel } }, lesson, false, tries);
}

function withAttempt(S: CourseSave, { id }: CourseLesson, attempt: CheckAttempt): CourseSave {
  return { ...S, ans: { ...S.ans, [id]: attempt } };
}

function trackQuestion(S: CourseSave, lesson: CourseLesson, isRight: boolean, tries: number): CourseSave {
  return { ...S, M: { ...S.M, ...skillsShown(S.M, lesson, isRight, isRight && tries === 1) } };
}

function skillsShown(M: SkillCounters, { id, lvl }: CourseLesson, isRight: boolean, isAtOnce: boolean) {
  if (id === 'L5') return isAtOnce ? { floatRight: M.floatRight + 1 } : { floatWrong: M.floatWrong + 1 };
  if (id === 'L4' && isAtOnce) return { relRight: M.relRight + 1 };
  if (id === 'L6' && isAtOnce) return { calRight: M.calRight + 1 };
  return lvl === 3 ? runOfRightAnswers(M, isRight) : {};
}

/** The counters of earned value after another answer. */
export function runOfRightAnswers({ evmRun, evmBest }: SkillCounters, isRight: boolean): Partial<SkillCounters> {
  const run = isRight ? evmRun + 1 : 0;
  return { evmRun: run, evmBest: Math.max(evmBest, run) };
}
