import { sum } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { hasWorkingTime } from '../calendar/calendar';
import { addWorkHours } from '../calendar/work-time';
import { type Activity, hoursDone } from './activity';
import { ownDataDate, waitsForDataDate } from './data-dates';
import { activityCalendar } from './lookups';
import type { Schedule } from './schedule';

/**
 * When the work that is left of an activity begins, as long as no other holds it. Under way, it waits for the data date;
 * in a project without a status date it goes on where what has been done ends.
 */
export function remainingStart(schedule: Schedule, activity: Activity & { start: Time }): Time {
  const { status, start, projectId } = activity;
  if (status !== 'in-progress') return start;
  if (!waitsForDataDate(schedule, projectId)) return endOfWorkDone(schedule, activity);
  return Math.max(start, ownDataDate(schedule, projectId) ?? start);
}

/** Pauses that lie behind have taken their time too. */
function endOfWorkDone(schedule: Schedule, activity: Activity & { start: Time }): Time {
  const { actualStart, start, splits = [] } = activity;
  const calendar = activityCalendar(schedule, activity);
  // Where nobody ever works, the next scheduling run says so.
  if (!hasWorkingTime(calendar)) return actualStart ?? start;
  const done = hoursDone(activity);
  const pauses = sum(splits.map(({ at, gap }) => (at > 0 && at <= done && gap > 0 ? gap : 0)));
  return addWorkHours(calendar, actualStart ?? start, done + pauses);
}
