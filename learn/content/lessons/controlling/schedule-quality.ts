import type { CourseLesson } from '../../course';

export const scheduleQuality: CourseLesson = {
  id: 'L14',
  lvl: 3,
  t: 'schedule-quality',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
