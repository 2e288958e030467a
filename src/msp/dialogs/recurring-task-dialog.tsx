/*
 * Collects the settings for a repeated task in one form object and, on OK, adds the whole series
 * to the schedule in one commit. The dialog component owns the form and hands it, with a merging
 * `change` function, to the pattern and range parts, which keep no state of their own. Every edit
 * therefore ends up in the same object, and `save` reads that object as it stands when OK is
 * pressed.
 */
import { useState } from 'react';
import { clamp } from '../../basics/numbers';
import { counted, nounFor } from '../../basics/texts';
import { wallClockNow, weekdayNames } from '../../basics/time';
import { commitResult, setStatusText } from '../../commands/commit-schedule';
import { uncoverAddedRow } from '../../commands/tasks/added-row';
import { addRecurringTasks, newRecurrenceForm, type RecurrenceForm } from '../../core/tasks/outline/recurrence-form';
import { closeMspDialog } from '../../state/msp-ui-store';
import { projectStore } from '../../state/project-store';
import { selectedRowsInRowOrder, selectTaskRows } from '../../state/task-selection';
import { CheckBox, FieldGroup, RadioGroup } from '../../ui/controls/choices';
import { DateInput, NumberInput } from '../../ui/controls/fields';
import { formFields } from './form-fields';
import { MspDialogFrame } from './msp-dialog-frame';
import './recurring-task.css';

/**
 * `change` takes just the fields that differ; the rest of the form stays as it was.
 */
interface PartProps {
  form: RecurrenceForm;
  change: (fields: Partial<RecurrenceForm>) => void;
}

/** Adds a series of tasks that come again and again, under a summary task of their own. */
export function RecurringTaskDialog() {
  // The initializer counts for the first render only, so a later change of the selection does not
  // reset what was typed. The `!` means that a schedule has to be open when the dialog is shown.
  // With nothing selected, the third argument is undefined.
  const [form, setForm] = useState(() =>
    newRecurrenceForm(projectStore.getState().schedule!, wallClockNow(), selectedRowsInRowOrder()[0]),
  );
  // Merges into the latest state and not into the form of this render, so two calls in a row both
  // keep their fields.
  const change = (fields: Partial<RecurrenceForm>) => setForm((current) => ({ ...current, ...fields }));
  const { text } = formFields(form, change);
  const save = () => {
    // Read anew at OK: the series goes by the row selected now, which may differ from the one that
    // filled the form.
    const [beside] = selectedRowsInRowOrder();
    const series = commitResult((schedule) => addRecurringTasks(schedule, form, beside), 'Recurring task');
    // Without a result the dialog stays open, with everything as typed.
    if (!series) return;
    // The summary row exists only after the commit, so uncovering and selecting it have to follow.
    uncoverAddedRow(series.schedule, { kind: 'wbs', id: series.wbsId });
    selectTaskRows(new Set(), new Set([series.wbsId]));
    closeMspDialog();
    setStatusText(`Added ${counted(series.added, 'occurrence')} of '${series.name}' under a recurring summary task.`);
  };
  return (
    <MspDialogFrame title="Recurring Task Information" onOk={save}>
      {text('Task Name:', 'name')}
      {text('Duration:', 'duration', { size: 8 })}
      <FieldGroup label="Recurrence pattern">
        <RadioGroup
          label="Recurrence pattern"
          isBare
          inRow
          value={form.pattern}
          options={patterns}
          onChange={(pattern) => change({ pattern })}
        />
        <Pattern form={form} change={change} />
      </FieldGroup>
      <FieldGroup label="Range of recurrence">
        <Range form={form} change={change} />
      </FieldGroup>
    </MspDialogFrame>
  );
}

/**
 * The keys also index `units`, so a new pattern needs an entry there too.
 */
const patterns = [
  ['daily', 'Daily'],
  ['weekly', 'Weekly'],
  ['monthly', 'Monthly'],
] as const;

/**
 * Singular nouns, as `nounFor` gets the number along with them.
 */
const units = { daily: 'day', weekly: 'week', monthly: 'month' };

/**
 * Hiding the controls of another pattern does not clear their values: weekdays ticked under
 * 'weekly' are still there after a visit to 'monthly'. The day of the month is rounded first and
 * then held within 1 to 31, so 31.6 becomes 32 and then 31.
 */
function Pattern({ form: { pattern, every, weekdays, dayOfMonth }, change }: PartProps) {
  // `day` is the index in `weekdayNames`. Ticking appends, so the list is in the order of ticking:
  // 3 and then 1 gives [3, 1].
  const tick = (day: number, isTicked: boolean) =>
    change({ weekdays: isTicked ? [...weekdays, day] : weekdays.filter((one) => one !== day) });
  return (
    <>
      <div className="inline">
        Recur every
        <NumberInput title="Every" min={1} value={every} onChange={(typed) => change({ every: Math.max(1, typed) })} />
        {nounFor(every, units[pattern])}
        {pattern === 'weekly' && ' on:'}
      </div>
      {pattern === 'weekly' && (
        <div className="inline">
          {weekdayNames.map((name, day) => (
            <CheckBox
              key={name}
              label={name}
              checked={weekdays.includes(day)}
              onChange={(isTicked) => tick(day, isTicked)}
            />
          ))}
        </div>
      )}
      {pattern === 'monthly' && (
        <div className="inline">
          Day
          <NumberInput
            title="Day of month"
            min={1}
            max={31}
            value={dayOfMonth}
            onChange={(typed) => change({ dayOfMonth: clamp(Math.round(typed), 1, 31) })}
          />
          of the month
        </div>
      )}
    </>
  );
}

/**
 * Switching the radio button changes `ends` alone, so the count and the end date both outlast it.
 * Typing 12 occurrences while `ends` is 'by' sets the count to 12 and `ends` to 'after' in one
 * change.
 */
function Range({ form: { start, ends, count, end }, change }: PartProps) {
  return (
    <div className="series-range stack">
      <div className="inline">
        <span aria-hidden>Start:</span>
        <DateInput title="Start" value={start} onChange={(day) => change({ start: day })} />
      </div>
      <RadioGroup
        label="End"
        isBare
        value={ends}
        options={endings}
        onChange={(chosen) => change({ ends: chosen })}
        // Who types an end means that one.
        beside={(ending) =>
          ending === 'after' ? (
            <>
              <NumberInput
                title="Occurrences"
                min={1}
                max={500}
                value={count}
                onChange={(typed) => change({ ends: 'after', count: Math.max(1, Math.round(typed)) })}
              />
              {nounFor(count, 'occurrence')}
            </>
          ) : (
            <DateInput title="End by" value={end} onChange={(day) => change({ ends: 'by', end: day })} />
          )
        }
      />
    </div>
  );
}

/**
 * `beside` in `Range` tests for 'after' and takes anything else as 'by', so a third ending would
 * need a branch there.
 */
const endings = [
  ['after', 'End after:'],
  ['by', 'End by:'],
] as const;
