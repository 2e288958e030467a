import type { CourseLesson } from '../../course';

export const criticalPath: CourseLesson = {
  id: 'L5',
  lvl: 1,
  t: 'critical-path',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
