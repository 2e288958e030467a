import type { CourseLesson } from '../../course';

export const disruption: CourseLesson = {
  id: 'L20',
  lvl: 4,
  t: 'disruption',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
