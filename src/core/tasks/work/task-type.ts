/*
 * Translates both ways between the type of a task and the duration type kept on its activity. The
 * words cross over: duration type 'fixed-units' is task type 'fixed-work'.
 */
import { type Activity, type DurationType, durationTypeOf } from '../../schedule/activity';

/** What stays when the length, the work or the resources of a task change. */
export type TaskType = 'fixed-units' | 'fixed-duration' | 'fixed-work';

const durationTypes: Record<TaskType, DurationType> = {
  'fixed-units': 'fixed-units-time',
  'fixed-duration': 'fixed-duration-units',
  'fixed-work': 'fixed-units',
};

export function taskTypeOf(activity: Pick<Activity, 'durationType'>): TaskType {
  const durationType = durationTypeOf(activity);
  if (durationType === 'fixed-units') return 'fixed-work';
  // What is left counts as 'fixed-duration'; translated back, that gives 'fixed-duration-units'.
  return durationType === 'fixed-units-time' ? 'fixed-units' : 'fixed-duration';
}

export function durationTypeForTaskType(type: TaskType): DurationType {
  return durationTypes[type];
}
