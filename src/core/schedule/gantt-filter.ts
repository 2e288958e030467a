import { dayMs } from '../../basics/time';
import { type Activity, isMilestone } from './activity';

/** Whether an activity passes one of the quick filters of the Gantt charts; an unknown one lets all pass. */
export function matchesGanttFilter(activity: Activity, kind: string): boolean {
  const { status, critical, finish, baselineFinish } = activity;
  switch (kind) {
    case 'critical':
      return critical;
    case 'not-started':
    case 'in-progress':
    case 'complete':
      return status === kind;
    case 'late':
      return finish !== null && baselineFinish !== null && finish > baselineFinish + dayMs / 2;
    case 'milestones':
      return isMilestone(activity);
    default:
      return true;
  }
}
