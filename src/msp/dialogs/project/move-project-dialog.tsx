/*
 * Asks for a new start date and hands it to `moveProject`, with a flag for the deadlines. The date
 * offered at first comes from the earliest task start and is remembered, so that OK can tell a
 * changed date from an untouched one.
 */
import { useState } from 'react';
import { dateAt, timeWritten } from '../../../basics/dates';
import { sameHourOn, type Time, utcDayStart, wallClockNow } from '../../../basics/time';
import { moveProject } from '../../../commands/tasks/project/move-project';
import { firstTaskStart } from '../../../core/schedule/span';
import { closeMspDialog } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { CheckBox } from '../../../ui/controls/choices';
import { DateInput } from '../../../ui/controls/fields';
import { FormRow } from '../form-row';
import { MspDialogFrame } from '../msp-dialog-frame';

/** Moves the whole project to another start. */
export function MspMoveProjectDialog() {
  // Read once on mounting, so the date to compare with stays the same while the dialog is open.
  const [first] = useState(() => firstTaskStart(projectStore.getState().schedule!.activities));
  // The start of the first task's day, or of today if no task start is found.
  const [opened] = useState(() => utcDayStart(first ?? wallClockNow()));
  const [date, setDate] = useState<Time | null>(opened);
  const [moveDeadlines, setMoveDeadlines] = useState(true);
  const save = () => {
    const isMoved = date !== opened && date !== null;
    // An untouched or cleared date gives null. Otherwise the callback carries the first task's
    // hour over to the day it is given.
    const start = isMoved ? timeWritten(dateAt(date), (day) => sameHourOn(day, first ?? 0)) : null;
    // Null closes the dialog without running the command; a refused move keeps it open.
    if (start === null || moveProject(start, moveDeadlines)) closeMspDialog();
  };
  return (
    <MspDialogFrame title="Move Project" width={420} onOk={save}>
      <FormRow label="New project start date:" wide>
        <DateInput takesHour title="New project start date" value={date} onChange={setDate} />
      </FormRow>
      <CheckBox label="Move deadlines" checked={moveDeadlines} onChange={setMoveDeadlines} />
    </MspDialogFrame>
  );
}
