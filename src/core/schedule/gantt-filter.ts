import { dayMs } from '../../basics/time';
import { type Activity, isMilestone } from './activity';

/** The quick filters of the Gantt charts, with their labels. */
export const ganttFilterKinds = [
  ['all', 'All Activities'],
  ['critical', 'Critical'],
  ['not-started', 'Not Started'],
  ['in-progress', 'In Progress'],
  ['complete', 'Completed'],
  ['late', 'Late against Baseline, also finished'],
  ['milestones', 'Milestones'],
] as const;

/** The built-in filter that the activity table applies for each of them. */
export const ganttFilterQuickFilters: ReadonlyMap<string, string> = new Map([
  ['critical', 'critical'],
  ['not-started', 'notStarted'],
  ['in-progress', 'inProgress'],
  ['complete', 'completed'],
  ['late', 'late'],
  ['milestones', 'milestones'],
]);

/** What a quick filter and a find text let pass together. */
export function ganttFilterTest({ text, kind }: { text: string; kind: string }): (activity: Activity) => boolean {
  const wanted = text.trim().toLowerCase();
  return (activity) =>
    matchesGanttFilter(activity, kind) && `${activity.code} ${activity.name}`.toLowerCase().includes(wanted);
}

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
