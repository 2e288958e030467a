import type { CourseLesson } from '../../course';

export const programmeLevels: CourseLesson = {
  id: 'L7',
  lvl: 2,
  t: 'programme-levels',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
