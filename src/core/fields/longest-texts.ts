import type { Activity } from '../schedule/activity';
import { type ColumnContext, type ColumnDef, cellText } from './column';
import { formatDate } from './display';

/**
 * Texts that a column has for some activities, among them one that takes as much room as any. Of dates and choices they are
 * samples, whatever the activities hold; of figures, few of those that there are; of other columns, all.
 */
export function longestTexts(
  column: ColumnDef,
  activities: readonly Activity[],
  context: ColumnContext,
): readonly string[] {
  const { type, text, options = [] } = column;
  // A date that has happened is marked.
  if (type === 'date') return dateSamples().map((date) => (text ? `${date} A` : date));
  if (type === 'percent') return ['100%'];
  if (type === 'enum' && !text) return options;
  const textOf = (activity: Activity) => cellText(column, activity, context);
  return (type === 'duration' || type === 'number' ? longestFigures(column, activities, context) : activities).map(
    textOf,
  );
}

/** A date of each month, as the preferences have it. */
export function dateSamples(): string[] {
  return Array.from({ length: 12 }, (_, month) => formatDate(Date.UTC(2028, month, 28, 20)));
}

/** The activities with the greatest and the least figure, and with the one of the most digits. */
function longestFigures({ get }: ColumnDef, activities: readonly Activity[], context: ColumnContext): Activity[] {
  let greatest: Activity | undefined;
  let least: Activity | undefined;
  let longest: Activity | undefined;
  let [most, fewest, length] = [Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY, 0];
  for (const activity of activities) {
    const value = get(activity, context);
    if (value === null) continue;
    if (typeof value === 'number' && value > most) [most, greatest] = [value, activity];
    if (typeof value === 'number' && value < fewest) [fewest, least] = [value, activity];
    const digits = String(value).length;
    if (digits > length) [length, longest] = [digits, activity];
  }
  return [greatest, least, longest].filter((activity) => activity !== undefined);
}
