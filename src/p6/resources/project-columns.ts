import { hasSeveralRecords, projectsOfRecord } from '../../core/merged-projects/same-resource';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import type { FittedColumn } from '../../panes/fitted-columns';

/** Tells whose record each one is, where open projects have several of one resource. */
export function projectColumns(schedule: Schedule): FittedColumn<Resource>[] {
  if (!hasSeveralRecords(schedule)) return [];
  const text = (resource: Resource) => projectsOfRecord(schedule, resource);
  return [{ head: 'Project', width: 110, cell: text, text }];
}
