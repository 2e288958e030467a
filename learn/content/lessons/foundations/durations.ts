import type { CourseLesson } from '../../course';

export const durations: CourseLesson = {
  id: 'L3',
  lvl: 1,
  t: 'durations',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
