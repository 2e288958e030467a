import type { CourseLesson } from '../../course';

export const progress: CourseLesson = {
  id: 'L9',
  lvl: 2,
  t: 'progress',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
