import { remembered, rememberedLast } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { plannedOverTime } from '../../cost/over-time';
import type { Use } from '../../cost/uses';
import { type Activity, isActiveTask } from '../../schedule/activity';
import { ownDataDate } from '../../schedule/own-project';
import type { Assignment } from '../../schedule/resources';
import type { Schedule, WbsNode } from '../../schedule/schedule';
import { activityDates, type DateSource } from '../../schedule/span';
import { withSoundBaseline } from '../../schedule/stray-dates';
import { partOfWork, workTerms } from '../../schedule/work-terms';

/**
 * The shares of all work that are planned and earned at a time, where an activity weighs as much as it is long. Planned
 * is what the baseline dates say. Earned is, before the data date of an activity, what the current dates say; on it, the
 * reported progress; after it, the larger of the two.
 */
export function plannedEarnedAt(
  schedule: Schedule,
  activities: readonly Activity[],
  time: Time,
): { planned: number; earned: number } {
  const { assignments, wbs } = schedule;
  const { weights, reported, dates, plan, present } = workOf(activities)(workTerms(schedule), assignments, wbs);
  let [all, planned, earned] = [0, 0, 0];
  for (let i = 0; i < weights.length; i++) {
    const scheduled = time === dates[i] ? 0 : doneBy(present, i, time);
    all += weights[i];
    planned += weights[i] * doneBy(plan, i, time);
    earned += weights[i] * (time >= dates[i] ? Math.max(reported[i], scheduled) : scheduled);
  }
  return all === 0 ? { planned, earned } : { planned: planned / all, earned: earned / all };
}

/** When each activity is worked on, by its place. */
interface Spans {
  from: Float64Array;
  to: Float64Array;
  /** How far it is in between. */
  shares: readonly (Use | null)[];
}

/** The share that is done by a time. Most activities have not begun by then or are complete. */
function doneBy({ from, to, shares }: Spans, i: number, time: Time): number {
  if (time >= to[i]) return 1;
  return time <= from[i] ? 0 : shares[i]!.by(time);
}

/** Work without dates never begins. A milestone is reached at its very time, the last of all with the end of the project. */
function spansOf(schedule: Schedule, work: readonly Activity[], source: DateSource): Spans {
  const shares = work.map((activity) => plannedOverTime(schedule, activity, 1, { source }));
  const from = Float64Array.from(shares, (share) => share?.from ?? Number.POSITIVE_INFINITY);
  const to = from.map((start, i) => Math.max(start, activityDates(work[i], source).finish ?? start));
  return { from, to, shares };
}

/** What counts of the activities, and no more: the player has 50,000 of them gone through at every frame. */
const workOf = remembered((activities: readonly Activity[]) =>
  rememberedLast((terms: Schedule, assignments: readonly Assignment[], wbs: WbsNode[]) => {
    const project = partOfWork(terms, activities, assignments);
    const dated = { ...terms, wbs };
    const work = withSoundBaseline(activities).filter(isActiveTask);
    return {
      weights: Float64Array.from(work, ({ originalDurationHours }) => Math.max(1, originalDurationHours ?? 8)),
      dates: Float64Array.from(work, (one) => ownDataDate(dated, one) ?? Number.POSITIVE_INFINITY),
      reported: Float64Array.from(work, ({ percentComplete }) => percentComplete / 100),
      plan: spansOf(project, work, 'baseline'),
      present: spansOf(project, work, 'current'),
    };
  }),
);
