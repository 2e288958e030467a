/*
 * Lists what a global change would do and asks whether to go ahead. The result arrives already
 * worked out, and nothing is applied here: the two callbacks carry the answer back to the caller.
 * Values that were left out or refused are named above the grid, apart from the changes that a
 * commit covers.
 */
import { andMore, counted, countedList } from '../../basics/texts';
import type { GlobalChangeEntry, GlobalChangeResult } from '../../core/fields/global-change';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers } from '../../panes/dialog/side-buttons';
import { codeColumn, type FittedColumn, useFittedColumns } from '../../panes/fitted-columns';
import { Grid } from '../../ui/controls/grid';

interface ChangeReportProps {
  result: GlobalChangeResult;
  /** What it does to starts. */
  moved: string;
  /**
   * Gets no arguments, so the caller has to hold on to the result that is shown.
   */
  onCommit: () => void;
  onCancel: () => void;
}

/** More are committed without being listed. */
const mostListed = 2000;

/**
 * Kept outside the component, so that each render hands on the same array.
 */
const columns: FittedColumn<GlobalChangeEntry>[] = [
  codeColumn('Activity ID', 120),
  { head: 'Field', width: 160, cell: ({ label }) => label },
  { head: 'Old', cell: ({ before }) => before },
  {
    head: 'New',
    cell: ({ after }) => <b>{after}</b>,
  },
];

/** The second page of the Global Change dialog: every value that would change, before any does. */
export function ChangeReport({ result, moved, onCommit, onCancel }: ChangeReportProps) {
  const { changes, unreadable, refused } = result;
  // With no changes there is nothing to commit, even if some were refused, and just the way back
  // stays open.
  const foot = (
    <>
      <SideAnswers
        label="Commit Changes"
        kind="ok"
        disabled={changes.length === 0}
        onClick={onCommit}
        onCancel={onCancel}
      />
    </>
  );
  // With 2500 changes the title counts them all, the grid gets the first 2000 and the line below
  // it stands for the other 500. The widths of the columns are fitted from the full list.
  return (
    <P6DialogFrame
      title={`Global Change Report: ${counted(changes.length, 'change')}`}
      width={1100}
      foot={foot}
      onClose={onCancel}
    >
      {unreadable.length > 0 && (
        <p className="bad">Left out, as the column holds something else: {unreadable.join('; ')}</p>
      )}
      {refused.length > 0 && (
        <p className="bad">
          Left as they are, since their activities cannot take the value – {countedList(refused, '; ')}
        </p>
      )}
      {moved && <p>{moved}</p>}
      <Grid
        label="Changes"
        isLong
        columns={useFittedColumns(columns, changes, changes)}
        rows={changes.length > mostListed ? changes.slice(0, mostListed) : changes}
        empty="Nothing changes. Cancel leads back to the rule."
        height={460}
      />
      {changes.length > mostListed && <p>{andMore(changes.length - mostListed)}</p>}
      <p className="muted">Commit to apply, or Cancel to discard.</p>
    </P6DialogFrame>
  );
}
