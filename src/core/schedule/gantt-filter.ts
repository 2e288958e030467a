import { type Activity, isMilestone } from './activity';
import { dayMs } from './time';

/** The quick filters of the Gantt charts. */
export const ganttFilterKinds: readonly (readonly [kind: string, label: string])[] = [
  ['all', 'All Activities'],
  ['critical', 'Critical'],
  ['not-started', 'Not Started'],
  ['in-progress', 'In Progress'],
  ['complete', 'Completed'],
  ['late', 'Late against Baseline'],
  ['milestones', 'Milestones'],
];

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
