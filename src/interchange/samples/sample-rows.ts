import { formatClockTime } from '../../basics/time';
import type { WorkCalendar } from '../../core/calendar/calendar';
import type { SampleTask } from './sample-xer';

/** An activity of a hand-made sample. Its dates are days; its codes are one value of each type, with blanks between. */
export type SampleRow = readonly [
  id: number,
  code: string,
  name: string,
  wbs: number,
  start: string,
  finish: string,
  pct: number,
  floatDays: number,
  codes: string,
  special?: Pick<SampleTask, 'type' | 'bStart' | 'bFinish'>,
];

/** The activities from the morning of their first day to the evening of their last; a milestone is at one of the two. */
export function tasksOf(
  rows: readonly SampleRow[],
  calendar: WorkCalendar,
  codeTypes: readonly string[],
): SampleTask[] {
  const { morning, evening } = dayEnds(calendar);
  return rows.map(([id, code, name, wbs, start, finish, pct, floatDays, codes, special = {}]) => {
    const { type = 'TT_Task', bStart, bFinish } = special;
    return {
      id: String(id),
      code,
      name,
      wbs: String(wbs),
      start: (type === 'TT_FinMile' ? evening : morning)(start),
      finish: (type === 'TT_Mile' ? morning : evening)(finish),
      pct,
      float: floatDays * calendar.hoursPerDay,
      type,
      bStart: bStart && morning(bStart),
      bFinish: bFinish && evening(bFinish),
      codes: Object.fromEntries(codes.split(' ').map((value, at) => [codeTypes[at], value])),
    };
  });
}

/** Turn a day such as "2026-10-19" into the moments at which its work begins and ends. */
export function dayEnds({ week: [, monday] }: WorkCalendar) {
  const at = (hour: number) => (day: string) => `${day} ${formatClockTime(hour)}`;
  return { morning: at(monday[0][0]), evening: at(monday.at(-1)![1]) };
}
