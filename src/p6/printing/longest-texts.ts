/*
 * Prepares the context and the text measure once for a schedule, then hands back a function that
 * is asked column by column. That function goes through all the rows each time and keeps the
 * widest text.
 */
import { cellText } from '../../core/fields/column';
import { columnContext } from '../../core/fields/column-context';
import { kindOfInput } from '../../core/fields/typed-cell';
import type { TableRow } from '../../core/layouts/activity-bands';
import type { ShownColumn } from '../../core/layouts/layout-columns';
import type { Schedule } from '../../core/schedule/schedule';
import { textMeasure } from '../../ui/text-width';
import { cellPadding, indentAt } from '../table/activity-row';

/** Tells how wide a column must be to show the texts of these rows in whole. Figures and dates always are. */
export function longestTexts(schedule: Schedule, rows: readonly TableRow[], isGrouped: boolean) {
  const context = columnContext(schedule);
  const widthOf = textMeasure('.p6t-pane');
  return (column: ShownColumn, place: number): number => {
    if (kindOfInput(column) !== 'text') return 0;
    let longest = 0;
    for (const row of rows) {
      // Bands carry no activity whose text could be measured.
      if (row.kind === 'band') continue;
      // Only the first column of a grouped table is indented, so depth counts towards its width
      // alone.
      const indent = place === 0 && isGrouped ? indentAt(row.depth) : 0;
      longest = Math.max(longest, indent + widthOf(cellText(column, row.activity, context)));
    }
    // Rounded up so that no fraction is cut off: 80.2 becomes 81, plus the padding on both sides.
    // Without activities only the padding is left.
    return Math.ceil(longest) + 2 * cellPadding;
  };
}
