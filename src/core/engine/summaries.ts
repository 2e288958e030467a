import { entryOf } from '../../basics/grouping';
import { roundTo } from '../../basics/numbers';
import type { Time } from '../../basics/time';
import { withFields } from '../../basics/unchanged';
import { workHoursBetween } from '../calendar/work-time';
import { type Activity, isSummaryLike, type Relationship } from '../schedule/activity';
import { isEstimated } from '../schedule/along-duration';
import { activityCalendar, wbsTree } from '../schedule/lookups';
import { durationPercent, percentByDuration } from '../schedule/percent-complete';
import { remainingStart } from '../schedule/rest';
import { withoutMarks } from '../schedule/run-marks';
import type { Schedule, WbsNode } from '../schedule/schedule';

/** From when to when others are at work; infinite ends stand for a missing one. */
interface Span {
  start: Time;
  finish: Time;
}

type Dates = Pick<Activity, 'start' | 'finish'>;

const emptySpan = (): Span => ({ start: Number.POSITIVE_INFINITY, finish: Number.NEGATIVE_INFINITY });

/**
 * Stretches levels of effort between the activities they are linked to, and WBS summaries over the work below their
 * node, and has them last as long. The list, which is to become that of the schedule, is changed in place; those without
 * anything to span keep their dates and get a warning.
 */
export function spanSummaries(activities: Activity[], schedule: Schedule, warnings: string[]): void {
  const { relationships, wbs } = schedule;
  // The list changes below, so nothing may be remembered by it.
  const counted = activities.filter(({ inactive }) => !inactive);
  const summaries = counted.filter(isSummaryLike);
  if (summaries.length === 0) return;
  const found = new Map<string, Dates>();
  spanWork(counted, summaries, wbs, found);
  spanEfforts(counted, summaries, relationships, found);

  let index = 0;
  for (const activity of summaries) {
    while (activities[index] !== activity) index++;
    const dates = found.get(activity.id);
    if (!dates) {
      const problem =
        activity.type === 'loe'
          ? 'level-of-effort has no predecessor and successor to span'
          : 'summary has nothing below it';
      warnings.push(`${activity.code}: ${problem}`);
    }
    const { start, finish } = dates ?? activity;
    const own = withoutMarks(dates ? lasting(activity, dates, schedule) : activity);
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
    remainingDurationHours: hoursFrom(remainingStart(schedule, { ...activity, start })),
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

/** Levels of effort may hang on one another, so their dates are worked out until they hold. */
function spanEfforts(
  activities: readonly Activity[],
  summaries: readonly Activity[],
  relationships: readonly Relationship[],
  found: Map<string, Dates>,
): void {
  const efforts = new Map(summaries.filter((activity) => activity.type === 'loe').map((effort) => [effort.id, effort]));
  if (efforts.size === 0) return;
  const links = relationships.filter((link) => efforts.has(link.predecessorId) || efforts.has(link.successorId));
  const byId = new Map(activities.map((activity) => [activity.id, activity]));
  const datesOf = (id: string) => found.get(id) ?? (efforts.has(id) ? undefined : byId.get(id));

  for (let round = 0, isSettled = false; !isSettled && round <= efforts.size; round++) {
    const spans = new Map([...efforts.keys()].map((id) => [id, emptySpan()]));
    for (const link of links) stretch(link, spans, datesOf);
    isSettled = true;
    for (const [id, effort] of efforts) {
      const last = found.get(id);
      const next = datesWithin(effort, spans.get(id));
      if (next?.start !== last?.start || next?.finish !== last?.finish) isSettled = false;
      if (next) found.set(id, next);
      else found.delete(id);
    }
  }
}

/** Widens the spans of the efforts at the ends of a link by the dates at its other end. */
function stretch(
  { predecessorId, successorId, type }: Relationship,
  spans: ReadonlyMap<string, Span>,
  datesOf: (id: string) => Dates | undefined,
): void {
  const before = datesOf(predecessorId);
  const after = datesOf(successorId);
  const following = spans.get(successorId);
  if (following && before?.start != null && before.finish !== null) {
    following.start = Math.min(following.start, type === 'FS' ? before.finish : before.start);
  }
  const leading = spans.get(predecessorId);
  if (leading && after?.start != null && after.finish !== null) {
    leading.finish = Math.max(leading.finish, type === 'FS' ? after.start : after.finish);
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
