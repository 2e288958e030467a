import type { CourseLesson } from '../../course';

export const planning: CourseLesson = {
  id: 'L1',
  lvl: 1,
  t: 'planning',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
