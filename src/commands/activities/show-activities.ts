import { flushSync } from 'react-dom';
import type { Activity } from '../../core/schedule/activity';
import { ganttFilterTest } from '../../core/schedule/gantt-filter';
import { findActivity } from '../../core/schedule/lookups';
import { configStore } from '../../state/config-store';
import { mspUiStore } from '../../state/msp-ui-store';
import { showsSheet } from '../../state/msp-views';
import { p6UiStore } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { sheetRows } from '../../state/task-sheet';
import { sendGanttCommand } from '../../state/window-events';
import { setStatusText } from '../commit-schedule';
import { openBands, revealActivity } from './bands';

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
    const { mode } = configStore.getState().config;
    if (mode === 'p6') showActivities([id]);
    else if (mode === 'msp') showInTaskSheet(activity);
    else showInGantt(activity);
    setView('workspace');
  });
  sendGanttCommand('scroll-to-selected');
}

function showInGantt(activity: Activity): void {
  selectWithBandsOpen(activity);
  projectStore.getState().setLeftTab('gantt');
  if (!ganttFilterTest(projectStore.getState().ganttFilter)(activity)) setStatusText(hiddenText(activity.code));
}

function showInTaskSheet(activity: Activity): void {
  selectWithBandsOpen(activity);
  if (!showsSheet(mspUiStore.getState())) mspUiStore.setState({ view: 'gantt' });
  const note = noteOfHidden(activity);
  if (note) setStatusText(note);
}

/** What there is to say of a selected task that the task sheet leaves out; nothing while it has a row there. */
export function noteOfHidden({ id, name }: Activity): string {
  const isHidden = showsSheet(mspUiStore.getState()) && !sheetRows().some(({ a }) => a?.id === id);
  return isHidden ? hiddenText(name) : '';
}

/** Selects an activity, and opens the bands that would hide it. */
export function selectWithBandsOpen({ id, wbsId }: Activity): void {
  const { schedule, selectActivity } = projectStore.getState();
  openBands(schedule!, wbsId);
  selectActivity(id);
}

function hiddenText(name: string): string {
  return `${name} is selected, but the current filter hides it.`;
}
