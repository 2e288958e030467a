import type { CourseLesson } from '../../course';

export const risk: CourseLesson = {
  id: 'L15',
  lvl: 3,
  t: 'risk',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
