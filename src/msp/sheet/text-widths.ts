import type { MspColumn, MspSheetRow } from '../../core/tasks/sheet/records';
import { textMeasure } from '../../ui/text-width';
import { indentOf } from './sheet-cells';
import type { SheetView } from './sheet-view';

/** Tells how wide a column must be to show the texts of all rows in whole; 0 for the columns of signs. */
export function wholeTextWidth({ rows, context }: Pick<SheetView, 'rows' | 'context'>): (column: MspColumn) => number {
  const plain = textMeasure('.msp-sheet-pane');
  const bold = textMeasure('.msp-sheet-pane', 'bold');
  const widthOf = (row: MspSheetRow, text: string) => (row.kind === 'task' ? plain : bold)(text);
  return (column) => {
    if (column.key === 'mode' || column.key === 'ind') return 0;
    let longest = 0;
    for (const row of rows) {
      const indent = column.key === 'name' ? indentOf(row.depth) + toggleWidth : 0;
      longest = Math.max(longest, indent + widthOf(row, column.text(row, context)));
    }
    return Math.ceil(longest) + paddingAndLine;
  };
}

/** What stands before a name, in pixels. */
const toggleWidth = 14;
/** Of each cell, in pixels. */
export const paddingAndLine = 10;
