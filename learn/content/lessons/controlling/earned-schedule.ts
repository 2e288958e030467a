import type { CourseLesson } from '../../course';

export const earnedSchedule: CourseLesson = {
  id: 'L13',
  lvl: 3,
  t: 'earned-schedule',
  sub: '',
  body: [],
  check: { type: 'mcq', q: '', opts: [], a: 0, hint: '', why: '' },
};
