/*
 * Asks for two days and filters the tasks by them. The dialog starts from the range last applied,
 * keeps both days in one state, and on OK writes the range and switches the filter in a single
 * store update.
 */
import { useState } from 'react';
import { dayMs, hourMs, type Time, utcDayStart, wallClockNow } from '../../../basics/time';
import { closeMspDialog, mspUiStore } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { DateInput } from '../../../ui/controls/fields';
import { FormRow } from '../form-row';
import { MspDialogFrame } from '../msp-dialog-frame';

/** Shows only the tasks that go on within a range of days. */
export function MspDateRangeDialog() {
  const [range, setRange] = useState<readonly [from: Time | null, to: Time | null]>(lastRange);
  const [from, to] = range;
  const save = () => {
    // Moves the end from midnight to 23:00 of the same day, so that this day counts too. A full 24
    // hours would reach the next day, and `lastRange`, which cuts back to the start of the day,
    // would then show one day more at each opening. `to &&` keeps null as null.
    const [start, end] = [from, to && to + 23 * hourMs];
    // If either day is empty, the filter stays as it was and the dialog just closes.
    if (start !== null && end !== null) {
      // Clears the custom filter, so that the date range is the one that applies.
      mspUiStore.setState({ filter: 'date-range', customFilter: null, dateRange: [start, end] });
    }
    closeMspDialog();
  };
  return (
    <MspDialogFrame title="Date Range" width={380} onOk={save}>
      <FormRow label="Show tasks that start or finish after:" wide>
        <DateInput title="Show tasks that start or finish after" value={from} onChange={(day) => setRange([day, to])} />
      </FormRow>
      <FormRow label="And before:" wide>
        <DateInput title="And before" value={to} onChange={(day) => setRange([from, day])} />
      </FormRow>
    </MspDialogFrame>
  );
}

/** The days of the range that was last applied; at first, the month from the status date on. */
function lastRange(): readonly [from: Time, to: Time] {
  const { dateRange } = mspUiStore.getState();
  const today = projectStore.getState().schedule?.dataDate ?? wallClockNow();
  // With a status date of 1 June and no earlier range, this gives 1 June to 1 July.
  const [from, to] = dateRange ?? [today, today + 30 * dayMs];
  return [utcDayStart(from), utcDayStart(to)];
}
