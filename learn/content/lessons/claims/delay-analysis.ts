import type { CourseLesson } from '../../course';

export const delayAnalysis: CourseLesson = {
  id: 'L18',
  lvl: 4,
  t: 'delay-analysis',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
