/*
 * Edits the progress, priority, schedule mode, dates and display switches of a task, all through
 * the form it is given.
 */
import { taskModeNames } from '../../../core/tasks/cells/shown-texts';
import { labelChoices } from '../../../ui/controls/choice-lists';
import { FieldGroup, RadioGroup } from '../../../ui/controls/choices';
import { formFields } from '../form-fields';
import type { PageProps } from './page';

export function GeneralPage({ task, form, change }: PageProps) {
  const { text, date, check } = formFields(form, change);
  // A task that has begun keeps its start in auto mode. The status comes from the schedule and the
  // mode from the form: choosing another mode frees the field at once, while a percentage typed
  // here has no effect on it before it is saved.
  const hasFixedStart = task.status !== 'not-started' && form.mode === 'auto';
  return (
    <>
      {text('Percent complete:', 'percent', { size: 3 })}
      {text('Priority:', 'priority', { size: 3 })}
      <div className="form-row wide">
        <span aria-hidden>Schedule Mode:</span>
        <div className="inline task-mode">
          <RadioGroup
            label="Schedule Mode:"
            isBare
            inRow
            value={form.mode}
            options={labelChoices(taskModeNames)}
            onChange={(mode) => change({ mode })}
          />
          {check('Inactive', 'inactive')}
        </div>
      </div>
      <FieldGroup label="Dates">
        {date('Start:', 'start', { takesHour: true, disabled: hasFixedStart })}
        {date('Finish:', 'finish', { takesHour: true, disabled: form.isMilestone })}
      </FieldGroup>
      {check('Hide Bar', 'hideBar')}
      {check('Display on Timeline', 'onTimeline')}
    </>
  );
}
