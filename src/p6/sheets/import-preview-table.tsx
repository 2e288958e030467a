/*
 * Lays out the figures of an import preview as a table of facts, followed by a note on how the
 * file's values are treated.
 */
import type { ReactNode } from 'react';
import { counted, countedList } from '../../basics/texts';
import { displaySettings } from '../../core/fields/display';
import { noIdColumn } from '../../core/fields/import-cells';
import { FactTable } from '../../panes/dialog/fact-table';
import type { ImportPreview } from './use-import-preview';

/** What an import would change, and what of the file it cannot use. */
export function ImportPreviewTable({ preview }: { preview: ImportPreview }) {
  const { table, updated, changes, added, skipped, unknownColumns, unreadable, moved } = preview;
  // The skipped list has two uses: if its first entry is noIdColumn, that message stands alone
  // instead of a list of activities. Empty moved and unknownColumns are put into words, so their
  // rows are not left blank.
  const facts: [title: string, value: ReactNode][] = [
    ['Rows read', table.rows.length],
    [
      'Activities updated',
      <>
        <b>{updated}</b> ({counted(changes, 'value changes', 'values change')})
      </>,
    ],
    ['Activities added', added],
    ['Not in the project (skipped)', skipped[0] === noIdColumn ? noIdColumn : countedList(skipped, ', ')],
    ['Cells not usable (unchanged)', countedList(unreadable, '; ')],
    ['Starts', moved || 'unchanged'],
    ['Columns not recognised', unknownColumns.join(', ') || 'none'],
  ];
  // Any duration unit other than 'h' is described as days.
  return (
    <>
      <FactTable caption={table.name} facts={facts} />
      <p className="muted">
        Read-only columns (float, early and late dates) are ignored. Nothing changes until you press Import; one Undo
        reverses it. Durations without a unit are read in {displaySettings.durationUnit === 'h' ? 'hours' : 'days'}.
      </p>
    </>
  );
}
