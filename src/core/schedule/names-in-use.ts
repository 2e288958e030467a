import { textOf } from '../../basics/keyed-texts';
import type { Activity } from './activity';

/** The names of the code types that activities have values of, in the order of their characters. */
export const codeTypesInUse = namesFinder('codes');

/** The names of the user fields that activities have, in the same order. */
export const userFieldsInUse = namesFinder('userFields');

/** The values of a code type that other activities have. */
export function codeValuesOfOthers(activities: readonly Activity[], type: string, activity: Activity): Set<string> {
  const values = new Set<string>();
  for (const other of activities) if (other.id !== activity.id) values.add(textOf(other.codes, type));
  values.delete('');
  return values;
}

/** The names are looked for anew only when an activity has other texts, so not while something else is typed. */
function namesFinder(field: 'codes' | 'userFields') {
  let names: readonly string[] = [];
  /** The list that they were last found in. It must not outlive its project for this. */
  let searched: WeakRef<readonly Activity[]> | null = null;
  return (activities: readonly Activity[]): readonly string[] => {
    const before = searched?.deref();
    if (before === activities) return names;
    const isAsBefore =
      before?.length === activities.length &&
      activities.every((activity, place) => activity === before[place] || activity[field] === before[place][field]);
    if (!isAsBefore) {
      const found = new Set<string>();
      for (const activity of activities) for (const name in activity[field]) found.add(name);
      names = [...found].sort();
    }
    searched = new WeakRef(activities);
    return names;
  };
}
