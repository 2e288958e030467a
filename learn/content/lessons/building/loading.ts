import type { CourseLesson } from '../../course';

export const loading: CourseLesson = {
  id: 'L8',
  lvl: 2,
  t: 'loading',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
