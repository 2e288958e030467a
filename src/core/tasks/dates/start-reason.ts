/*
 * Tries the possible reasons in a fixed order and returns a sentence for the first that holds,
 * from manual mode down to the project's own dates.
 */
import { formatDay } from '../../../basics/dates';
import { drivingLinksInto } from '../../engine/driving-links';
import type { Activity } from '../../schedule/activity';
import { findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';

/** Why a task starts when it does, in one sentence. */
export function startReason(schedule: Schedule, task: Activity): string {
  const { id, taskMode, constraint, secondaryConstraint, status, actualStart } = task;
  if (taskMode === 'manual') return 'It is manually scheduled: its dates stay as entered.';
  // A constraint without a date, such as as-late-as-possible, gives no reason here, so the links
  // are asked next.
  const date = constraint?.date ?? secondaryConstraint?.date;
  if (date != null) return `It has a constraint on ${formatDay(date)}.`;
  // The empty list drops predecessors that are not found or have no name.
  const drivers = drivingLinksInto(schedule, id).flatMap(
    ({ predecessorId }) => findActivity(schedule.activities, predecessorId)?.name || [],
  );
  if (drivers.length > 0) return `Predecessors driving it: ${drivers.join(', ')}.`;
  if (status !== 'not-started') return `Actual start ${formatDay(actualStart)}.`;
  return 'It starts at the project start or status date.';
}
