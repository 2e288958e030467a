import { useState } from 'react';
import { wallClockNow } from '../../../basics/time';
import { commitSchedule } from '../../../commands/commit-schedule';
import type { Schedule } from '../../../core/schedule/schedule';
import {
  applyProjectInformation,
  type ProjectInformationForm,
  projectInformationOf,
} from '../../../core/tasks/project/project-information';
import { closeMspDialog, mspUiStore } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { choicesByName } from '../../../ui/controls/choice-lists';
import { Select } from '../../../ui/controls/choices';
import { DateInput, TextInput } from '../../../ui/controls/fields';
import { ToolButton } from '../../../ui/controls/tool-button';
import { FormRow } from '../form-row';
import { MspDialogFrame } from '../msp-dialog-frame';

/** The title, dates, calendar and priority of the open project. */
export function MspProjectInformationDialog() {
  const schedule = projectStore.useValue((state) => state.schedule)!;
  const [opened] = useState(() => projectInformationOf(schedule));
  const [form, setForm] = useState(opened);
  const [today] = useState(wallClockNow);
  const change = (fields: Partial<ProjectInformationForm>) => setForm({ ...form, ...fields });
  const save = () => {
    // A copy: what is confirmed is an undo step, also when nothing was changed.
    const edit = (now: Schedule) => ({ ...applyProjectInformation(now, opened, form) });
    if (commitSchedule(edit, 'Project Information')) closeMspDialog();
  };
  const isFromFinish = form.scheduleFrom === 'finish';
  return (
    <MspDialogFrame
      title={`Project Information for '${schedule.projectCode}'`}
      width={620}
      onOk={save}
      extra={<ToolButton label="Statistics…" onClick={() => mspUiStore.getState().open('statistics')} />}
    >
      <FormRow label="Title:" wide>
        <TextInput value={form.title} onChange={(title) => change({ title })} />
      </FormRow>
      <FormRow label="Start date:">
        <DateInput
          title="Start date"
          value={form.start}
          disabled={isFromFinish}
          onChange={(start) => change({ start })}
        />
      </FormRow>
      <FormRow label="Current date:">
        <DateInput title="Current date" value={today} readOnly onChange={() => {}} />
      </FormRow>
      <FormRow label="Finish date:">
        <DateInput
          title="Finish date"
          value={form.finish}
          disabled={!isFromFinish}
          onChange={(finish) => change({ finish })}
        />
      </FormRow>
      <FormRow label="Status date:">
        <DateInput title="Status date" value={form.statusDate} onChange={(statusDate) => change({ statusDate })} />
      </FormRow>
      <FormRow label="Schedule from:">
        <Select value={form.scheduleFrom} options={directions} onChange={(scheduleFrom) => change({ scheduleFrom })} />
      </FormRow>
      <FormRow label="Calendar:">
        <Select
          value={form.calendarId}
          options={choicesByName(schedule.calendars)}
          onChange={(calendarId) => change({ calendarId })}
        />
      </FormRow>
      <p className="muted">All tasks begin as {isFromFinish ? 'late' : 'soon'} as possible.</p>
      <FormRow label="Priority:">
        <TextInput size={5} value={form.priority} onChange={(priority) => change({ priority })} />
      </FormRow>
    </MspDialogFrame>
  );
}

const directions = [
  ['start', 'Project Start Date'],
  ['finish', 'Project Finish Date'],
] as const;
