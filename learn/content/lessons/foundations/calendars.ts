import type { CourseLesson } from '../../course';

export const calendars: CourseLesson = {
  id: 'L6',
  lvl: 1,
  t: 'calendars',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
