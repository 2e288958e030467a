import type { Activity } from '../../schedule/activity';

export interface TaskIndicator {
  glyph: string;
  title: string;
  cls?: 'ok' | 'bad';
}

/** What a planner should know of a task at a glance. */
export function taskIndicators(_task: Activity): TaskIndicator[] {
  return [];
}

/** Whether a task finishes more than a minute after its deadline. */
export function deadlineMissed({ deadline, finish }: Pick<Activity, 'deadline' | 'finish'>): boolean {
  return deadline != null && finish !== null && finish > deadline + 60_000;
}
