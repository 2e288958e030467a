import { type KeyboardEvent, useRef, useState } from 'react';
import { sameJson } from '../../basics/unchanged';
import { saveShortForm } from '../../commands/tasks/edit-cell';
import type { Activity } from '../../core/schedule/activity';
import { findActivity } from '../../core/schedule/lookups';
import type { Schedule } from '../../core/schedule/schedule';
import { taskModeNames } from '../../core/tasks/cells/shown-texts';
import { type ShortTaskForm, shortFormOf } from '../../core/tasks/information/short-form';
import { currentOutlineRows, taskBeside } from '../../core/tasks/outline/outline-rows';
import { taskTypeNames } from '../../core/tasks/sheet/labels';
import { projectStore } from '../../state/project-store';
import { labelChoices } from '../../ui/controls/choice-lists';
import { RadioGroup, Select } from '../../ui/controls/choices';
import { DateInput, Field, TextInput } from '../../ui/controls/fields';
import { ToolButton } from '../../ui/controls/tool-button';
import { refusalOfDates } from '../../ui/dialogs/dialog';
import { useTypedText } from '../../ui/typed-texts';
import './task-form.css';
import { PredecessorTable, ResourceTable } from './task-tables';

/** The selected task below the view: its fields to be changed, and who works on it and what comes before. */
export function MspTaskForm() {
  const schedule = projectStore.useValue((state) => state.schedule);
  const selected = projectStore.useValue(({ selectedActivity }) => selectedActivity);
  const task = schedule && selected !== null ? findActivity(schedule.activities, selected) : undefined;
  if (!task) return <p className="msp-form-none">Select a task to see it in the Task Form.</p>;
  return <TaskEditor schedule={schedule!} task={task} />;
}

const modes = labelChoices(taskModeNames);
const taskTypes = labelChoices(taskTypeNames);

function TaskEditor({ schedule, task }: { schedule: Schedule; task: Activity }) {
  const { form, refusal, isEdited, change, save } = useTaskDraft(schedule, task);
  const box = useRef<HTMLFormElement>(null);
  useTypedText(() => !isEdited || save(box.current!));
  return (
    <form
      ref={box}
      className="msp-form"
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        save(event.currentTarget);
      }}
      onKeyDown={answerKey}
    >
      <div className="msp-form-fields">
        <Field label="Name:" className="name">
          <TextInput value={form.name} onChange={(name) => change({ name })} />
        </Field>
        <Field label="Duration:">
          <TextInput className="duration" value={form.duration} onChange={(duration) => change({ duration })} />
        </Field>
        <RadioGroup
          label="Schedule Mode"
          isBare
          inRow
          value={form.mode}
          options={modes}
          onChange={(mode) => change({ mode })}
        />
        <div className="buttons">
          <ToolButton label="Previous" onClick={() => selectBeside(task.id, -1)} />
          <ToolButton label="Next" onClick={() => selectBeside(task.id, 1)} />
          <button type="submit" className="tb primary">
            OK
          </button>
        </div>
      </div>
      {/* A date that is half typed does not stay for the next task. */}
      <div key={task.id} className="msp-form-fields">
        <Field label="Start:">
          <DateInput takesHour title="Start" value={form.start} onChange={(start) => change({ start })} />
        </Field>
        <Field label="Finish:">
          <DateInput takesHour title="Finish" value={form.finish} onChange={(finish) => change({ finish })} />
        </Field>
        <Field label="Task type:">
          <Select value={form.taskType} options={taskTypes} onChange={(taskType) => change({ taskType })} />
        </Field>
        <Field label="% Complete:">
          <TextInput className="percent" value={form.percent} onChange={(percent) => change({ percent })} />
        </Field>
        {refusal && (
          <p className="bad" role="alert">
            {refusal}
          </p>
        )}
      </div>
      <div className="msp-form-tables">
        <ResourceTable schedule={schedule} taskId={task.id} />
        <PredecessorTable schedule={schedule} taskId={task.id} />
      </div>
    </form>
  );
}

/** What was typed, and what stood in the form before. */
interface Draft {
  task: string;
  filled: ShortTaskForm;
  edited: ShortTaskForm;
  refusal: string | null;
}

/**
 * The form of a task as it was changed so far. Another task fills it anew, and so does a calculation or an edit from
 * elsewhere that gives this one other values; any other leaves what is being typed.
 */
function useTaskDraft(schedule: Schedule, task: Activity) {
  const opened = projectStore.useValue((state) => state.opened);
  const [draft, setDraft] = useState<Draft | null>(null);
  const filled = shortFormOf(schedule, task);
  const name = `${opened} ${task.id}`;
  const isStale = draft !== null && !(draft.task === name && sameJson(draft.filled, filled));
  if (isStale) setDraft(null);
  const current = draft && !isStale ? draft : { task: name, filled, edited: filled, refusal: null };
  return {
    form: current.edited,
    refusal: current.refusal,
    isEdited: !sameJson(current.edited, filled),
    change: (fields: Partial<ShortTaskForm>) => setDraft({ ...current, edited: { ...current.edited, ...fields } }),
    /** Tells whether it was taken. */
    save: (box: HTMLElement): boolean => {
      const refusal = refusalOfDates(box) ?? saveShortForm(task.id, current.filled, current.edited);
      setDraft(refusal === null ? null : { ...current, refusal });
      return refusal === null;
    },
  };
}

/** Enter is OK wherever the focus is but on a button. */
function answerKey(event: KeyboardEvent<HTMLFormElement>): void {
  // The buttons have no use for these, and the sheet would change its rows.
  if (event.key === 'Delete' || event.key === 'Insert') event.stopPropagation();
  if (event.key !== 'Enter' || event.nativeEvent.isComposing || (event.target as Element).matches('button')) return;
  event.preventDefault();
  if (!event.repeat) event.currentTarget.requestSubmit();
}

/** Goes to the task above in the outline, or to that below. What was typed is dropped. */
function selectBeside(taskId: string, way: -1 | 1): void {
  const { schedule, selectActivity } = projectStore.getState();
  const next = schedule && taskBeside(currentOutlineRows(schedule), taskId, way);
  if (next) selectActivity(next);
}
