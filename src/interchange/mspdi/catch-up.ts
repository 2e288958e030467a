import { followsMsProject } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { withPlacedMilestones } from './place-tasks';
import { isWorkLeftBehind } from './status-date';

/**
 * A schedule that an earlier build has read from a file and stored, as it would be read today. That build did not say
 * whether the data date is a status date. It is none where nothing but the start of the project was known, nor where work
 * still stands before it, as no run has ever put that off.
 */
export function caughtUpWithMsp(schedule: Schedule): Schedule {
  const { noStatusDate, dataDate, plannedStart } = schedule;
  if (!followsMsProject(schedule) || noStatusDate !== undefined) return schedule;
  return withPlacedMilestones({
    ...schedule,
    noStatusDate: dataDate === plannedStart || isWorkLeftBehind(schedule),
  });
}
