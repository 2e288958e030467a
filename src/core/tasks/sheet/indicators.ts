import { minuteMs } from '../../../basics/time';
import type { Activity } from '../../schedule/activity';
import { formatWeekdayDateOrNA } from '../texts/date-text';
import { constraintTypeNames } from './labels';

export interface TaskIndicator {
  glyph: string;
  title: string;
  cls?: 'ok' | 'bad';
}

/** What a planner should know of a task at a glance. */
export function taskIndicators(task: Activity): TaskIndicator[] {
  const { status, actualFinish, notes, inactive } = task;
  const indicators: TaskIndicator[] = [];
  if (status === 'complete') {
    const title = `This task was completed on ${formatWeekdayDateOrNA(actualFinish)}.`;
    indicators.push({ glyph: '✔', title, cls: 'ok' });
  }
  indicators.push(...dateIndicators(task));
  if (notes) indicators.push({ glyph: '🗒', title: notes.slice(0, 200) });
  if (inactive) indicators.push({ glyph: '⊘', title: 'This task is inactive.' });
  return indicators;
}

/** Whether a task finishes more than a minute after its deadline. */
export function deadlineMissed({ deadline, finish }: Pick<Activity, 'deadline' | 'finish'>): boolean {
  return deadline != null && finish !== null && finish > deadline + minuteMs;
}

/** A missed deadline says more than the constraint that may have led to it. */
function dateIndicators(task: Activity): TaskIndicator[] {
  const { finish, deadline, constraint, totalFloatHours } = task;
  if (deadlineMissed(task)) {
    const late = `This task finishes on ${formatWeekdayDateOrNA(finish)}`;
    const title = `${late} which is later than its Deadline on ${formatWeekdayDateOrNA(deadline)}.`;
    return [{ glyph: '◆', title, cls: 'bad' }];
  }
  if (!constraint || constraint.type === 'as-late-as-possible') return [];
  const name = constraintTypeNames[constraint.type];
  const title = `This task has a '${name}' constraint on ${formatWeekdayDateOrNA(constraint.date)}.`;
  return [{ glyph: '▦', title, ...((totalFloatHours ?? 0) < 0 && { cls: 'bad' }) }];
}
