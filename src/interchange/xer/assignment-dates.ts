import { eachInSteps, type Steps } from '../../basics/steps';
import { hourMs, type Time } from '../../basics/time';
import type { WorkCalendar } from '../../core/calendar/calendar';
import {
  nextWork,
  type WorkClock,
  whereCalendarReaches,
  workAfter,
  workBefore,
  workBetween,
  workClock,
} from '../../core/calendar/work-clock';
import { workHoursBetween } from '../../core/calendar/work-time';
import { activityCalendar, byId } from '../../core/schedule/lookups';
import type { XerRow } from '../../core/schedule/schedule';
import type { XerExport } from './export-state';
import { lagField } from './read-resources';
import { mergeXerRow } from './row-edits';
import { formatXerDate, formatXerHours, numberOf, parseXerDate, rowsOf } from './rows';

/*
 * P6 keeps dates for each assignment, beside those of its activity, and draws resources and cash flow by them. A schedule
 * knows only those of the activity, so the assignments go along with it.
 */

/** The texts of two dates, between which something is worked on; both empty where it is not. */
type Span = readonly [from: string, to: string];

const spanIn = (row: XerRow, from: string, to: string): Span => [row[from] ?? '', row[to] ?? ''];
const noSpan: Span = ['', ''];

/** Of complete work nothing is left. */
const leftIn = (task: XerRow, from: string, to: string) =>
  task.status_code === 'TK_Complete' ? noSpan : spanIn(task, from, to);

/** All of the work, be it done or not. */
const workIn = (row: XerRow): Span => [
  row.act_start_date || row.restart_date || '',
  row.act_end_date || row.reend_date || '',
];

/** The spans of an assignment besides that of what is done, by their fields, and those of its activity. */
const spans: { fields: [from: string, to: string]; ofActivity: (task: XerRow) => Span; isLeft: boolean }[] = [
  {
    fields: ['restart_date', 'reend_date'],
    ofActivity: (task) => leftIn(task, 'restart_date', 'reend_date'),
    isLeft: true,
  },
  {
    fields: ['rem_late_start_date', 'rem_late_end_date'],
    ofActivity: (task) => leftIn(task, 'late_start_date', 'late_end_date'),
    isLeft: true,
  },
  {
    fields: ['target_start_date', 'target_end_date'],
    ofActivity: (task) => spanIn(task, 'target_start_date', 'target_end_date'),
    isLeft: false,
  },
];

/** The dates of an assignment that works whenever its activity does. */
export function datesOfWholeWork(task: XerRow): XerRow {
  const dates: XerRow = { act_start_date: task.act_start_date ?? '', act_end_date: task.act_end_date ?? '' };
  for (const { fields, ofActivity } of spans) [dates[fields[0]], dates[fields[1]]] = ofActivity(task);
  return dates;
}

/** The hours that are left of an assignment which is done before its activity is; null for any other. */
export function hoursOfShorterWork(row: XerRow, task: XerRow | undefined, calendar: WorkCalendar): number | null {
  const [start, end, last] = [row.restart_date, row.reend_date, task?.reend_date].map(parseXerDate);
  return start !== null && end !== null && last !== null && end < last ? workHoursBetween(calendar, start, end) : null;
}

/** Lets the assignments of activities that have moved, begun or ended follow them. All others keep what P6 wrote. */
export function* moveAssignments({ tables, schedule, asRead }: XerExport): Steps {
  const before = new Map(rowsOf(asRead.sourceXer!, 'TASK').map((row) => [row.task_id, row]));
  const changed = new Map(tables.TASK.flatMap((row) => (before.get(row.task_id) === row ? [] : [[row.task_id, row]])));
  if (changed.size === 0) return;
  const activities = byId(schedule.activities);
  const rows = [...rowsOf(tables, 'TASKRSRC')];
  yield* eachInSteps(rows, (row, place) => {
    const now = changed.get(row.task_id);
    const was = before.get(row.task_id);
    const activity = activities.get(row.task_id);
    if (!now || !was || !activity) return;
    rows[place] = mergeXerRow(
      row,
      movedDates(row, was, now, () => workClock(activityCalendar(schedule, activity))),
    );
  });
  tables.TASKRSRC = rows;
}

function movedDates(row: XerRow, was: XerRow, now: XerRow, clock: () => WorkClock): XerRow {
  const dates: XerRow = {};
  const isUnderWay = now.status_code === 'TK_Active';
  for (const { fields, ofActivity, isLeft } of spans) {
    const [before, after] = [ofActivity(was), ofActivity(now)];
    if (isSame(before, after)) continue;
    const [from, to] = fields;
    [dates[from], dates[to]] = placed(spanIn(row, from, to), before, after, clock, isLeft && isUnderWay);
  }
  const { act_start_date: start = '', act_end_date: end = '' } = now;
  if (start !== (was.act_start_date ?? '') || end !== (was.act_end_date ?? '')) {
    const [begun, ended] = placed(workIn(row), workIn(was), workIn(now), clock);
    // Whoever is to join later counts as begun with the others, as progress is recorded for all of them.
    dates.act_start_date = start && (end || row.act_start_date ? begun : start);
    dates.act_end_date = end && ended;
  }
  if (dates.restart_date !== undefined && numberOf(row, lagField) > 0) {
    const [start, joined] = [now.restart_date, dates.restart_date].map(parseXerDate);
    const lag = formatXerHours(start !== null && joined !== null ? workBetween(clock(), start, joined) / hourMs : 0);
    if (lag !== formatXerHours(numberOf(row, lagField))) dates[lagField] = lag;
  }
  return dates;
}

const isSame = (one: Span, other: Span) => one[0] === other[0] && one[1] === other[1];

/**
 * Where an assignment comes to lie within its activity. One that P6 has elsewhere than the whole of it keeps its distance
 * from the start and its length, as far as there is room; what has been done since is no longer part of either.
 */
function placed(own: Span, before: Span, after: Span, clockOf: () => WorkClock, isUnderWay = false): Span {
  const isWithin = own[0] >= before[0] && own[1] <= before[1] && own[0] !== '';
  if (!isWithin || isSame(own, before)) return after;
  const times = [...own, ...before, ...after].map(parseXerDate);
  if (times.includes(null)) return after;
  return whereCalendarReaches(() => placedTimes(times as Time[], clockOf(), isUnderWay), after);
}

function placedTimes(times: readonly Time[], clock: WorkClock, isUnderWay: boolean): Span {
  const [from, to, oldStart, oldEnd, start, end] = times;
  const [whole, left] = [workBetween(clock, oldStart, oldEnd), workBetween(clock, start, end)];
  const done = isUnderWay ? Math.max(0, whole - left) : 0;
  const length = Math.round(workBetween(clock, from, to) * (1 - done / (whole || 1)));
  const lag = workBetween(clock, oldStart, from) - done;
  const joins = lag > 0 ? nextWork(clock, workAfter(clock, start, lag)) : start;
  const leaves = to === oldEnd ? end : workAfter(clock, joins, length);
  if (joins < end && leaves <= end) return [formatXerDate(joins), formatXerDate(leaves)];
  return [formatXerDate(Math.max(start, Math.min(joins, workBefore(clock, end, length)))), formatXerDate(end)];
}
