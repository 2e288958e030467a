import { counted } from '../../basics/texts';
import type { Schedule } from '../../core/schedule/schedule';

/** What can have custom fields in a file of Microsoft Project. */
export type Customized = 'Task' | 'Resource' | 'Assignment';

/** How many values the file of a schedule has in custom fields, which have no place here. */
export const customValues = new WeakMap<Schedule, ReadonlyMap<Customized, number>>();

/** A sentence on the custom fields of the file that a schedule was just read from, if they hold anything. */
export function customFieldsNote(schedule: Schedule, activities: string): string[] {
  const owners: Record<Customized, string> = { Task: activities, Resource: 'resources', Assignment: 'assignments' };
  const counts = [...(customValues.get(schedule) ?? [])].map(
    ([owner, count]) => `${counted(count, 'value')} of ${owners[owner]}`,
  );
  return counts.length > 0 ? [`Its custom fields are neither shown nor written back: ${counts.join(', ')}.`] : [];
}
