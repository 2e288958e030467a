import type { CourseLesson } from '../../course';

export const updates: CourseLesson = {
  id: 'L10',
  lvl: 2,
  t: 'updates',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
