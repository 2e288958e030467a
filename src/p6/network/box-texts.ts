import { entryOf } from '../../basics/grouping';
import { cellText } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { columnsById } from '../../core/fields/columns';
import type { Activity } from '../../core/schedule/activity';
import type { Schedule } from '../../core/schedule/schedule';

/** What a box says. The third line may hold the texts of several columns. */
export type BoxTexts = readonly [strong: string, plain: string, muted: string];

/**
 * Gives the function that finds the texts of an activity's box, each of which is made once. A column that the project
 * does not have is passed over as a blank one is.
 */
export function boxTexts(schedule: Schedule, fields: readonly string[]): (activity: Activity) => BoxTexts {
  const context = columnContext(schedule);
  const columns = fields.flatMap((id) => columnsById(schedule).get(id) ?? []);
  const known = new Map<Activity, BoxTexts>();
  return (activity) =>
    entryOf(known, activity, () => {
      const [strong = '', plain = '', ...others] = columns.map((column) => cellText(column, activity, context));
      return [strong, plain, others.filter((text) => text !== '').join('  ')];
    });
}
