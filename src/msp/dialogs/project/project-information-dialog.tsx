/*
 * Edits project-wide values in a local form and writes them back in a single commit. The form
 * starts from `projectInformationOf`; on OK, `applyProjectInformation` gets the schedule, the
 * values at opening and the values now. Until then nothing reaches the project, and the Statistics
 * button opens its dialog without saving first.
 */
import { useState } from 'react';
import { wallClockNow } from '../../../basics/time';
import { commitSchedule } from '../../../commands/commit-schedule';
import type { Schedule } from '../../../core/schedule/schedule';
import { applyProjectInformation, projectInformationOf } from '../../../core/tasks/project/project-information';
import { closeMspDialog, mspUiStore } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { choicesByName } from '../../../ui/controls/choice-lists';
import { DateInput } from '../../../ui/controls/fields';
import { ToolButton } from '../../../ui/controls/tool-button';
import { formFields } from '../form-fields';
import { FormRow } from '../form-row';
import { MspDialogFrame } from '../msp-dialog-frame';

/** The title, dates, calendar and priority of the open project. */
export function MspProjectInformationDialog() {
  const schedule = projectStore.useValue((state) => state.schedule)!;
  // Stays as it was at opening while `form` changes, because `save` needs both to tell what the
  // user edited.
  const [opened] = useState(() => projectInformationOf(schedule));
  const [form, setForm] = useState(opened);
  // Taken once, so the read-only current date does not move on with later renders.
  const [today] = useState(wallClockNow);
  // A field reports only itself, so it is laid over the rest of the form; without the first spread
  // the other values would be lost.
  const { text, date, choice } = formFields(form, (fields) => setForm({ ...form, ...fields }));
  const save = () => {
    // A copy: what is confirmed is an undo step, also when nothing was changed.
    const edit = (now: Schedule) => ({ ...applyProjectInformation(now, opened, form) });
    // The edit is a function of the schedule that `commitSchedule` passes in, not of the one
    // rendered here. If the commit is refused, the dialog stays open and keeps what was typed.
    if (commitSchedule(edit, 'Project Information')) closeMspDialog();
  };
  // Follows the form, not the saved project, so the fields react at once. Choosing `finish`
  // disables the start date, enables the finish date and changes the sentence below to "late".
  const isFromFinish = form.scheduleFrom === 'finish';
  return (
    <MspDialogFrame
      title={`Project Information for '${schedule.projectCode}'`}
      width={620}
      onOk={save}
      extra={<ToolButton label="Statistics…" onClick={() => mspUiStore.getState().open('statistics')} />}
    >
      {text('Title:', 'title', { wide: true })}
      {date('Start date:', 'start', { takesHour: true, disabled: isFromFinish })}
      <FormRow label="Current date:">
        <DateInput title="Current date" value={today} readOnly onChange={() => {}} />
      </FormRow>
      {date('Finish date:', 'finish', { takesHour: true, disabled: !isFromFinish })}
      {date('Status date:', 'statusDate', { takesHour: true })}
      {choice('Schedule from:', 'scheduleFrom', directions)}
      {choice('Calendar:', 'calendarId', choicesByName(schedule.calendars))}
      <p className="muted">All tasks begin as {isFromFinish ? 'late' : 'soon'} as possible.</p>
      {text('Priority:', 'priority', { size: 5 })}
    </MspDialogFrame>
  );
}

/**
 * `as const` keeps the literals `start` and `finish`; as plain strings they would not fit the type
 * that `choice` demands for `scheduleFrom`.
 */
const directions = [
  ['start', 'Project Start Date'],
  ['finish', 'Project Finish Date'],
] as const;
