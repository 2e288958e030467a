import type { CourseLesson } from '../../course';

export const contract: CourseLesson = {
  id: 'L17',
  lvl: 4,
  t: 'contract',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
