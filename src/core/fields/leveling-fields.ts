import { remembered } from '../../basics/remembered';
import { fieldToday } from '../schedule/field-names';
import { type LevelingPriority, levelingPriorityFields } from '../schedule/options';
import type { Schedule } from '../schedule/schedule';
import { columnsFor } from './columns';

/** What the activities of a project can be ranked by, with labels: their own fields, then codes and user fields. */
export const levelingFields = remembered((schedule: Schedule): readonly (readonly [field: string, label: string])[] => {
  const columns = columnsFor(schedule);
  const named = (prefix: string, field: string, kind: string) =>
    columns
      .filter(({ id }) => id.startsWith(prefix))
      .map(({ id }) => id.slice(prefix.length))
      .map((name) => [`${field}${name}`, `${kind}: ${name}`] as const);
  return [...levelingPriorityFields, ...named('code:', 'code:', 'Activity code'), ...named('user:', 'udf:', 'UDF')];
});

/** The priorities with one more, on the first field that none of them has. */
export function withAnotherPriority(schedule: Schedule, priorities: readonly LevelingPriority[]): LevelingPriority[] {
  const taken = new Set(priorities.map(({ field }) => fieldToday(schedule, field)));
  const [field] = levelingFields(schedule).find(([field]) => !taken.has(field)) ?? ['activity-id'];
  return [...priorities, { field }];
}
