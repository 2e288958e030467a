import { flushSync } from 'react-dom';
import { ganttFilterTest } from '../../core/schedule/gantt-filter';
import { projectStore } from '../../state/project-store';
import { sendGanttCommand } from '../../state/window-events';
import { setStatusText } from '../commit-schedule';

/** Leads to the next task after the selected one whose name or ID has the text of the find box. */
export function showNextFound(): void {
  const { schedule, selectedActivity, ganttFilter, selectActivity } = projectStore.getState();
  const text = ganttFilter.text.trim();
  if (!schedule || text === '') return;
  const { activities } = schedule;
  const begin = activities.findIndex(({ id }) => id === selectedActivity) + 1;
  const isFound = ganttFilterTest({ text, kind: 'all' });
  const next = activities.slice(begin).find(isFound) ?? activities.slice(0, begin).find(isFound);
  if (!next) {
    setStatusText(`No task has "${text}" in its name or ID.`);
    return;
  }
  // The view can scroll to the task only once it shows it as selected.
  flushSync(() => selectActivity(next.id));
  sendGanttCommand('scroll-to-selected');
}
