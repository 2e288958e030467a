import { formatShortDate } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import { linksInto } from '../../schedule/activity-records';
import { findActivity } from '../../schedule/lookups';
import type { Schedule } from '../../schedule/schedule';

/** Why a task starts when it does, in one sentence. */
export function startReason(schedule: Schedule, task: Activity): string {
  const { id, taskMode, constraint, status, actualStart } = task;
  if (taskMode === 'manual') return 'It is manually scheduled: its dates stay as entered.';
  if (constraint?.date != null) return `It has a constraint on ${formatShortDate(constraint.date)}.`;
  const drivers = linksInto(schedule, id)
    .filter(({ driving }) => driving)
    .flatMap(({ predecessorId }) => findActivity(schedule.activities, predecessorId)?.name || []);
  if (drivers.length > 0) return `Predecessors driving it: ${drivers.join(', ')}.`;
  if (status !== 'not-started') return `Actual start ${formatShortDate(actualStart)}.`;
  return 'It starts at the project start or status date.';
}
