import { counted } from '../../basics/texts';

/** What can have custom fields in a file of Microsoft Project. */
export type Customized = 'Task' | 'Resource' | 'Assignment';

/** How many values a file has in custom fields, which have no place here. */
export type CustomValues = Map<Customized, number>;

/** A sentence on the custom fields of a file, if they hold anything. */
export function customFieldsNote(values: CustomValues, activities: string): string[] {
  const owners: Record<Customized, string> = { Task: activities, Resource: 'resources', Assignment: 'assignments' };
  const counts = [...values].map(([owner, count]) => `${counted(count, 'value')} of ${owners[owner]}`);
  return counts.length > 0 ? [`Its custom fields are neither shown nor written back: ${counts.join(', ')}.`] : [];
}
