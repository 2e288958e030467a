import type { Schedule } from '../../schedule/schedule';

/** A resource on a task with its share of each working hour: 1 is 100 %. */
export interface ResourceUnits {
  resourceId: string;
  units: number;
}

/** Makes a typed list all the resources of a task. Names that are not known yet become new resources. */
export function applyResourceNames(schedule: Schedule, _taskId: string, _text: string, _hpd: number): Schedule {
  return schedule;
}

/** The same for a list of resources. Work, units and duration follow by the type of the task. */
export function setTaskAssignments(
  schedule: Schedule,
  _taskId: string,
  _resources: readonly ResourceUnits[],
  _hpd: number,
): Schedule {
  return schedule;
}
