import type { CourseLesson } from '../../course';

export const earnedValue: CourseLesson = {
  id: 'L12',
  lvl: 3,
  t: 'earned-value',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
