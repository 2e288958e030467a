import type { Time } from '../../basics/time';
import type { TaskEditKey } from '../../core/tasks/sheet/records';

/**
 * Takes a text that was typed into a cell of a task, as one undo step. When it is refused, the status line says why; the
 * result is the same sentence.
 */
export function editTaskCell(_taskId: string, _key: TaskEditKey, _text: string): string | null {
  return null;
}

/** The same for a day to which the start or the finish of a task was moved. */
export function editTaskDate(_taskId: string, _key: 'start' | 'finish', _day: Time): string | null {
  return null;
}

/** The same for the text of a custom field. */
export function editTaskField(_taskId: string, _field: string, _text: string): string | null {
  return null;
}

export function renameSummaryTask(_wbsId: string, _text: string): void {}
