import { findActivity } from '../../core/schedule/lookups';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { setStatusText } from '../commit-schedule';
import { revealActivity } from './bands';

/** Selects an activity and brings it to view in the Activities window of the P6 layout. */
export function showActivity(id: string): void {
  const { schedule, selectActivity } = projectStore.getState();
  const activity = schedule && findActivity(schedule.activities, id);
  if (!activity) return;
  selectActivity(id);
  const hasRow = revealActivity(id);
  p6UiStore.getState().show('activities');
  if (!hasRow) setStatusText(`${activity.code} is selected, but the current filter or grouping hides it.`);
}
