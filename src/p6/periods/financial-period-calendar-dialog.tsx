/*
 * Lists the financial periods by start, lets their names be edited in the table, and adds or
 * deletes single ones; the batch form above the list makes many at once. The periods come from the
 * schedule in the props and every change is a commit to the project, so the only state here is the
 * id of the chosen row. Adding moves that choice to the new period, and deleting clears it.
 */
import { useState } from 'react';
import { formatDay } from '../../basics/dates';
import { utcDayStart, wallClockNow } from '../../basics/time';
import { commitRecord, commitResult, commitSchedule } from '../../commands/commit-schedule';
import { periodsByStart, periodsWithPerformance } from '../../core/cost/financial-periods';
import { removeRecord } from '../../core/edits/change-records';
import { addNextMonth } from '../../core/edits/financial-periods';
import type { FinancialPeriod, Schedule } from '../../core/schedule/schedule';
import { DisplayListHead } from '../../panes/dialog/display-list-head';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { fieldColumns } from '../../panes/field-columns';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { PeriodBatch } from './period-batch';

/** The very same list each time, so that what is made of it is remembered. */
const none: never[] = [];

/** Maintains the periods that the project's figures are reported by. */
export function FinancialPeriodCalendarDialog({
  schedule: { financialPeriods = none, periods = none },
}: {
  schedule: Schedule;
}) {
  const [chosen, setChosen] = useState<string | null>(null);
  const isChosen = ({ id }: FinancialPeriod) => id === chosen;
  // Ids of the financial periods that stored performance belongs to, worked out once here so that
  // each row only asks whether its own is among them.
  const withPerformance = periodsWithPerformance(financialPeriods, periods);

  const add = () => {
    // The start is worked out from the project that the commit hands in, which may be newer than
    // the one drawn. Without a data date, the start of the present day takes its place.
    const result = commitResult(
      (project) => addNextMonth(project, project.dataDate ?? utcDayStart(wallClockNow())),
      'Add financial period',
    );
    // Without a result nothing was added, and the earlier choice stays.
    if (result) setChosen(result.period.id);
  };
  const remove = () => {
    if (!chosen) return;
    // The choice is cleared only after a successful commit, so a refused deletion leaves the row
    // selected.
    if (commitSchedule((project) => removeRecord(project, 'financialPeriods', chosen), 'Delete financial period')) {
      setChosen(null);
    }
  };
  // Delete asks whether the chosen period is still in the list, as the id can outlast its period
  // when that goes by another way than this button.
  const foot = (
    <>
      <SideButton label="Close" primary onClick={closeP6Dialog} />
      <SideGap />
      <SideButton label="Add" onClick={add} />
      <SideButton label="Delete" disabled={!financialPeriods.some(isChosen)} onClick={remove} />
    </>
  );
  // A finish is the first moment after the period, so one unit of time is taken off to show its
  // last day: a finish at the very start of 1 February reads as 31 January. In the last column,
  // false draws nothing.
  const columns: GridColumn<FinancialPeriod>[] = [
    text('Period Name', 'name'),
    { head: 'Start Date', width: 100, cell: ({ start }) => formatDay(start) },
    { head: 'End Date', width: 100, cell: ({ finish }) => formatDay(finish - 1) },
    { head: 'Stored', width: 70, cell: ({ id }) => withPerformance.has(id) && 'Yes' },
  ];
  return (
    <P6DialogFrame title="Financial Period Calendar" width={680} help="financial-periods" foot={foot}>
      <PeriodBatch />
      <div>
        <DisplayListHead>Financial Periods</DisplayListHead>
        <Grid
          label="Financial Periods"
          columns={columns}
          rows={periodsByStart(financialPeriods)}
          keyOf={({ id }) => id}
          isSelected={isChosen}
          onSelect={({ id }) => setChosen(id)}
          isLong
          height={320}
          empty={noneYet('financial periods', 'Use Batch Create, e.g. monthly from the project start to its finish.')}
        />
      </div>
      <p className="muted">
        Store Period Performance names each stored period after the financial period that holds the data date; usage
        spreadsheets can step by financial period.
      </p>
    </P6DialogFrame>
  );
}

/**
 * Made once for the module, outside the component, which reads it only when it is drawn. Each edit
 * lays the changed fields over the record in the project, so its dates stay as they are.
 */
const { text } = fieldColumns<FinancialPeriod>(
  (period, fields) =>
    commitRecord('financialPeriods', period, (edited) => ({ ...edited, ...fields }), 'Financial period'),
  'name',
);
