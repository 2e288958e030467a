import { taskModeNames } from '../../../core/tasks/cells/shown-texts';
import { labelChoices } from '../../../ui/controls/choice-lists';
import { CheckBox, FieldGroup, RadioGroup } from '../../../ui/controls/choices';
import { DateInput, TextInput } from '../../../ui/controls/fields';
import { FormRow } from '../form-row';
import type { PageProps } from './page';

export function GeneralPage({ task, form, change }: PageProps) {
  const hasFixedStart = task.status !== 'not-started' && form.mode === 'auto';
  return (
    <>
      <FormRow label="Percent complete:">
        <TextInput size={3} value={form.percent} onChange={(percent) => change({ percent })} />
      </FormRow>
      <FormRow label="Priority:">
        <TextInput size={3} value={form.priority} onChange={(priority) => change({ priority })} />
      </FormRow>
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
          <CheckBox label="Inactive" checked={form.inactive} onChange={(inactive) => change({ inactive })} />
        </div>
      </div>
      <FieldGroup label="Dates">
        <FormRow label="Start:">
          <DateInput
            title="Start"
            value={form.start}
            disabled={hasFixedStart}
            onChange={(start) => change({ start })}
          />
        </FormRow>
        <FormRow label="Finish:">
          <DateInput
            title="Finish"
            value={form.finish}
            disabled={form.isMilestone}
            onChange={(finish) => change({ finish })}
          />
        </FormRow>
      </FieldGroup>
      <CheckBox label="Hide Bar" checked={form.hideBar} onChange={(hideBar) => change({ hideBar })} />
      <CheckBox
        label="Display on Timeline"
        checked={form.onTimeline}
        onChange={(onTimeline) => change({ onTimeline })}
      />
    </>
  );
}
