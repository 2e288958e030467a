import { roundTo } from '../../basics/numbers';
import { dayMs, monthStart, type Time } from '../../basics/time';
import type { Activity } from '../schedule/activity';
import { type DatedProjects, ownDataDate, ownProject } from '../schedule/own-project';
import type { Assignment, AssignmentBucket } from '../schedule/resources';
import type { FinancialPeriod, Schedule } from '../schedule/schedule';
import { leftSpan } from '../schedule/work-spans';
import { makeFinancialPeriods, periodsByStart } from './financial-periods';
import { overTime } from './over-time';
import { placedBuckets } from './period-plan';
import { addParts } from './uses';

/** Work may slip: so long after its planned finish there are still periods to plan it in. */
const roomAfterFinish = 62 * dayMs;

/**
 * The periods in which what remains of an activity can be planned: the project's financial periods from now on, or
 * calendar months where it has none there. Others are among them as far as something is planned there already.
 */
export function futurePeriods(
  schedule: DatedProjects & Pick<Schedule, 'financialPeriods'>,
  activity: Activity,
  now: Time,
  planned: readonly AssignmentBucket[] = [],
): FinancialPeriod[] {
  const { start, finish } = activity;
  const { financialPeriods = [] } = ownProject(schedule, activity);
  const from = Math.max(ownDataDate(schedule, activity) ?? now, start ?? Number.NEGATIVE_INFINITY);
  const to = Math.max(from + dayMs, finish ?? Number.NEGATIVE_INFINITY) + roomAfterFinish;
  const own = periodsByStart(financialPeriods).filter((period) => period.finish > from && period.start < to);
  const offered = own.length > 0 ? own : makeFinancialPeriods(monthStart(from), to, 'month');
  const others = planned.filter((bucket) => !offered.some(({ start }) => start === bucket.start));
  const named = others.map(({ start, finish }) => ({
    ...makeFinancialPeriods(start, start + 1, 'month')[0],
    start,
    finish,
  }));
  return [...offered, ...named].sort((a, b) => a.start - b.start);
}

/** What is planned by period, as the work is scheduled now. */
export function presentPlan(
  schedule: Schedule,
  activity: Activity,
  assignment: Assignment,
  now: Time,
): readonly AssignmentBucket[] {
  const span = leftSpan(schedule, activity, ownDataDate(schedule, activity) ?? now);
  return span ? placedBuckets(schedule, activity, assignment, span.from) : (assignment.buckets ?? []);
}

/** The units that are planned in each of some periods. */
export function plannedByPeriod(buckets: readonly AssignmentBucket[], periods: readonly FinancialPeriod[]): number[] {
  const planned = new Map(buckets.map(({ start, qty }) => [start, qty]));
  return periods.map(({ start }) => planned.get(start) ?? 0);
}

/** What remains of an assignment over some periods, as it would be worked on without a plan or a curve. */
export function spreadEvenly(
  schedule: Schedule,
  activity: Activity,
  assignment: Assignment,
  periods: readonly FinancialPeriod[],
): number[] {
  const units = periods.map(() => 0);
  const { buckets, curveId, ...even } = assignment;
  const spans = periods.map(({ start, finish: end }) => ({ start, end }));
  for (const use of overTime(schedule, activity, even, 'units').left) addParts(units, use, spans);
  return units.map((amount) => roundTo(amount, 2));
}
