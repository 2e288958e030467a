import { LESSONS } from '../content/lessons';
import { BOSSES } from '../content/reviews';
import { attemptAt, isAnswered } from '../lesson/check-attempts';
import type { CourseSave } from './course-save';

interface Progress {
  read: number;
  answered: number;
  reviews: number;
  /** Of the whole course. A review weighs as much as three lessons read, and the final assessment as four. */
  percent: number;
}

/** How far the learner has got. */
export function progressOf(S: CourseSave): Progress {
  const read = LESSONS.filter(({ id }) => S.read[id]).length;
  const answered = LESSONS.filter((lesson) => isAnswered(attemptAt(S, lesson))).length;
  const reviews = BOSSES.filter(({ id }) => S.bosses[id]?.done).length;
  const done = read + answered + 3 * reviews + (S.master.done ? 4 : 0);
  const percent = Math.round((100 * done) / (2 * LESSONS.length + 3 * BOSSES.length + 4));
  return { read, answered, reviews, percent };
}

export function allBossesDone(S: CourseSave): boolean {
  return BOSSES.every(({ id }) => S.bosses[id]?.done);
}
