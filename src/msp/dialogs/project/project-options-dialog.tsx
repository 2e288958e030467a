/*
 * Edits two things that are stored apart: the options of the project, which go through
 * `commitSchedule`, and the automatic calculation, which belongs to the layout and goes into
 * `mspUiStore`. Both are held as local drafts across three tabs and written together on OK, the
 * project first. The dialog also works with no project open; the project's fields are then
 * disabled, and the calculation setting can still be changed.
 */
import { useState } from 'react';
import { commitSchedule } from '../../../commands/commit-schedule';
import { taskModeNames } from '../../../core/tasks/cells/shown-texts';
import {
  applyProjectOptions,
  type ProjectOptionsForm,
  projectOptionsOf,
} from '../../../core/tasks/project/project-options';
import { closeMspDialog, mspUiStore } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { labelChoices } from '../../../ui/controls/choice-lists';
import { FieldGroup, RadioGroup, Select } from '../../../ui/controls/choices';
import { formFields } from '../form-fields';
import { FormRow } from '../form-row';
import { MspDialogFrame } from '../msp-dialog-frame';

/**
 * The keys serve three purposes: they type the `tab` state, mark the current tab and pick the
 * entry of `pages`. A new tab needs a page under the same key.
 */
const tabs = [
  ['schedule', 'Schedule'],
  ['display', 'Display'],
  ['advanced', 'Advanced'],
] as const;

/**
 * Fills the form when no project is open, so that the fields have values to show while disabled.
 */
const withoutProject: ProjectOptionsForm = {
  newTaskMode: 'auto',
  currency: '',
  criticalDays: '0',
  hasPathPerProject: false,
};

/** How the open project is scheduled and shown, and whether the layout schedules it by itself. */
export function MspProjectOptionsDialog() {
  // May be null here, unlike in dialogs that assert a project, so each use has to allow for that.
  const schedule = projectStore.useValue((state) => state.schedule);
  // The values at opening; `save` passes them on beside the edited form.
  const [opened] = useState(() => (schedule ? projectOptionsOf(schedule) : withoutProject));
  const [form, setForm] = useState(opened);
  // A draft of the layout's setting, read once. Changing the radio buttons has no effect outside
  // the dialog until OK, and Cancel drops it.
  const [autoCalc, setAutoCalc] = useState(() => mspUiStore.getState().autoCalc);
  const [tab, setTab] = useState<(typeof tabs)[number][0]>('schedule');
  const { text, choice, check } = formFields(form, (fields) => setForm({ ...form, ...fields }));
  const disabled = !schedule;
  const save = () => {
    // A copy: what is confirmed is an undo step, also when nothing was changed.
    const isTaken = commitSchedule((now) => ({ ...applyProjectOptions(now, opened, form) }), 'Project Options');
    // A refused commit stops here if there is a project: the calculation setting stays unwritten
    // and the dialog open, so the two are not saved by halves. Without a project the result does
    // not count, and the setting is saved anyway.
    if (schedule && !isTaken) return;
    mspUiStore.setState({ autoCalc });
    closeMspDialog();
  };
  const code = schedule?.projectCode ?? '';
  // All pages are described at each render, but only the one under `tab` is mounted. What was
  // typed survives turning the pages because the state lives in this component, not in the fields.
  const pages = {
    schedule: (
      <>
        <FieldGroup label={`Scheduling options for this project: ${code}`}>
          {choice('New tasks created:', 'newTaskMode', labelChoices(taskModeNames), { wide: true, disabled })}
          <FormRow label="Duration is entered in:" wide>
            <Select value="days" options={[['days', 'Days']]} disabled onChange={() => {}} />
          </FormRow>
        </FieldGroup>
        <FieldGroup label="Calculation">
          <div className="form-row wide">
            <span aria-hidden>Calculate project after each edit:</span>
            <RadioGroup
              label="Calculate project after each edit:"
              isBare
              inRow
              value={autoCalc ? 'on' : 'off'}
              options={calculationChoices}
              onChange={(choice) => setAutoCalc(choice === 'on')}
            />
          </div>
        </FieldGroup>
      </>
    ),
    display: (
      <FieldGroup label={`Currency options for this project: ${code}`}>
        {text('Symbol:', 'currency', { size: 5, placeholder: 'e.g. AED ', disabled })}
      </FieldGroup>
    ),
    advanced: (
      <FieldGroup label={`Calculation options for this project: ${code}`}>
        {text('Tasks are critical if slack is less than or equal to (days):', 'criticalDays', {
          size: 3,
          wide: true,
          disabled,
        })}
        {check('Calculate multiple critical paths', 'hasPathPerProject', { disabled })}
      </FieldGroup>
    ),
  };
  return (
    <MspDialogFrame title="Project Options" width={640} onOk={save} tabs={tabs} tab={tab} onTab={setTab}>
      {pages[tab]}
    </MspDialogFrame>
  );
}

/**
 * The radio group works with strings, so the boolean `autoCalc` is mapped to `on` or `off` for
 * display and back again on change.
 */
const calculationChoices = [
  ['on', 'On'],
  ['off', 'Off (press F9 to calculate)'],
] as const;
