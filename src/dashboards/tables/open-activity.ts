import { showInSchedule } from '../../commands/activities/show-activities';
import { setStatusText } from '../../commands/commit-schedule';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { words } from '../../state/terms';
import { showInDialog } from '../../ui/dialogs/dialog';
import { swallowSecondClick } from '../../ui/second-click';
import { sayInReports } from '../state/reports-store';

/** Leaves the reports for an activity in the schedule. That of another project than the open one is refused. */
export function openActivityFromWidget(schedule: Schedule, activityId: string): void {
  if (isInOpenProject(schedule, activityId)) {
    sayInReports('');
    showInSchedule(activityId);
    swallowSecondClick();
    return;
  }
  const belongsElsewhere = `That ${words().activity} belongs to another project: open the project first, then click it again.`;
  setStatusText(belongsElsewhere);
  // The page covers the status line, and a list behind a figure covers the page.
  sayInReports(belongsElsewhere, true);
  showInDialog(belongsElsewhere);
}

/** Unrelated files can carry the same project id, and ids of activities that mean others: the Activity ID tells. */
function isInOpenProject({ projectId, activities }: Schedule, activityId: string): boolean {
  const { schedule: open } = projectStore.getState();
  const activity = findActivity(activities, activityId);
  if (!open || !activity) return false;
  return open.projectId === projectId && findActivity(open.activities, activityId)?.code === activity.code;
}
