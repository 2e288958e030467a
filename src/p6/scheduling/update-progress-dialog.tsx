/*
 * Asks for a new data date and for all or just the selected activities, then hands both to
 * updateProgress as a long run. The current dates and the proposed new date follow the schedule
 * and the scope at each render, while today's date and the selection are fixed when the dialog
 * opens. Apply passes closeP6Dialog along instead of closing the dialog itself.
 */
import { useState } from 'react';
import { formatGiven } from '../../basics/dates';
import { dayMs, earliest, latest, type Time, utcDayStart, wallClockNow } from '../../basics/time';
import { updateProgress } from '../../commands/update-progress';
import { dataDateOn, shownDataDate, shownDataDates } from '../../core/edits/data-date';
import { membersOf } from '../../core/schedule/own-project';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { selectedInTableOrder } from '../../state/table-rows';
import { Select } from '../../ui/controls/choices';
import { DateInput, Field } from '../../ui/controls/fields';
import { checkDialogDates } from '../../ui/dialogs/dialog';
import { useLongRun } from './long-run';

/** Moves the data date on and records progress as planned up to it. */
export function UpdateProgressDialog({ schedule }: { schedule: Schedule }) {
  const [now] = useState(() => utcDayStart(wallClockNow()));
  const [selected] = useState(selectedInTableOrder);
  const [scope, setScope] = useState<'all' | 'selected'>('all');
  // Undefined means no restriction: concerned becomes null and updateProgress gets no list of ids.
  const ids = scope === 'selected' ? selected : undefined;
  const concerned = ids ? membersOf(schedule, ids) : null;
  // A missing data date counts as the start of today. If the earliest and latest dates read the
  // same, the Set in the output below shows them once.
  const dates = shownDataDates(schedule, concerned).map((date) => date ?? now);
  const [first, last] = [earliest(dates), latest(dates)];
  // Undefined means the field is untouched, null that it was emptied. While it is undefined, the
  // proposal on the next line keeps following the scope.
  const [chosen, setDate] = useState<Time | null>();
  // The proposal is a week past the current data date, so day 10 gives day 17. An emptied field
  // stays null instead of falling back to it, which disables Apply.
  const date = chosen === undefined ? (shownDataDate(schedule, concerned) ?? now) + 7 * dayMs : chosen;
  const longRun = useLongRun(schedule);

  const apply = () => {
    if (date === null || !checkDialogDates()) return;
    void longRun.start('Updating progress…', () => updateProgress(date, ids, closeP6Dialog, dataDateOn));
  };
  const foot = (
    <>
      <SideAnswers label="Apply" disabled={date === null} onClick={apply} />
      {longRun.notice}
    </>
  );
  return (
    <P6DialogFrame title="Update Progress" foot={foot}>
      <p>
        Records progress as if work went to plan up to the new data date: activities planned to start get an actual
        start, those planned to finish get an actual finish, and remaining durations are cut to the work left. The
        project is then rescheduled.
      </p>
      <div className="form-lines wide">
        <Field label="Current data date">
          <output>{[...new Set([formatGiven(first), formatGiven(last)])].join(' to ') || '—'}</output>
        </Field>
        <Field label="New data date">
          <DateInput takesHour title="New data date" value={date} onChange={setDate} />
        </Field>
        <Field label="Activities">
          <Select
            value={scope}
            options={[
              ['all', 'All activities'],
              ['selected', 'Selected activities only'],
            ]}
            onChange={setScope}
          />
        </Field>
      </div>
    </P6DialogFrame>
  );
}
