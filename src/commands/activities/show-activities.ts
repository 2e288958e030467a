import { flushSync } from 'react-dom';
import { pathTo } from '../../basics/tree';
import type { Activity } from '../../core/schedule/activity';
import { ganttFilterTest } from '../../core/schedule/gantt-filter';
import { findActivity, wbsTree } from '../../core/schedule/lookups';
import { configStore } from '../../state/config-store';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { sendGanttCommand } from '../../state/window-events';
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

/** Selects an activity and brings it to view in the schedule of whichever layout is shown. */
export function showInSchedule(id: string): void {
  const { schedule, setView } = projectStore.getState();
  const activity = schedule && findActivity(schedule.activities, id);
  if (!activity) return;
  // The chart can scroll to the activity only once it has a row for it.
  flushSync(() => {
    if (configStore.getState().config.mode === 'p6') showActivities([id]);
    else showInGantt(activity);
    setView('workspace');
  });
  sendGanttCommand('scroll-to-selected');
}

function showInGantt(activity: Activity): void {
  const { schedule, collapsedWbs, ganttFilter, selectActivity, setCollapsedWbs, setLeftTab } = projectStore.getState();
  const { id, code, wbsId } = activity;
  const bandsAbove = new Set(pathTo(wbsTree(schedule!.wbs), wbsId).map((node) => node.id));
  selectActivity(id);
  setCollapsedWbs(new Set([...collapsedWbs].filter((band) => !bandsAbove.has(band))));
  setLeftTab('gantt');
  if (!ganttFilterTest(ganttFilter)(activity)) setStatusText(`${code} is selected, but the current filter hides it.`);
}
