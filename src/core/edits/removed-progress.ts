import { withList } from '../../basics/unchanged';
import type { Activity, ActivityPatch } from '../schedule/activity';
import { findActivity } from '../schedule/lookups';
import { type Assignment, hasLeft, withoutBuckets } from '../schedule/resources';
import type { RegisterRow, Schedule } from '../schedule/schedule';
import { mapActivities, withPatch } from './change-activities';
import { notBegun } from './progress';
import { withRegisterText } from './registers';
import { withBudgetOfSpan } from './work-over-duration';

/** What takes all progress from an activity, down to its steps. */
export function withoutProgress(activity: Activity): ActivityPatch {
  const { physicalPercent, steps } = activity;
  return {
    ...notBegun(activity),
    suspendDate: undefined,
    resumeDate: undefined,
    ...(physicalPercent !== undefined && { physicalPercent: 0 }),
    ...(steps?.some(({ pct }) => pct !== 0) && { steps: steps.map((step) => ({ ...step, pct: 0 })) }),
  };
}

/**
 * An assignment on which nothing has been done yet; the very same one when that is how it is. Nothing is left of whoever was
 * only kept for what he had done. A plan by period of what remained does not hold for more.
 */
export function withoutActuals(activity: Activity, assignment: Assignment): Assignment | null {
  if (hasLeft(assignment)) return null;
  const { doneBefore, workMarks, ...planned } = withBudgetOfSpan(activity, assignment);
  const { budgetQty, budgetCost, actualQty, actualCost, remainingQty, remainingCost } = planned;
  const isFresh = actualQty === 0 && actualCost === 0 && remainingQty === budgetQty && remainingCost === budgetCost;
  if (isFresh && !doneBefore) return assignment;
  const fresh = { ...planned, actualQty: 0, actualCost: 0, remainingQty: budgetQty, remainingCost: budgetCost };
  return remainingQty === budgetQty ? fresh : withoutBuckets(fresh);
}

/** An expense of which nothing has been paid yet. */
export function withoutPayment(expense: RegisterRow): RegisterRow {
  const budget = expense.values['Budgeted Cost'] ?? '';
  return withRegisterText(withRegisterText(expense, 'Actual Cost', '0'), 'Remaining Cost', budget);
}

/** Takes the progress from activities and the actuals from their assignments. */
export function removeProgress(
  schedule: Schedule,
  activityIds: Iterable<string>,
): { schedule: Schedule; changed: number } {
  const ids = new Set(activityIds);
  let changed = 0;
  const reset = mapActivities(schedule, (activity) => {
    const hasProgress = activity.status !== 'not-started' || activity.percentComplete !== 0;
    if (!ids.has(activity.id) || !hasProgress) return activity;
    changed++;
    return withPatch(activity, withoutProgress(activity));
  });
  const assignments = schedule.assignments.flatMap((assignment) => {
    const activity = ids.has(assignment.activityId) && findActivity(schedule.activities, assignment.activityId);
    return activity ? (withoutActuals(activity, assignment) ?? []) : assignment;
  });
  return { schedule: withList(reset, 'assignments', assignments), changed };
}
