import type { CourseLesson } from '../../course';

export const claim: CourseLesson = {
  id: 'L21',
  lvl: 4,
  t: 'claim',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
