import { entryOf } from '../../basics/grouping';
import { roundTo } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { withFields, withSettings } from '../../basics/unchanged';
import { workHoursBetween } from '../calendar/work-time';
import { type Activity, isSummaryLike } from '../schedule/activity';
import { isEstimated } from '../schedule/along-duration';
import { activityCalendar, wbsTree } from '../schedule/lookups';
import { durationPercent, percentByDuration } from '../schedule/percent-complete';
import { remainingStart } from '../schedule/rest';
import { withoutMarks } from '../schedule/run-marks';
import type { Schedule, WbsNode } from '../schedule/schedule';
import { type Dates, spanEfforts } from './efforts';

/** From when to when others are at work; infinite ends stand for a missing one. */
interface Span {
  start: Time;
  finish: Time;
}

const emptySpan = (): Span => ({ start: Number.POSITIVE_INFINITY, finish: Number.NEGATIVE_INFINITY });

/**
 * Stretches levels of effort between the activities they are linked to, and WBS summaries over the work below their
 * node, and has them last as long. The list, which is to become that of the schedule, is changed in place; those without
 * anything to span keep their dates. They get a warning, as do levels of effort that no link lets begin, or end.
 */
export function spanSummaries(activities: Activity[], schedule: Schedule, warnings: string[]): void {
  // The list changes below, so nothing may be remembered by it.
  const counted = activities.filter(({ inactive }) => !inactive);
  const summaries = counted.filter(isSummaryLike);
  if (summaries.length === 0) return;
  const found = new Map<string, Dates>();
  spanWork(counted, summaries, schedule.wbs, found);
  const openEnded = spanEfforts(counted, schedule, found);

  let index = 0;
  for (const activity of summaries) {
    while (activities[index] !== activity) index++;
    const dates = found.get(activity.id);
    const isSpanning = dates !== undefined && !openEnded.has(activity.id);
    if (!isSpanning) {
      const problem =
        activity.type === 'loe'
          ? 'level-of-effort has no predecessor and successor to span'
          : 'summary has nothing below it';
      warnings.push(`${activity.code}: ${problem}`);
    }
    const { start, finish } = dates ?? activity;
    const isNew = activity.unspanned || activity.start === activity.finish;
    const unspanned = (activity.type === 'loe' && !isSpanning && isNew) || undefined;
    const own = withSettings(withoutMarks(dates ? lasting(activity, dates, schedule) : activity), { unspanned });
    if (own !== activity || start !== own.start || finish !== own.finish) activities[index] = { ...own, start, finish };
  }
}

/**
 * The activity with the working time between its dates as its duration. It is done as time goes by: under way, what lies
 * behind the data date is no longer left. Once complete, it stays as it was recorded, whatever becomes of the others.
 */
function lasting(activity: Activity, { start, finish }: Dates, schedule: Schedule): Activity {
  if (activity.status === 'complete' || start === null || finish === null) return activity;
  const calendar = activityCalendar(schedule, activity);
  const hoursFrom = (time: Time) => Math.max(0, roundTo(workHoursBetween(calendar, time, finish), 6));
  const spanned = withFields(activity, {
    originalDurationHours: hoursFrom(start),
    remainingDurationHours: hoursFrom(remainingStart(schedule, activity, start)),
  });
  const percentComplete = isEstimated(activity) ? durationPercent(spanned) : percentByDuration(spanned);
  return withFields(spanned, { percentComplete });
}

/** The dates within a span, of which actual ones stay; null when the span is not whole. */
function datesWithin({ actualStart, actualFinish }: Activity, span: Span | undefined): Dates | null {
  if (!span || !Number.isFinite(span.start) || span.finish < span.start) return null;
  return { start: actualStart ?? span.start, finish: actualFinish ?? span.finish };
}

function spanWork(
  activities: readonly Activity[],
  summaries: readonly Activity[],
  wbs: readonly WbsNode[],
  found: Map<string, Dates>,
): void {
  const ofWbs = summaries.filter((activity) => activity.type === 'wbs-summary');
  if (ofWbs.length === 0) return;
  const spans = spansOfWbs(activities, wbs);
  for (const summary of ofWbs) {
    const dates = datesWithin(summary, spans.get(summary.wbsId));
    if (dates) found.set(summary.id, dates);
  }
}

/** The span of all work in and below each WBS node; the whole project stands under null. */
function spansOfWbs(activities: readonly Activity[], wbs: readonly WbsNode[]): Map<string | null, Span> {
  const spans = new Map<string | null, Span>();
  const widen = (wbsId: string | null, start: Time | null, finish: Time | null) => {
    const span = entryOf(spans, wbsId, emptySpan);
    if (start !== null) span.start = Math.min(span.start, start);
    if (finish !== null) span.finish = Math.max(span.finish, finish);
  };
  for (const activity of activities) {
    if (!isSummaryLike(activity)) widen(activity.wbsId, activity.start, activity.finish);
  }
  const { topDown, parentOf } = wbsTree(wbs);
  for (let i = topDown.length - 1; i >= 0; i--) {
    const span = spans.get(topDown[i].id);
    if (span) widen(parentOf.get(topDown[i].id)?.id ?? null, span.start, span.finish);
  }
  return spans;
}
