import { findActivity } from '../../core/schedule/lookups';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { setStatusText } from '../commit-schedule';
import { revealActivity } from './bands';

/** Selects activities and brings the first of them to view in the Activities window of the P6 layout. */
export function showActivities(ids: readonly string[]): void {
  const { schedule, setActivitySelection } = projectStore.getState();
  const first = schedule && findActivity(schedule.activities, ids[0]);
  if (!first) return;
  setActivitySelection(new Set(ids), first.id);
  const hasRow = revealActivity(first.id);
  p6UiStore.getState().show('activities');
  if (!hasRow) setStatusText(`${first.code} is selected, but the current filter or grouping hides it.`);
}
