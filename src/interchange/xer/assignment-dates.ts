import { eachInSteps, type Steps } from '../../basics/steps';
import { hourMs, type Time } from '../../basics/time';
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
import type { Activity } from '../../core/schedule/activity';
import { activityCalendar, byId } from '../../core/schedule/lookups';
import { assignmentHours } from '../../core/schedule/rest';
import type { Schedule, XerRow } from '../../core/schedule/schedule';
import { rowsOf } from '../../core/schedule/xer-source';
import type { XerExport } from './export-state';
import { assignmentIdOf, lagField } from './read-resources';
import { mergeXerRow } from './row-edits';
import { formatXerAmount, formatXerDate, formatXerHours, numberOf, parseXerDate } from './rows';

/*
 * P6 keeps dates for each assignment, beside those of its activity, and draws resources and cash flow by them. A schedule
 * knows only those of the activity, so the assignments go along with it.
 */

/** The texts of two dates, between which something is worked on; both empty where it is not. */
type Span = readonly [from: string, to: string];

/** The names of the fields that hold them. */
type Fields = readonly [from: string, to: string];

const spanIn = (row: XerRow, [from, to]: Fields): Span => [row[from] ?? '', row[to] ?? ''];

const actual: Fields = ['act_start_date', 'act_end_date'];

/** All of the work, be it done or not. */
const workIn = (row: XerRow): Span => [
  row.act_start_date || row.restart_date || '',
  row.act_end_date || row.reend_date || '',
];

/** The fields of an assignment for its dates besides those of what is done, with those of its activity for the same. */
const spans: readonly { own: Fields; ofActivity: Fields; isLeft: boolean }[] = [
  { own: ['restart_date', 'reend_date'], ofActivity: ['restart_date', 'reend_date'], isLeft: true },
  { own: ['rem_late_start_date', 'rem_late_end_date'], ofActivity: ['late_start_date', 'late_end_date'], isLeft: true },
  {
    own: ['target_start_date', 'target_end_date'],
    ofActivity: ['target_start_date', 'target_end_date'],
    isLeft: false,
  },
];

/** Of complete work nothing is left. */
const spanOf = (task: XerRow, { ofActivity, isLeft }: (typeof spans)[number]): Span =>
  isLeft && task.status_code === 'TK_Complete' ? ['', ''] : spanIn(task, ofActivity);

/** The dates of an assignment that works whenever its activity does. */
export function datesOfWholeWork(task: XerRow): XerRow {
  const dates: XerRow = { act_start_date: task.act_start_date ?? '', act_end_date: task.act_end_date ?? '' };
  for (const span of spans) [dates[span.own[0]], dates[span.own[1]]] = spanOf(task, span);
  return dates;
}

/** The rows of an assignment and of its activity, as they were read or as they are now. */
interface Work {
  row: XerRow;
  task: XerRow;
  schedule: Schedule;
  activity: Activity;
}

/**
 * Lets the assignments of activities that have moved, begun or ended follow them. How much is done in an hour, by which P6
 * works out how long they take, then fits their units and dates. All others keep what P6 wrote. The rows of the activities, by
 * their ids, are those that go out.
 */
export function* moveAssignments({ tables, schedule, asRead }: XerExport, tasks: ReadonlyMap<string, XerRow>): Steps {
  const source = asRead.sourceXer!;
  const tasksRead = new Map(rowsOf(source, 'TASK').map((row) => [row.task_id, row]));
  const rowsRead = new Map(rowsOf(source, 'TASKRSRC').map((row) => [assignmentIdOf(row), row]));
  const [activitiesRead, activities] = [asRead, schedule].map((one) => byId(one.activities));
  const rows = [...rowsOf(tables, 'TASKRSRC')];
  yield* eachInSteps(rows, (row, place) => {
    const task = tasks.get(row.task_id);
    const was = tasksRead.get(row.task_id);
    const old = rowsRead.get(assignmentIdOf(row));
    const activity = activities.get(row.task_id);
    const read = activitiesRead.get(row.task_id);
    if (!old || !was || !task || !activity || !read || (row === old && task === was)) return;
    const before: Work = { row: old, task: was, schedule: asRead, activity: read };
    const now: Work = { row, task, schedule, activity };
    now.row = mergeXerRow(row, movedDates(before, now));
    if (!hasSameHours(before, now)) {
      now.row = mergeXerRow(now.row, lag(now), lag(before));
      now.row = mergeXerRow(now.row, paceLeft(now), paceLeft(before));
      now.row = mergeXerRow(now.row, pacePlanned(before, now));
    }
    rows[place] = now.row;
  });
  tables.TASKRSRC = rows;
}

function movedDates(before: Work, now: Work): XerRow {
  const { row, task } = now;
  const was = before.task;
  const dates: XerRow = {};
  const clocks = () => [before, now].map(clockOf);
  const left: Kept = { share: shareLeft(before, now), isUnderWay: task.status_code === 'TK_Active' };
  for (const span of spans) {
    const [old, current] = [spanOf(was, span), spanOf(task, span)];
    if (isSame(old, current)) continue;
    const [from, to] = span.own;
    [dates[from], dates[to]] = placed(spanIn(row, span.own), old, current, clocks, span.isLeft ? left : allKept);
  }
  const [start, end] = spanIn(task, actual);
  if (!isSame([start, end], spanIn(was, actual))) {
    const [begun, ended] = placed(workIn(row), workIn(was), workIn(task), clocks, allKept);
    // Whoever is to join later counts as begun with the others, as progress is recorded for all of them.
    dates.act_start_date = start && (end || row.act_start_date ? begun : start);
    dates.act_end_date = end && ended;
  }
  return dates;
}

const clockOf = ({ schedule, activity }: Work) => workClock(activityCalendar(schedule, activity));

/** How much of its time an assignment still takes once its activity has another duration left: as much as of its units. */
function shareLeft(before: Work, now: Work): number {
  const hours = [before, now].map(({ task }) => numberOf(task, 'remain_drtn_hr_cnt'));
  const units = [before, now].map(({ row }) => numberOf(row, 'remain_qty'));
  if (hours[0] === hours[1]) return 1;
  const isByHours = units[0] === units[1] && now.task.status_code === 'TK_Active';
  const [was, is] = isByHours ? hours : units;
  return was > 0 ? is / was : 1;
}

/** Spares the many that have only moved with their activity the working out of what they have already. */
function hasSameHours(before: Work, now: Work): boolean {
  const isWhole = ({ row, task }: Work) => row.restart_date === task.restart_date && row.reend_date === task.reend_date;
  const isSameIn = (of: 'row' | 'task', ...fields: string[]) =>
    fields.every((field) => before[of][field] === now[of][field]);
  return (
    isSameIn('task', 'remain_drtn_hr_cnt', 'target_drtn_hr_cnt') &&
    isSameIn('row', 'remain_qty', 'target_qty') &&
    isWhole(before) &&
    isWhole(now)
  );
}

function lag(work: Work): XerRow {
  if (!(numberOf(work.row, lagField) > 0)) return {};
  const [start, joined] = [work.task.restart_date, work.row.restart_date].map(parseXerDate);
  const hours = start !== null && joined !== null ? workBetween(clockOf(work), start, joined) / hourMs : 0;
  return { [lagField]: formatXerHours(hours) };
}

function paceLeft(work: Work): XerRow {
  const hours = whereCalendarReaches(() => hoursLeft(work), 0);
  return hours > 0 ? { remain_qty_per_hr: formatXerAmount(numberOf(work.row, 'remain_qty') / hours, 8) } : {};
}

/** The hours of an assignment: what is left of its activity when it has joined, or less where it is done before that. */
function hoursLeft({ row, task, schedule, activity }: Work): number {
  const assignment = byId(schedule.assignments).get(assignmentIdOf(row));
  if (!assignment) return 0;
  const hours = assignmentHours(schedule, activity, assignment) - numberOf(row, lagField);
  const [start, end, last] = [row.restart_date, row.reend_date, task.reend_date].map(parseXerDate);
  if (assignment.remainingPerHour !== undefined || start === null || end === null || last === null) return hours;
  return end < last ? Math.min(hours, workHoursBetween(activityCalendar(schedule, activity), start, end)) : hours;
}

/** What is planned for an hour grows with the budget, and shrinks as the duration grows. */
function pacePlanned(before: Work, now: Work): XerRow {
  const perHour = ({ row, activity }: Work) => numberOf(row, 'target_qty') / (activity.originalDurationHours ?? 0);
  const change = perHour(now) / perHour(before);
  const pace = numberOf(before.row, 'target_qty_per_hr') * change;
  return change !== 1 && pace > 0 && pace < Number.POSITIVE_INFINITY
    ? { target_qty_per_hr: formatXerAmount(pace, 8) }
    : {};
}

const isSame = (one: Span, other: Span) => one[0] === other[0] && one[1] === other[1];

/** How much of its length and of its distance from the start an assignment keeps. */
interface Kept {
  share: number;
  isUnderWay: boolean;
}

/**
 * Where an assignment comes to lie within its activity. One that P6 has elsewhere than the whole of it keeps its distance
 * from the start and its length, as far as there is room; what has been done since is no longer part of either.
 */
function placed(own: Span, before: Span, after: Span, clocksOf: () => WorkClock[], kept: Kept): Span {
  const isWithin = own[0] >= before[0] && own[1] <= before[1] && own[0] !== '';
  if (!isWithin || isSame(own, before)) return after;
  const times = [...own, ...before, ...after].map(parseXerDate);
  if (times.includes(null)) return after;
  return whereCalendarReaches(() => placedTimes(times as Time[], clocksOf(), kept), after);
}

const allKept: Kept = { share: 1, isUnderWay: false };

function placedTimes(times: readonly Time[], [clockBefore, clock]: WorkClock[], { share, isUnderWay }: Kept): Span {
  const [from, to, oldStart, oldEnd, start, end] = times;
  const done = isUnderWay
    ? Math.max(0, workBetween(clockBefore, oldStart, oldEnd) - workBetween(clock, start, end))
    : 0;
  const length = Math.round(workBetween(clockBefore, from, to) * share);
  const lag = workBetween(clockBefore, oldStart, from) - done;
  const joins = lag > 0 ? nextWork(clock, workAfter(clock, start, lag)) : start;
  const leaves = to === oldEnd ? end : workAfter(clock, joins, length);
  if (joins < end && leaves <= end) return [formatXerDate(joins), formatXerDate(leaves)];
  return [formatXerDate(Math.max(start, Math.min(joins, workBefore(clock, end, length)))), formatXerDate(end)];
}
