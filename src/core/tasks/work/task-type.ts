import type { Activity, DurationType } from '../../schedule/activity';

/** What stays when the length, the work or the resources of a task change. */
export type TaskType = 'fixed-units' | 'fixed-duration' | 'fixed-work';

const durationTypes: Record<TaskType, DurationType> = {
  'fixed-units': 'fixed-units-time',
  'fixed-duration': 'fixed-duration-units',
  'fixed-work': 'fixed-units',
};

export function taskTypeOf({ durationType }: Pick<Activity, 'durationType'>): TaskType {
  if (durationType === 'fixed-units') return 'fixed-work';
  return durationType?.startsWith('fixed-duration') ? 'fixed-duration' : 'fixed-units';
}

export function durationTypeForTaskType(type: TaskType): DurationType {
  return durationTypes[type];
}
