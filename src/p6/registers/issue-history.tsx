/*
 * Shows the log of one issue and lets a note be added to it. The note is held locally while it is
 * typed; adding it commits a change to the issue's row in the schedule, and the list is drawn from
 * the issue handed in, not from a copy.
 */
import { useState } from 'react';
import { formatLocalDateTime } from '../../basics/dates';
import { commitSchedule } from '../../commands/commit-schedule';
import { changeRegisterRow, withNote } from '../../core/edits/registers';
import { registerRowName } from '../../core/schedule/registers';
import type { RegisterRow } from '../../core/schedule/schedule';
import { DisplayListHead } from '../../panes/dialog/display-list-head';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { AddRow } from '../../ui/controls/add-row';
import { noneYet } from '../../ui/controls/empty-list';
import { TextInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';

/**
 * Taken from the row type, so the columns follow a change to the shape of a history entry.
 */
type Entry = NonNullable<RegisterRow['history']>[number];

const columns: readonly GridColumn<Entry>[] = [
  { head: 'Date', width: 170, cell: ({ at }) => formatLocalDateTime(at) },
  { head: 'Change or note', cell: ({ text }) => text },
];

/** The dialog with what became of an issue, the latest first, and a field for a note. */
export function IssueHistory({ issue }: { issue: RegisterRow }) {
  const [note, setNote] = useState('');
  // The trimmed text decides whether a note can be added, and it is what gets stored. Spaces alone
  // cannot be added, though the field does not count as empty then.
  const text = note.trim();
  const add = () => {
    // The change works on the row found in the schedule at commit time, so entries logged since
    // the last render are kept.
    const change = (one: RegisterRow) => withNote(one, text, Date.now());
    // The field is cleared only when the commit succeeds. A refused note stays there to be tried
    // again.
    if (commitSchedule((schedule) => changeRegisterRow(schedule, 'issues', issue.id, change), 'Issue note'))
      setNote('');
  };
  // The log is turned round for display with toReversed, which copies. Reversing in place would
  // alter the array inside the schedule.
  return (
    <P6DialogFrame title={`Issue – ${registerRowName('issues', issue) || 'Untitled'}`} width={760} help="issues">
      <div>
        <DisplayListHead>History</DisplayListHead>
        <Grid
          label="History"
          columns={columns}
          rows={(issue.history ?? []).toReversed()}
          empty={noneYet('history', 'Changes made in the Issues window are logged here.')}
          height={300}
          isLog
        />
      </div>
      <AddRow action="Add note" canAdd={text !== ''} onAdd={add} isEmpty={note === ''} className="field-row">
        <TextInput
          data-autofocus
          placeholder="Add a note to the history"
          aria-label="Add a note to the history"
          value={note}
          onChange={setNote}
        />
      </AddRow>
    </P6DialogFrame>
  );
}
