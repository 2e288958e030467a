import type { CourseLesson } from '../../course';

export const logic: CourseLesson = {
  id: 'L4',
  lvl: 1,
  t: 'logic',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
