import type { CourseLesson } from '../../course';

export const reports: CourseLesson = {
  id: 'L11',
  lvl: 2,
  t: 'reports',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
