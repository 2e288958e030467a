import type { CourseLesson } from '../../course';

export const recovery: CourseLesson = {
  id: 'L16',
  lvl: 3,
  t: 'recovery',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
