import type { CourseLesson } from '../../course';

export const concurrency: CourseLesson = {
  id: 'L19',
  lvl: 4,
  t: 'concurrency',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
