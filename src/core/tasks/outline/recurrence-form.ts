import { dayMs, type Time, utcDayStart } from '../../../basics/time';
import type { RowRef } from '../../edits/row-places';
import { ownHoursPerDay } from '../../schedule/lookups';
import { ownDataDate } from '../../schedule/own-project';
import type { Schedule } from '../../schedule/schedule';
import { parseDurationText } from '../texts/duration-text';
import { summaryAbove } from './new-task';
import { generateRecurringTasks, type RecurrenceSpec } from './recurring-tasks';

/** A series of tasks as a form holds it. Its dates are days. */
export interface RecurrenceForm
  extends Required<Pick<RecurrenceSpec, 'name' | 'pattern' | 'every' | 'weekdays' | 'dayOfMonth' | 'count'>> {
  /** As typed. */
  duration: string;
  start: Time | null;
  /** What ends the series: the number of its tasks, or a day. */
  ends: 'after' | 'by';
  end: Time | null;
}

/** A weekly meeting beside a row, from the status date of its project on, or from today in one without. */
export function newRecurrenceForm(schedule: Schedule, now: Time, beside?: RowRef): RecurrenceForm {
  const start = utcDayStart(ownDataDate(schedule, { wbsId: summaryBeside(schedule, beside) }) ?? now);
  return {
    name: 'Progress meeting',
    duration: '1h',
    pattern: 'weekly',
    every: 1,
    weekdays: [1],
    dayOfMonth: 1,
    start,
    ends: 'after',
    count: 10,
    end: start + 90 * dayMs,
  };
}

/** Adds the series of a form beside a row, else at the top level. Throws a sentence when it cannot be read or is empty. */
export function addRecurringTasks(
  schedule: Schedule,
  form: RecurrenceForm,
  beside: RowRef | undefined,
): ReturnType<typeof generateRecurringTasks> & { name: string } {
  const { duration, start, ends, end, count, ...pattern } = form;
  const name = form.name.trim() || 'Recurring task';
  const parentWbsId = summaryBeside(schedule, beside);
  const hours = parseDurationText(duration, ownHoursPerDay(schedule, { wbsId: parentWbsId }))?.hours;
  if (hours === undefined) throw new Error(`"${duration}" is not a duration.`);
  if (start === null) throw new Error('Enter a start date.');
  const result = generateRecurringTasks(schedule, {
    ...pattern,
    name,
    hours,
    start,
    ...(ends === 'after' ? { count } : { end: end ?? start }),
    parentWbsId,
  });
  if (result.added === 0) throw new Error('No occurrences fall in that range.');
  return { ...result, name };
}

function summaryBeside(schedule: Schedule, beside: RowRef | undefined): string | null {
  return beside ? summaryAbove(schedule, beside) : null;
}
