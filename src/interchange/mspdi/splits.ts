import { dayMs, hourMs, minuteMs, type Time } from '../../basics/time';
import type { WorkCalendar } from '../../core/calendar/calendar';
import { whereCalendarReaches } from '../../core/calendar/work-clock';
import { addWorkHours, nextWorkTime, workHoursBetween } from '../../core/calendar/work-time';
import { type Activity, type ActivitySplit, hoursDone, hoursToDo } from '../../core/schedule/activity';
import { activityCalendar, byId } from '../../core/schedule/lookups';
import { pausesAhead, restOf } from '../../core/schedule/rest';
import type { Schedule } from '../../core/schedule/schedule';
import { children, childText, type XmlElement, type XmlWriter } from '../xml';
import { formatMspDate, formatMspQuantity, hoursIn, mspDateIn } from './forms';

/** The work that is left of an assignment: when it begins, and when nothing of it is done in between. */
export interface InterruptedWork {
  activityId: string;
  from: Time;
  pauses: [from: Time, to: Time][];
}

/** How the file calls the periods of work that is left, and how one that a day is the longest. */
const remainingWork = '1';
const inDays = 2;

/** What the periods of an assignment tell of its pauses; null for one without any. */
export function interruptedWorkOf(assignment: XmlElement): InterruptedWork | null {
  const pauses: InterruptedWork['pauses'] = [];
  let begin: Time | null = null;
  let isPausing = false;
  for (const period of children(assignment, 'TimephasedData')) {
    if (childText(period, 'Type') !== remainingWork) continue;
    const from = mspDateIn(period, 'Start');
    const to = mspDateIn(period, 'Finish');
    const hours = hoursIn(period, 'Value');
    begin ??= from;
    // Nights and weekends have no hours at all, and a pause goes on through them.
    if (from === null || to === null || hours === null) continue;
    if (hours === 0 && isPausing) pauses.at(-1)![1] = to;
    else if (hours === 0) pauses.push([from, to]);
    isPausing = hours === 0;
  }
  return begin === null || pauses.length === 0
    ? null
    : { activityId: childText(assignment, 'TaskUID'), from: begin, pauses };
}

/** Splits the tasks of a schedule that was just read where pauses are why they take longer than their duration. */
export function splitTasks(schedule: Schedule, interrupted: readonly InterruptedWork[]): void {
  for (const work of interrupted) {
    const activity = byId(schedule.activities).get(work.activityId);
    const splits = activity && !activity.splits && splitsOf(schedule, activity, work);
    if (splits) activity.splits = splits;
  }
}

function splitsOf(schedule: Schedule, activity: Activity, work: InterruptedWork): ActivitySplit[] | null {
  if (activity.finish === null) return null;
  const calendar = activityCalendar(schedule, activity);
  const splits: ActivitySplit[] = [];
  let paused = 0;
  for (const [from, to] of work.pauses) {
    const gap = workHoursBetween(calendar, from, to);
    if (gap <= 0) continue;
    splits.push({ at: hoursDone(activity) + workHoursBetween(calendar, work.from, from) - paused, gap });
    paused += gap;
  }
  const unexplained = workHoursBetween(calendar, work.from, activity.finish) - hoursToDo(activity) - paused;
  return paused > 0 && Math.abs(unexplained) * hourMs < minuteMs ? splits : null;
}

/** A stretch of time in which work goes on, or pauses for as many working hours. */
interface Stretch {
  from: Time;
  to: Time;
  isPause: boolean;
}

/** How the work that is left of a task is spread over time, if there are pauses in it. */
interface SplitWork {
  calendar: WorkCalendar;
  hours: number;
  stretches: readonly Stretch[];
}

export function splitWorkOf(schedule: Schedule, activity: Activity): SplitWork | null {
  const { start, finish, status } = activity;
  const pauses = status === 'complete' ? [] : pausesAhead(activity);
  if (pauses.length === 0 || start === null || finish === null) return null;
  const calendar = activityCalendar(schedule, activity);
  const spread = (): SplitWork => {
    const stretches: Stretch[] = [];
    let from = nextWorkTime(calendar, restOf(schedule, { ...activity, start }).from);
    let done = hoursDone(activity);
    for (const { at, gap } of pauses) {
      const stop = addWorkHours(calendar, from, at - done);
      const resume = nextWorkTime(calendar, addWorkHours(calendar, stop, gap));
      stretches.push({ from, to: stop, isPause: false }, { from: stop, to: resume, isPause: true });
      from = resume;
      done = at;
    }
    return { calendar, hours: hoursToDo(activity), stretches: [...stretches, { from, to: finish, isPause: false }] };
  };
  return whereCalendarReaches<SplitWork | null>(spread, null);
}

/** Writes the periods of an assignment, of whose quantity some is left, on a task with pauses. */
export function writePeriods(writer: XmlWriter, uid: number, work: SplitWork, left: number): void {
  for (const { from, to, isPause } of work.stretches) {
    for (let day = from; day < to; day += dayMs) {
      const end = Math.min(day + dayMs, to);
      const hours = workHoursBetween(work.calendar, day, end);
      writer.group('TimephasedData', {
        Type: remainingWork,
        UID: uid,
        Start: formatMspDate(day),
        Finish: formatMspDate(end),
        Unit: inDays,
        // Where nobody would work anyway, there is no pause.
        Value: hours > 0 ? formatMspQuantity(isPause ? 0 : (left * hours) / work.hours) : null,
      });
    }
  }
}
