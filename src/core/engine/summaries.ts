import { type Activity, isSummaryLike, type Relationship } from '../schedule/activity';
import { wbsTree } from '../schedule/lookups';
import type { WbsNode } from '../schedule/schedule';
import type { Time } from '../schedule/time';

/** From when to when others are at work; infinite ends stand for a missing one. */
interface Span {
  start: Time;
  finish: Time;
}

/**
 * Stretches levels of effort between the activities they are linked to, and WBS summaries over the work below their
 * node. The list is changed in place; those without anything to span keep their dates and get a warning.
 */
export function spanSummaries(
  activities: Activity[],
  relationships: readonly Relationship[],
  wbs: readonly WbsNode[],
  warnings: string[],
): void {
  const toSpan = activities.filter((activity) => isSummaryLike(activity) && !activity.inactive);
  if (toSpan.length === 0) return;
  const wbsSpans = toSpan.some((activity) => activity.type === 'wbs-summary')
    ? spansOfWbs(activities, wbs)
    : new Map<string | null, Span>();
  const effortSpans = spansOfEffort(activities, relationships, wbsSpans);

  let index = 0;
  for (const activity of toSpan) {
    while (activities[index] !== activity) index++;
    const isEffort = activity.type === 'loe';
    const found = isEffort ? effortSpans.get(activity.id) : wbsSpans.get(activity.wbsId);
    const span = found && Number.isFinite(found.start) && found.finish >= found.start ? found : null;
    if (!span) {
      const problem = isEffort
        ? 'level-of-effort has no predecessor and successor to span'
        : 'summary has no activities below it';
      warnings.push(`${activity.code}: ${problem}`);
    }
    const start = span ? (activity.actualStart ?? span.start) : activity.start;
    const finish = span ? (activity.actualFinish ?? span.finish) : activity.finish;
    const isUnchanged =
      start === activity.start && finish === activity.finish && activity.totalFloatHours === null && !activity.critical;
    if (!isUnchanged) activities[index] = { ...activity, start, finish, totalFloatHours: null, critical: false };
  }
}

/** The spans of the levels of effort by their id. They may hang on one another, so they are worked out until they hold. */
function spansOfEffort(
  activities: readonly Activity[],
  relationships: readonly Relationship[],
  wbsSpans: ReadonlyMap<string | null, Span>,
): Map<string, Span> {
  const efforts = activities.filter((activity) => activity.type === 'loe' && !activity.inactive);
  let spans = new Map<string, Span>();
  if (efforts.length === 0) return spans;
  const ids = new Set(efforts.map((activity) => activity.id));
  const links = relationships.filter((link) => ids.has(link.predecessorId) || ids.has(link.successorId));
  const dates = new Map(activities.map((activity) => [activity.id, activity as Dated]));
  for (const activity of activities) {
    if (activity.type === 'wbs-summary' && !activity.inactive) {
      dates.set(activity.id, spannedDates(activity, wbsSpans.get(activity.wbsId)) ?? activity);
    }
  }
  for (const effort of efforts) dates.set(effort.id, undated);
  for (let round = 0, isSettled = false; !isSettled && round <= efforts.length; round++) {
    spans = new Map(
      efforts.map(({ id }) => [id, { start: Number.POSITIVE_INFINITY, finish: Number.NEGATIVE_INFINITY }]),
    );
    for (const { predecessorId, successorId, type } of links) {
      const predecessor = dates.get(predecessorId);
      const successor = dates.get(successorId);
      const after = spans.get(successorId);
      const before = spans.get(predecessorId);
      if (after && predecessor?.start != null && predecessor.finish !== null) {
        after.start = Math.min(after.start, type === 'FS' ? predecessor.finish : predecessor.start);
      }
      if (before && successor?.start != null && successor.finish !== null) {
        before.finish = Math.max(before.finish, type === 'FS' ? successor.start : successor.finish);
      }
    }
    isSettled = true;
    for (const effort of efforts) {
      const next = spannedDates(effort, spans.get(effort.id)) ?? undated;
      const last = dates.get(effort.id)!;
      if (next.start !== last.start || next.finish !== last.finish) isSettled = false;
      dates.set(effort.id, next);
    }
  }
  return spans;
}

type Dated = Pick<Activity, 'start' | 'finish'>;
const undated: Dated = { start: null, finish: null };

function spannedDates({ actualStart, actualFinish }: Activity, span: Span | undefined): Dated | null {
  if (!span || !Number.isFinite(span.start) || span.finish < span.start) return null;
  return { start: actualStart ?? span.start, finish: actualFinish ?? span.finish };
}

/** The span of all work in and below each WBS node; the whole project stands under null. */
function spansOfWbs(activities: readonly Activity[], wbs: readonly WbsNode[]): Map<string | null, Span> {
  const spans = new Map<string | null, Span>();
  const widen = (wbsId: string | null, start: Time | null, finish: Time | null) => {
    let span = spans.get(wbsId);
    if (!span) {
      span = { start: Number.POSITIVE_INFINITY, finish: Number.NEGATIVE_INFINITY };
      spans.set(wbsId, span);
    }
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
