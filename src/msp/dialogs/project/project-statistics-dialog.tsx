/*
 * Shows figures that `computeProjectStatistics` derives from the schedule, and changes nothing.
 * The results are turned into rows of finished texts for two grids, in which a text's position
 * decides its column. The frame's OK serves as the Close button, so closing is all that it does.
 */
import { counted } from '../../../basics/texts';
import { baselineWord } from '../../../core/schedule/assigned-baseline';
import { computeProjectStatistics } from '../../../core/tasks/project/statistics';
import { formatCurrency, formatWorkHours } from '../../../core/tasks/sheet/cell-texts';
import { formatWeekdayDateOrNA } from '../../../core/tasks/texts/date-text';
import { closeMspDialog } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { Grid, type GridColumn } from '../../../ui/controls/grid';
import { MspDialogFrame } from '../msp-dialog-frame';

/** How the open project stands as a whole, beside its baseline. */
export function MspProjectStatisticsDialog() {
  const schedule = projectStore.useValue((state) => state.schedule)!;
  // Computed while rendering, without a copy in state, so the figures follow the schedule if it
  // changes.
  const { current, baseline, actual, variance, durationDays, work, cost, percentComplete, workPercentComplete } =
    computeProjectStatistics(schedule);
  // A project may have no settings, or none for the currency.
  const symbol = schedule.projectSettings?.currency ?? '';
  // The first text of a row is its name, the next two belong under Start and Finish. The variance
  // row holds counts of days instead of dates.
  const dates = [
    ['Current', formatWeekdayDateOrNA(current.start), formatWeekdayDateOrNA(current.finish)],
    [baselineWord(schedule), formatWeekdayDateOrNA(baseline.start), formatWeekdayDateOrNA(baseline.finish)],
    ['Actual', formatWeekdayDateOrNA(actual.start), formatWeekdayDateOrNA(actual.finish)],
    ['Variance (days late)', daysText(variance.startDays), daysText(variance.finishDays)],
  ];
  // One row for each entry of `amountNames`. The order duration, work, cost must match the heads
  // given to `columnsOf`, as nothing else ties a text to its column.
  const amounts = amountNames.map(([part, name]) => [
    name,
    daysText(durationDays[part]),
    formatWorkHours(work[part]),
    formatCurrency(cost[part], symbol),
  ]);
  return (
    <MspDialogFrame
      title={`Project Statistics for '${schedule.projectCode}'`}
      width={600}
      onOk={closeMspDialog}
      okLabel="Close"
      noCancel
      keepsKeys
    >
      <Grid label="Dates" columns={columnsOf('Start', 'Finish')} rows={dates} hasFigures />
      <Grid label="Duration, work and cost" columns={columnsOf('Duration', 'Work', 'Cost')} rows={amounts} hasFigures />
      <p>
        Percent complete: Duration: <b>{percentComplete}%</b> {'\u00a0'} Work: <b>{workPercentComplete}%</b>
      </p>
    </MspDialogFrame>
  );
}

/**
 * The first item is the key under which duration, work and cost hold the figure, the second the
 * name shown. The order here is the order of the rows.
 */
const amountNames = [
  ['current', 'Current'],
  ['baseline', 'Baseline'],
  ['actual', 'Actual'],
  ['remaining', 'Remaining'],
] as const;

/** A column for the names of the rows, and one for each head. */
function columnsOf(...heads: string[]): GridColumn<string[]>[] {
  // The empty head stands for the column of names. `columnsOf('Start', 'Finish')` gives places 0,
  // 1 and 2; place 0 gets neither width nor alignment, the others 130 and right.
  return ['', ...heads].map((head, place) => ({
    head,
    ...(place > 0 && { width: 130, align: 'right' }),
    // Reads the text at the column's own place, so a row needs one text more than there are heads.
    cell: (texts) => texts[place],
  }));
}

/**
 * Null means that there is no figure and becomes `NA`; zero is a figure and is still counted in
 * days.
 */
function daysText(days: number | null): string {
  return days === null ? 'NA' : `${counted(days, 'day')}`;
}
