/*
 * Measures a schedule by fourteen metrics, which are shares of findings or indexes around 1.
 * checkSchedule collects the open activities, the links that touch them and the activities due by
 * the baseline, and passes what it finds to share or test, which add the verdict. The critical
 * path is the exception: it enters as a fixed, undecided entry, because judging it takes further
 * scheduling runs. Dates are compared with the data date of the activity's own project, so merged
 * projects can be checked together.
 */
import { roundTo } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { dayMs } from '../../basics/time';
import { whereCalendarReaches } from '../calendar/work-clock';
import { addWorkHours, workHoursBetween } from '../calendar/work-time';
import { activityCosts } from '../cost/activity-costs';
import { type Activity, hoursToDo, isMilestone, isSummaryLike, type Relationship } from '../schedule/activity';
import { findLinkEnds } from '../schedule/activity-places';
import { hasOnlyPlannedDates } from '../schedule/assigned-baseline';
import { countedSchedule } from '../schedule/counted';
import { leastFloat } from '../schedule/least-float';
import { activityCalendar, dayHours } from '../schedule/lookups';
import { ownDataDate } from '../schedule/own-project';
import type { Schedule } from '../schedule/schedule';

interface ScheduleCheckResult {
  /** How many activities were checked: the open ones that stand for work. */
  checked: number;
  /**
   * In a fixed order, from "logic" to "bei".
   */
  metrics: CheckMetric[];
}

export interface CheckMetric {
  id: string;
  name: string;
  description: string;
  /** The number of findings, or the index of a test. */
  value: number;
  /** Null for tests, which have an index instead. */
  percent: number | null;
  threshold: string;
  /** Null of the critical path, which only `testCriticalPath` can tell of. */
  pass: boolean | null;
  /** What was found; of relationships the successors, so an activity may stand here more than once. */
  activityIds: string[];
}

/** Longer than this many working days, durations and floats hide more than they say. */
const longDays = 44;
/**
 * These can hold an activity at a date or before it, even when its predecessors run late. A start
 * on or after a date is not among them, since logic can still push the work later.
 */
const strictConstraints = new Set([
  'start-on',
  'finish-on',
  'mandatory-start',
  'mandatory-finish',
  'start-on-or-before',
  'finish-on-or-before',
]);

/** Scores the quality of a schedule by the fourteen points of the DCMA assessment. */
export const checkSchedule = remembered((project: Schedule): ScheduleCheckResult => {
  // All that follows works on this schedule, not on the project: places in its activities are used
  // as indexes below.
  const schedule = countedSchedule(project);
  const { activities, relationships, resources } = schedule;
  // Flags by place in activities: "from" marks those with a successor, "to" those with a
  // predecessor.
  const isLinked = { from: new Uint8Array(activities.length), to: new Uint8Array(activities.length) };
  const ends = findLinkEnds(activities, relationships);
  // The filter also sets the flags, for links between finished activities too, so it has to run
  // before the logic metric reads them. A link is kept when at least one of its ends is open; a
  // negative place means that the end was not found.
  const links = relationships.filter((_, l) => {
    const [from, to] = [ends.from[l], ends.to[l]];
    if (from >= 0) isLinked.from[from] = 1;
    if (to >= 0) isLinked.to[to] = 1;
    return (from >= 0 && isOpen(activities[from])) || (to >= 0 && isOpen(activities[to]));
  });
  const open = activities.filter(isOpen);
  const loaded = activityCosts(schedule);
  // Finished activities stay in, because they can have finished late.
  const due = activities.filter((activity) => activity.type !== 'wbs-summary' && isDue(schedule, activity));
  const plan = hasOnlyPlannedDates(schedule) ? 'planned dates' : 'baseline';
  // Milestones have no duration to judge or to load with resources, so two of the metrics leave
  // them out. They still count in the number that the share is taken of.
  const work = open.filter((activity) => !isMilestone(activity));

  const ofOpen = (found: readonly Activity[]): Finding => ({ found: idsOf(found), of: open.length });
  // An activity with two faulty links into it appears twice, which keeps the number of findings in
  // step with the number of links.
  const ofLinks = (found: readonly Relationship[]): Finding => ({
    found: found.map(({ successorId }) => successorId),
    of: links.length,
  });
  // Missing logic is searched in all activities and not in the open ones, because the flags go by
  // place in the full list. The resources metric finds nothing in a schedule that has no
  // resources, and its limit of 100 lets any share pass: it is there to report.
  const metrics = [
    share(
      'logic',
      'Missing Logic',
      'Open activities without a predecessor or a successor.',
      ofOpen(activities.filter((one, a) => isOpen(one) && !(isLinked.from[a] && isLinked.to[a]))),
    ),
    share(
      'leads',
      'Leads',
      'Relationships with negative lag.',
      ofLinks(links.filter((link) => link.lagHours < 0)),
      none,
    ),
    share('lags', 'Lags', 'Relationships with positive lag.', ofLinks(links.filter((link) => link.lagHours > 0))),
    share(
      'relTypes',
      'Relationship Types',
      'Relationships that are not Finish-to-Start (at least 90% should be FS).',
      ofLinks(links.filter((link) => link.type !== 'FS')),
      { threshold: '≥ 90% FS', limit: 10 },
    ),
    share(
      'hardConstraints',
      'Hard Constraints',
      'Activities with constraints that stop logic driving the dates.',
      ofOpen(
        open.filter(({ constraint, secondaryConstraint }) =>
          [constraint, secondaryConstraint].some((one) => one && strictConstraints.has(one.type)),
        ),
      ),
    ),
    share(
      'highFloat',
      'High Float',
      'Activities with more than 44 working days of total float.',
      ofOpen(open.filter((activity) => (activity.totalFloatHours ?? 0) / dayHours(schedule, activity) > longDays)),
    ),
    share(
      'negFloat',
      'Negative Float',
      'Activities with negative total float.',
      ofOpen(open.filter(({ totalFloatHours }) => (totalFloatHours ?? 0) < 0)),
      none,
    ),
    share(
      'highDuration',
      'High Duration',
      'Activities with more than 44 working days remaining.',
      ofOpen(work.filter((activity) => hoursToDo(activity) / dayHours(schedule, activity) > longDays)),
    ),
    share(
      'invalidDates',
      'Invalid Dates',
      'Actual dates after the data date, or forecast dates before it.',
      {
        found: idsOf(activities.filter((activity) => hasInvalidDates(schedule, activity))),
        of: activities.length,
      },
      none,
    ),
    share(
      'resources',
      'Resources',
      'Activities with duration but no resource or cost loading.',
      ofOpen(resources.length === 0 ? [] : work.filter(({ id }) => !loaded.has(id))),
      { threshold: 'Report', limit: 100 },
    ),
    share('missed', 'Missed Activities', `Activities due by the ${plan} that finished late or are not finished.`, {
      found: idsOf(due.filter(isMissed)),
      of: due.length,
    }),
    untestedPath,
    test(
      'cpli',
      'CPLI',
      'Critical Path Length Index: (remaining length + total float) / remaining length.',
      criticalPathIndex(schedule, open),
    ),
    test(
      'bei',
      'BEI',
      `Baseline Execution Index: activities finished / activities due by the ${plan}.`,
      executionIndex(schedule, due.length),
    ),
  ];
  return { checked: open.length, metrics };
});

/** The share of a metric, as it stands beside its threshold and its verdict; empty for tests. */
export function shareText({ id, value, percent }: CheckMetric): string {
  if (percent === null) return '';
  // One lead among 3000 links is 0.03%, which rounds to 0. The text must not look like no finding
  // at all.
  const text = value > 0 && percent === 0 ? '< 0.1%' : `${percent}%`;
  // The threshold beside it speaks of the FS share, while the percentage is of the others.
  return id === 'relTypes' ? `${text} not FS` : text;
}

interface Finding {
  found: string[];
  /** Among how many. */
  of: number;
}

/** The largest share in percent that passes; with "none", not even one finding does. */
interface Limit {
  /**
   * Just the text that is shown; the verdict comes from the two fields below, so they have to be
   * changed together.
   */
  threshold: string;
  limit: number;
  /**
   * Needed beside a limit of 0, because a few findings among thousands round to 0% and would pass.
   */
  none?: boolean;
}

const usual: Limit = { threshold: '≤ 5%', limit: 5 };
const none: Limit = { threshold: '0%', limit: 0, none: true };

function share(
  id: string,
  name: string,
  description: string,
  { found, of }: Finding,
  { threshold, limit, none = false }: Limit = usual,
): CheckMetric {
  const value = found.length;
  // With nothing to check, the divisor 1 gives 0% instead of NaN, and the metric passes.
  const percent = roundTo((value / Math.max(1, of)) * 100, 1);
  // The rounded share is compared, so what is shown and the verdict agree: 5.04% reads as 5% and
  // passes.
  const pass = none ? value === 0 : percent <= limit;
  return { id, name, description, value, percent, threshold, pass, activityIds: found };
}

/**
 * The value comes in rounded to two decimals, so 0.946 has become 0.95 and passes. An index names
 * no activities.
 */
function test(id: string, name: string, description: string, value: number): CheckMetric {
  const pass = value >= 0.95;
  return { id, name, description, value, percent: null, threshold: '≥ 0.95', pass, activityIds: [] };
}

/**
 * One object shared by the results of all checks, so it must be replaced and not changed when the
 * verdict is known.
 */
const untestedPath: CheckMetric = {
  id: 'criticalPath',
  name: 'Critical Path Test',
  description: 'A continuous critical path exists to the project finish.',
  value: 0,
  percent: null,
  threshold: 'Pass',
  pass: null,
  activityIds: [],
};

function idsOf(activities: readonly Activity[]): string[] {
  return activities.map(({ id }) => id);
}

/**
 * Work under way and milestones count as open.
 */
function isOpen(activity: Activity): boolean {
  return activity.status !== 'complete' && !isSummaryLike(activity);
}

function hasInvalidDates(schedule: Schedule, activity: Activity): boolean {
  const { status, start, finish, actualStart, actualFinish } = activity;
  const dataDate = ownDataDate(schedule, activity);
  if (dataDate === null) return false;
  // A time exactly at the data date is valid both as an actual and as a forecast.
  const isAfter = (time: number | null) => time !== null && time > dataDate;
  const isBefore = (time: number | null) => time !== null && time < dataDate;
  // The forecast start matters just before work has begun, since work under way normally started
  // before the data date. A finished activity is judged by its actual dates alone.
  return (
    isAfter(actualStart) ||
    isAfter(actualFinish) ||
    (status !== 'complete' && isBefore(finish)) ||
    (status === 'not-started' && isBefore(start))
  );
}

/**
 * A baseline finish exactly at the data date is already due. Without a data date or a baseline
 * finish, nothing is.
 */
function isDue(schedule: Schedule, activity: Activity): boolean {
  const { baselineFinish } = activity;
  const dataDate = ownDataDate(schedule, activity);
  return dataDate !== null && baselineFinish !== null && baselineFinish <= dataDate;
}

/** Up to half a day after the baseline still counts as in time. */
function isMissed({ status, actualFinish, finish, baselineFinish }: Activity): boolean {
  // The scheduled finish stands in when a completed activity has no actual one. If both are
  // missing, it is not counted as missed. The baseline finish can't be null here, because the
  // caller passes in due activities.
  const finished = actualFinish ?? finish;
  return status !== 'complete' || (finished !== null && finished > baselineFinish! + dayMs / 2);
}

/** Length and float are both working time on the calendar of the activity that finishes last; a day is the shortest length. */
function criticalPathIndex(schedule: Schedule, open: readonly Activity[]): number {
  const least = leastFloat(schedule, open);
  // Without any float to measure, the index is neutral and passes.
  if (!least) return 1;
  // Of several with the same finish the first one stays. Without a start value reduce throws on an
  // empty list, so the return above has to come first.
  const last = open.reduce((last, one) => ((one.finish ?? 0) > (last.finish ?? 0) ? one : last));
  const calendar = activityCalendar(schedule, last);
  // Without a data date the length is measured from the finish to itself, and the minimum of one
  // day applies.
  const dataDate = ownDataDate(schedule, last) ?? last.finish ?? 0;
  const finish = last.finish ?? dataDate;
  // The minimum also keeps the division below from a length of 0 when the finish is at the data
  // date.
  const length = Math.max(dayHours(schedule, last), workHoursBetween(calendar, dataDate, finish));
  // Float hours belong to the calendar of their own activity, so they can't be added to the length
  // directly. They are walked from the finish on that calendar, and the stretch is measured again
  // on the calendar of the last activity: −168 hours around the clock lead back one week, which is
  // −40 hours on a standard calendar.
  const float = whereCalendarReaches(() => {
    const allowed = addWorkHours(activityCalendar(schedule, least.activity), finish, least.hours);
    return workHoursBetween(calendar, finish, allowed);
  }, least.hours);
  // With 80 hours to go and 8 hours of negative float this is 72 / 80 = 0.9, below the 0.95 that
  // passes.
  return roundTo((length + float) / length, 2);
}

function executionIndex(schedule: Schedule, due: number): number {
  // Nothing due means nothing is behind, and it avoids dividing by 0.
  if (due === 0) return 1;
  // Finishing late still counts as done, unlike in the missed metric: with two of three finished
  // the index is 0.67, even if one of them was late.
  const done = schedule.activities.filter((activity) => activity.status === 'complete' && isDue(schedule, activity));
  return roundTo(done.length / due, 2);
}
