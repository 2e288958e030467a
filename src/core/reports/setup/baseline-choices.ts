import { remembered } from '../../../basics/remembered';
import type { Time } from '../../../basics/time';
import { heldAgainst } from '../../edits/baselines';
import type { Activity } from '../../schedule/activity';
import { hasOnlyPlannedDates, plannedDatesName } from '../../schedule/assigned-baseline';
import { type Agreed, agreedInForce, agreedOn } from '../../schedule/baselines';
import { datedActivities } from '../../schedule/counted';
import type { Schedule } from '../../schedule/schedule';
import { rememberedFigures } from '../remembered-figures';

/** A baseline that the figures of a dashboard can compare with. */
export interface BaselineChoice {
  /** Null for the dates that the activities themselves have as their baseline. */
  id: string | null;
  name: string;
  dataDate: Time | null;
  /** The share of the activities that it has dates for, and the number of those that it lacks. */
  coverage: number;
  missing: number;
  /** It is only the planned dates, which stand in where no baseline is assigned. */
  isPlanned: boolean;
}

/** The baselines of a project: the assigned one, then the stored ones. */
export const baselineChoices = remembered((schedule: Schedule): readonly BaselineChoice[] => {
  const activities = datedActivities(schedule.activities);
  const coverageOf = (agreedOf: (activity: Activity) => Agreed | null) => {
    const dated = activities.filter((activity) => {
      const agreed = agreedOf(activity);
      return (agreed?.start ?? agreed?.finish ?? null) !== null;
    });
    const missing = activities.length - dated.length;
    return { coverage: dated.length / Math.max(1, activities.length), missing };
  };
  const isPlanned = hasOnlyPlannedDates(schedule);
  const assigned = {
    id: null,
    name: isPlanned ? plannedDatesName : 'Project baseline (as assigned)',
    dataDate: null,
    ...coverageOf(agreedInForce),
    isPlanned,
  };
  const { baselines = [] } = schedule;
  if (baselines.length === 0) return [assigned];
  const stored = baselines.map((baseline) => {
    const { id, name, dataDate } = baseline;
    return { id, name, dataDate, ...coverageOf((activity) => agreedOn(baseline, activity)), isPlanned: false };
  });
  return [assigned, ...stored];
});

/** Whether a baseline covers enough for the figures that compare with it. A project grows, and is late all the same. */
export function isUsable({ coverage }: BaselineChoice): boolean {
  return coverage >= 0.5;
}

/** Whether a baseline lacks so little that nothing needs to be said of it. */
export function isWhole({ coverage }: BaselineChoice): boolean {
  return coverage >= 0.9;
}

/**
 * The project with the dates of a stored baseline in place of the assigned one's; activities that it lacks have none.
 * The very same project when no such baseline is stored, as with the one that a dashboard took from another project.
 */
export function applyDashboardBaseline(schedule: Schedule, baselineId: string | null | undefined): Schedule {
  return baselineId && schedule.baselines?.some(({ id }) => id === baselineId)
    ? underBaseline(schedule, baselineId)
    : schedule;
}

const underBaseline = rememberedFigures(
  (schedule, baselineId: string): Schedule => heldAgainst(schedule, baselineId),
  3,
);
