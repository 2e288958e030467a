import type { Activity, ActivityStatus } from '../schedule/activity';
import type { Time } from '../schedule/time';

/** What changes with an activity's status: its actual dates, percent complete and what remains. */
export function statusChange(activity: Activity, status: ActivityStatus, dataDate: Time): Partial<Activity> {
  const actualStart = activity.actualStart ?? activity.start ?? dataDate;
  switch (status) {
    case 'not-started':
      return {
        status,
        actualStart: null,
        actualFinish: null,
        percentComplete: 0,
        remainingDurationHours: activity.originalDurationHours,
      };
    case 'in-progress':
      return { status, actualStart, actualFinish: null };
    case 'complete':
      return {
        status,
        actualStart,
        actualFinish: activity.actualFinish ?? activity.finish ?? dataDate,
        percentComplete: 100,
        remainingDurationHours: 0,
      };
  }
}
