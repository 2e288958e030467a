import type { Time } from '../../basics/time';
import type { Activity } from '../../core/schedule/activity';
import { isFromMsProject } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { withPlacedMilestones } from './place-tasks';

/**
 * A schedule that an earlier build has read from a file and stored, as it would be read today. That build did not say
 * whether the data date is a status date. It is none where nothing but the start of the project was known, nor where work
 * still stands before it, as no run has ever put that off.
 */
export function caughtUpWithMsp(schedule: Schedule): Schedule {
  const { noStatusDate, dataDate, plannedStart } = schedule;
  if (!isFromMsProject(schedule) || noStatusDate !== undefined) return schedule;
  const isStart = dataDate === plannedStart;
  return withPlacedMilestones({
    ...schedule,
    noStatusDate: isStart || schedule.activities.some(isLeftBefore(dataDate)),
  });
}

/** Whether work that scheduling can move is still to be done before a time. */
function isLeftBefore(time: Time | null) {
  return ({ status, start, finish, taskMode, inactive }: Activity): boolean => {
    if (time === null || status === 'complete' || taskMode === 'manual' || inactive) return false;
    const date = status === 'in-progress' ? finish : start;
    return date !== null && date < time;
  };
}
