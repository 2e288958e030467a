/*
 * Shows the task that was selected at opening and lets it be edited on several tabs, which share
 * one form. The outer component follows the schedule and decides between the editor, a hint and
 * closing; the editor holds the form and the current tab. Pages only read the form and report
 * changes, so nothing reaches the schedule before OK commits the name, the duration and all pages
 * together.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { commitSchedule } from '../../../commands/commit-schedule';
import type { Activity } from '../../../core/schedule/activity';
import { findActivity } from '../../../core/schedule/lookups';
import type { Schedule } from '../../../core/schedule/schedule';
import { applyTaskForm } from '../../../core/tasks/information/apply-task-form';
import { taskFormOf } from '../../../core/tasks/information/task-form';
import { closeMspDialog, mspUiStore } from '../../../state/msp-ui-store';
import { projectStore } from '../../../state/project-store';
import { TextInput } from '../../../ui/controls/fields';
import { formFields } from '../form-fields';
import { FormRow } from '../form-row';
import { MspDialogFrame } from '../msp-dialog-frame';
import { AdvancedPage } from './advanced-page';
import { CustomFieldsPage } from './custom-fields-page';
import { GeneralPage } from './general-page';
import { NotesPage } from './notes-page';
import type { PageProps } from './page';
import { PredecessorsPage } from './predecessors-page';
import { ResourcesPage } from './resources-page';
import './task-information.css';

const tabs = [
  ['general', 'General'],
  ['predecessors', 'Predecessors'],
  ['resources', 'Resources'],
  ['advanced', 'Advanced'],
  ['notes', 'Notes'],
  ['custom', 'Custom Fields'],
] as const;

type Tab = (typeof tabs)[number][0];

/**
 * Typed by `Tab`, so a tab added above does not compile until it has a page here.
 */
const pages: Record<Tab, (props: PageProps) => ReactNode> = {
  general: GeneralPage,
  predecessors: PredecessorsPage,
  resources: ResourcesPage,
  advanced: AdvancedPage,
  notes: NotesPage,
  custom: CustomFieldsPage,
};

/** All that is known of the selected task. */
export function MspTaskInformationDialog() {
  const schedule = projectStore.useValue((state) => state.schedule);
  // Whatever is selected meanwhile: what was typed belongs to this task.
  const [id] = useState(() => projectStore.getState().selectedActivity);
  const task = schedule && id !== null ? findActivity(schedule.activities, id) : undefined;
  // Tells two cases without a task apart: an id that is no longer found closes the dialog, while
  // no id at all leads to the hint to select one.
  const isGone = id !== null && !task;
  // Closing writes to a store, which must not happen during a render, so it waits for the effect.
  // Until then nothing is drawn.
  useEffect(() => {
    if (isGone) closeMspDialog();
  }, [isGone]);
  if (isGone) return null;
  if (task) return <TaskEditor schedule={schedule!} task={task} />;
  return (
    <MspDialogFrame title="Task Information">
      <p>Select a task in the sheet first. Summary tasks are renamed by typing in the Task Name cell.</p>
    </MspDialogFrame>
  );
}

function TaskEditor({ schedule, task }: { schedule: Schedule; task: Activity }) {
  // The form as it was at opening. It is never set again, and `applyTaskForm` gets it next to the
  // edited one. Later changes of the schedule do not flow into either.
  const [opened] = useState(() => taskFormOf(schedule, task));
  const [form, setForm] = useState(opened);
  const [tab, setTab] = useState<Tab>(openingTab);
  const change: PageProps['change'] = (fields) => setForm((current) => ({ ...current, ...fields }));
  // The form is applied to the schedule that the commit passes in, not to the one last rendered.
  // If the commit is refused, the dialog stays open with what was typed.
  const save = () => {
    // A copy: what is confirmed is an undo step, also when nothing was changed.
    const isSaved = commitSchedule((now) => ({ ...applyTaskForm(now, task.id, opened, form) }), 'Task Information');
    if (isSaved) closeMspDialog();
  };
  // Changing the tab mounts another component, so state inside a page is lost then. What has to
  // last belongs in `form`.
  const Page = pages[tab];
  const { text, check } = formFields(form, change);
  // A duration that ends in a question mark, as in "5d?", ticks Estimated in the same change;
  // spaces after it do not matter. Taking the mark away leaves the tick, as spreading `false` adds
  // no field.
  const head = (
    <>
      {text('Name:', 'name', { wide: true })}
      <FormRow label="Duration:">
        <TextInput
          size={6}
          value={form.duration}
          disabled={form.isMilestone}
          onChange={(duration) => change({ duration, ...(duration.trim().endsWith('?') && { estimated: true }) })}
        />
      </FormRow>
      {check('Estimated', 'estimated')}
    </>
  );
  return (
    <MspDialogFrame title="Task Information" width={660} onOk={save} tabs={tabs} tab={tab} onTab={setTab} head={head}>
      <Page schedule={schedule} task={task} form={form} change={change} />
    </MspDialogFrame>
  );
}

/**
 * `dialogTab` is matched against the known keys, so no value, or one meant for another dialog,
 * opens 'general'.
 */
function openingTab(): Tab {
  const { dialogTab } = mspUiStore.getState();
  return tabs.find(([key]) => key === dialogTab)?.[0] ?? 'general';
}
