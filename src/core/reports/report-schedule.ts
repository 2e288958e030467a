import { makeId } from '../../basics/ids';
import { clamp } from '../../basics/numbers';
import { dayMs, hourMs, minuteMs, monthStartPlus, utcDayStart } from '../../basics/time';

/** Sends a dashboard by e-mail at a local time of a fixed offset, which knows no summer time. */
export interface ReportSchedule {
  id: string;
  name: string;
  dashboardId: string;
  /** The stored project to report on; null until one is chosen. */
  projectId: string | null;
  to: string[];
  cc: string[];
  /** Both may hold "{project}", "{date}" and "{datadate}". */
  subject: string;
  body: string;
  frequency: 'daily' | 'weekly' | 'monthly';
  /** As in "08:00". */
  time: string;
  /** 0 is Sunday. None counts as Monday. */
  weekdays: number[];
  /** -1, and any day that a month lacks, is its last day. */
  monthDay: number;
  /** East of UTC. */
  utcOffsetMinutes: number;
  formats: ('pdf' | 'xlsx')[];
  enabled: boolean;
  /** ISO texts. */
  lastRunAt: string | null;
  nextRunAt: string | null;
}

export interface ReportRunResult {
  /** "sent", or a word for what happened instead. */
  status: string;
  message: string;
}

export interface ReportRun extends ReportRunResult {
  id: string;
  scheduleId: string;
  /** ISO text. */
  at: string;
}

/** A weekly report of a dashboard, to nobody yet. */
export function newReportSchedule(dashboardId: string): ReportSchedule {
  return {
    id: makeId('sch'),
    name: 'Weekly progress report',
    dashboardId,
    projectId: null,
    to: [],
    cc: [],
    subject: '{project} – progress report {date}',
    body: 'Hello,\n\nPlease find attached the {project} progress report as of {datadate}.\n\nRegards',
    frequency: 'weekly',
    time: '08:00',
    weekdays: [1],
    monthDay: 1,
    utcOffsetMinutes: 240,
    formats: ['pdf', 'xlsx'],
    enabled: true,
    lastRunAt: null,
    nextRunAt: null,
  };
}

const searchedDays = 400;

/** The first run strictly after a moment, both in real time. Throws when the schedule never runs. */
export function nextRunTime(schedule: ReportSchedule, after: number): number {
  const [hour = 0, minute = 0] = schedule.time.split(':').map((part) => Number(part) || 0);
  const offset = schedule.utcOffsetMinutes * minuteMs;
  const today = utcDayStart(after + offset);
  for (let day = today; day < today + searchedDays * dayMs; day += dayMs) {
    const run = day + (hour * 60 + minute) * minuteMs - offset;
    if (run > after && runsOn(schedule, day)) return run;
  }
  throw new Error(`Could not compute the next run within ${searchedDays} days`);
}

/** A schedule as it is stored at a moment: with its next run, unless it is switched off. */
export function withNextRun(schedule: ReportSchedule, now: number): ReportSchedule {
  return { ...schedule, nextRunAt: schedule.enabled ? new Date(nextRunTime(schedule, now)).toISOString() : null };
}

const retriedAfterMs = 15 * minuteMs;
const retriedForMs = 4 * hourMs;

/**
 * The next run of a schedule whose report the mail server did not take, as an ISO text: soon again for some hours after it
 * was first tried, then at its usual time.
 */
export function nextTry(schedule: ReportSchedule, firstTriedAt: number, now: number): string | null {
  const { nextRunAt } = withNextRun(schedule, now);
  if (nextRunAt === null || now - firstTriedAt > retriedForMs) return nextRunAt;
  return new Date(Math.min(now + retriedAfterMs, Date.parse(nextRunAt))).toISOString();
}

/** Whether a schedule runs next because its report could not be sent in time. */
export function isRetried(schedule: ReportSchedule): boolean {
  const next = Date.parse(schedule.nextRunAt ?? '');
  return !Number.isNaN(next) && nextRunTime(schedule, next - 1) !== next;
}

function runsOn({ frequency, weekdays, monthDay }: ReportSchedule, day: number): boolean {
  const date = new Date(day);
  if (frequency === 'weekly') return (weekdays.length > 0 ? weekdays : [1]).includes(date.getUTCDay());
  if (frequency !== 'monthly') return true;
  const lastDay = new Date(monthStartPlus(day, 1) - dayMs).getUTCDate();
  return date.getUTCDate() === (monthDay === -1 ? lastDay : clamp(monthDay, 1, lastDay));
}
