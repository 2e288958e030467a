/*
 * Shows and edits the resource that was selected at the opening. The outer component finds it in
 * the live schedule and decides between the editor, a hint to select one, and closing when it is
 * gone. The editor keeps a form of its own, so nothing reaches the schedule before OK, which
 * commits the form as opened together with the form as edited. The tabs are views of that one
 * form.
 */
import { useEffect, useState } from 'react';
import { counted } from '../../basics/texts';
import { commitSchedule } from '../../commands/commit-schedule';
import { byId } from '../../core/schedule/lookups';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import {
  applyResourceForm,
  formOfKind,
  type ResourceForm,
  resourceFormOf,
} from '../../core/tasks/resources/resource-form';
import { accrualNames, typesOfKinds } from '../../core/tasks/resources/resource-texts';
import { closeMspDialog, mspUiStore } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { choicesByName, labelChoices } from '../../ui/controls/choice-lists';
import { type Choice, Select } from '../../ui/controls/choices';
import { TextInput } from '../../ui/controls/fields';
import { formFields } from '../dialogs/form-fields';
import { FormRow } from '../dialogs/form-row';
import { MspDialogFrame } from '../dialogs/msp-dialog-frame';

const tabs = [
  ['general', 'General'],
  ['costs', 'Costs'],
  ['notes', 'Notes'],
] as const;

/** All that is known of the resource that is selected in the resource sheet. */
export function MspResourceInformationDialog() {
  // Followed live, so that an undo that takes the resource away is noticed while the dialog is
  // open.
  const schedule = projectStore.useValue((state) => state.schedule);
  // Whatever is selected meanwhile: what was typed belongs to this resource.
  const [id] = useState(() => mspUiStore.getState().selRes);
  const resource = schedule && id !== null ? byId(schedule.resources).get(id) : undefined;
  // Tells a resource that has vanished from none having been selected: the first closes the
  // dialog, the second shows the hint.
  const isGone = id !== null && !resource;
  // Closing changes a store, which must not happen during rendering, so it waits for the effect.
  // Until then nothing is drawn.
  useEffect(() => {
    if (isGone) closeMspDialog();
  }, [isGone]);
  if (isGone) return null;
  if (resource) return <ResourceEditor schedule={schedule!} resource={resource} />;
  return (
    <MspDialogFrame title="Resource Information">
      <p>Select a resource in the Resource Sheet first.</p>
    </MspDialogFrame>
  );
}

function ResourceEditor({ schedule, resource }: { schedule: Schedule; resource: Resource }) {
  // Stays as it was at the opening, also when the schedule changes meanwhile, so that saving can
  // tell the first values from the edited ones.
  const [opened] = useState(() => resourceFormOf(resource));
  const [form, setForm] = useState(opened);
  const [tab, setTab] = useState<(typeof tabs)[number][0]>('general');
  // Merges into the latest form, not the drawn one. Typing in the units field can call this twice
  // for one key, once for the limit and once for the number, and the second call would otherwise
  // undo the first.
  const change = (fields: Partial<ResourceForm>) => setForm((current) => ({ ...current, ...fields }));
  const save = () => {
    // Applied by id to the schedule of that moment. If the commit is not taken, the dialog stays
    // open with what was typed.
    const isSaved = commitSchedule((now) => applyResourceForm(now, resource.id, opened, form), 'Resource Information');
    if (isSaved) closeMspDialog();
  };
  const { text, choice } = formFields(form, change);
  // A material has a label but no maximum units, and the other kinds the reverse. The label field
  // is merely shown empty for those; that alone does not clear the unit in the form.
  const isMaterial = form.kind === 'Material';
  const rates = resource.rates?.length ?? 0;
  const pages = {
    general: (
      <>
        {text('Resource name:', 'name', { wide: true })}
        {text('Initials:', 'initials')}
        {text('Email:', 'email')}
        {text('Group:', 'group')}
        <FormRow label="Type:">
          <Select value={form.kind} options={kinds} onChange={(kind) => change(formOfKind(form, kind))} />
        </FormRow>
        <FormRow label="Material label:">
          <TextInput value={isMaterial ? form.unit : ''} disabled={!isMaterial} onChange={(unit) => change({ unit })} />
        </FormRow>
        <FormRow label="Max. units (%):">
          <TextInput
            value={form.maxUnits}
            disabled={isMaterial}
            // Also when the same number is typed over it.
            onInput={() => change({ hasLimit: true })}
            onChange={(maxUnits) => change({ maxUnits })}
          />
        </FormRow>
        {choice('Base calendar:', 'calendarId', choicesByName(schedule.calendars, '(Project calendar)'), {
          wide: true,
        })}
      </>
    ),
    costs: (
      <>
        {text('Standard rate:', 'standardRate')}
        {text('Overtime rate:', 'overtimeRate')}
        {text('Per use cost:', 'costPerUse')}
        {choice('Cost accrual:', 'accrueAt', accruals)}
        {rates > 0 && (
          <p className="muted">
            This resource also has{' '}
            {counted(rates, 'rate change from P6, which still applies', 'rate changes from P6, which still apply')}.
          </p>
        )}
      </>
    ),
    notes: <p>Resource notes are kept in P6 resource details. Use Group and Email here for MS Project.</p>,
  };
  // Only the page of the current tab is drawn. What was typed on another one is kept, since it
  // lives in the form and not in the fields.
  return (
    <MspDialogFrame title="Resource Information" width={600} onOk={save} tabs={tabs} tab={tab} onTab={setTab}>
      {pages[tab]}
    </MspDialogFrame>
  );
}

/**
 * The name of a kind is both the value and the label. The cast is needed because Object.keys gives
 * plain strings.
 */
const kinds = (Object.keys(typesOfKinds) as (keyof typeof typesOfKinds)[]).map(
  (kind): Choice<typeof kind> => [kind, kind],
);
const accruals = labelChoices(accrualNames);
