/*
 * Stores the actuals to date as a period, lists the stored periods, and opens the selected one for
 * correction or deletion. The selection is an id looked up in the schedule on each drawing, so the
 * corrections and the Delete button follow what the project really holds. Storing selects the new
 * period; deleting asks first and leaves the selection alone, as its id then finds nothing.
 */
import { useState } from 'react';
import { formatDay } from '../../basics/dates';
import { remembered } from '../../basics/remembered';
import { type Time, utcDayStart, wallClockNow } from '../../basics/time';
import { commitResult, commitSchedule } from '../../commands/commit-schedule';
import { scheduleIfConfirmed } from '../../commands/questions';
import { financialPeriodName, shownPeriodName } from '../../core/cost/financial-periods';
import { removeRecord } from '../../core/edits/change-records';
import { storePeriodPerformance } from '../../core/edits/periods';
import { formatNumber } from '../../core/fields/display';
import type { Schedule, StoredPeriod } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers, SideButton } from '../../panes/dialog/side-buttons';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { PeriodCorrections } from './period-corrections';

/** Keeps what has been done by the data date as a period of its own, and corrects what earlier periods say. */
export function StorePeriodPerformanceDialog({ schedule }: { schedule: Schedule }) {
  const { activities, financialPeriods, periods = [] } = schedule;
  // Begins with the last stored period, or with undefined when there is none.
  const [chosen, setChosen] = useState(periods.at(-1)?.id);
  // Undefined once the period is gone, which disables Delete Period and hides the corrections
  // without any further step.
  const period = periods.find(({ id }) => id === chosen);
  const date = dateToStore(schedule);
  const name = financialPeriodName(financialPeriods, date);

  const store = () => {
    // The date is taken again from the project that the commit hands in, not from the one drawn,
    // so a data date changed meanwhile counts.
    const result = commitResult(
      (project) => storePeriodPerformance(project, dateToStore(project)),
      'Store Period Performance',
    );
    if (result) setChosen(result.period.id);
  };
  const foot = (
    <>
      <SideAnswers
        label="Store Period"
        kind="add"
        onClick={store}
        others={
          <SideButton label="Delete Period" disabled={!period} onClick={() => period && void askToDelete(period)} />
        }
        cancel="Close"
      />
    </>
  );
  // The name is mentioned only if a financial period gives one for the date. The key on the
  // corrections starts them afresh for each period, with an empty search.
  return (
    <P6DialogFrame title="Store Period Performance" wide help="period-performance" foot={foot}>
      <p>
        Store keeps the actuals to date at the data date {formatDay(date)}
        {name && ` as ${name}`}. Select a stored period to correct its actuals (P6 past period actuals).
      </p>
      <Grid
        label="Stored periods"
        columns={columns}
        rows={periods}
        keyOf={({ id }) => id}
        isSelected={({ id }) => id === chosen}
        onSelect={({ id }) => setChosen(id)}
        isList
        isLong
        height={132}
        empty={noneYet('stored periods', 'Press Store Period for the first one.')}
      />
      {period && <PeriodCorrections key={period.id} activities={activities} period={period} />}
    </P6DialogFrame>
  );
}

/** Without a data date, the present day stands for it all day long. */
function dateToStore({ dataDate }: Schedule): Time {
  // The start of the day is used rather than the moment, as a time that moves on would give
  // another date at each drawing.
  return dataDate ?? utcDayStart(wallClockNow());
}

/**
 * The cells are called only while the table is drawn, by when countOf below has been set.
 */
const columns: readonly GridColumn<StoredPeriod>[] = [
  { head: 'Period', cell: shownPeriodName },
  { head: 'Data date', width: 110, cell: ({ date }) => formatDay(date) },
  { head: 'Activities', width: 100, align: 'right', cell: ({ actuals }) => formatNumber(countOf(actuals)) },
];

/**
 * Counting has to list every key of a period's actuals, so the result is remembered instead of
 * being worked out for each drawing.
 */
const countOf = remembered((actuals: StoredPeriod['actuals']) => Object.keys(actuals).length);

async function askToDelete(period: StoredPeriod): Promise<void> {
  // Anything but a confirmation ends here, with the period kept.
  if (!(await scheduleIfConfirmed(`Delete stored period ${shownPeriodName(period)}?`))) return;
  // The period is removed by its id from the project as it is after the answer, since the question
  // may have stood open for a while.
  commitSchedule((project) => removeRecord(project, 'periods', period.id), 'Delete period');
}
