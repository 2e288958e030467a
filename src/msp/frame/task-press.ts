import type { Activity } from '../../core/schedule/activity';
import { formatWeekdayDateOrNA } from '../../core/tasks/texts/date-text';
import { mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';

/** What the drawing of a task answers in every view: a click selects it, a double click opens its information. */
export function taskPress(taskId: string): { onClick: () => void; onDoubleClick: () => void } {
  return {
    onClick: () => projectStore.getState().selectActivity(taskId),
    onDoubleClick: () => mspUiStore.getState().open('taskInfo'),
  };
}

/** Its tooltip: the name, and below it the dates. */
export function taskTooltip({ name, start, finish }: Activity): string {
  return `${name}\n${formatWeekdayDateOrNA(start)} – ${formatWeekdayDateOrNA(finish)}`;
}
