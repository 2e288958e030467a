import type { ConstraintType } from '../../../core/schedule/activity';
import { byId } from '../../../core/schedule/lookups';
import { constraintTypeNames, taskTypeNames } from '../../../core/tasks/sheet/labels';
import { choicesByName, labelChoices } from '../../../ui/controls/choice-lists';
import { CheckBox, FieldGroup, Select } from '../../../ui/controls/choices';
import { DateInput } from '../../../ui/controls/fields';
import { FormRow } from '../form-row';
import type { PageProps } from './page';

const offeredConstraints: readonly (ConstraintType | 'asap')[] = [
  'asap',
  'as-late-as-possible',
  'finish-on-or-after',
  'finish-on-or-before',
  'mandatory-finish',
  'mandatory-start',
  'start-on-or-after',
  'start-on-or-before',
];

const taskTypes = labelChoices(taskTypeNames);

export function AdvancedPage({ schedule, task, form, change }: PageProps) {
  const { constraintType } = form;
  const constraintTypes = new Set(offeredConstraints).add(task.constraint?.type ?? 'asap');
  const constraints = Array.from(constraintTypes, (type) => [type, constraintTypeNames[type]] as const);
  const hasDate = constraintType !== 'asap' && constraintType !== 'as-late-as-possible';
  return (
    <>
      <FieldGroup label="Constrain task">
        <FormRow label="Deadline:" wide>
          <DateInput title="Deadline" value={form.deadline} onChange={(deadline) => change({ deadline })} />
        </FormRow>
        <FormRow label="Constraint type:">
          <Select value={constraintType} options={constraints} onChange={(type) => change({ constraintType: type })} />
        </FormRow>
        <FormRow label="Constraint date:">
          <DateInput
            title="Constraint date"
            value={hasDate ? form.constraintDate : null}
            disabled={!hasDate}
            onChange={(constraintDate) => change({ constraintDate })}
          />
        </FormRow>
      </FieldGroup>
      <FormRow label="Task type:">
        <Select value={form.taskType} options={taskTypes} onChange={(taskType) => change({ taskType })} />
      </FormRow>
      <CheckBox
        label="Effort driven"
        checked={form.effortDriven}
        onChange={(effortDriven) => change({ effortDriven })}
      />
      <FormRow label="Calendar:">
        <Select
          value={form.calendarId}
          options={choicesByName(schedule.calendars, 'None')}
          onChange={(calendarId) => change({ calendarId })}
        />
      </FormRow>
      <FormRow label="WBS code:">
        <input readOnly value={byId(schedule.wbs).get(task.wbsId ?? '')?.code ?? ''} />
      </FormRow>
      <FormRow label="Earned value method:">
        <Select
          value={form.isPhysical ? 'physical' : 'pct'}
          options={earnedValueMethods}
          onChange={(method) => change({ isPhysical: method === 'physical' })}
        />
      </FormRow>
      <CheckBox
        label="Mark task as milestone"
        checked={form.isMilestone}
        onChange={(isMilestone) => change({ isMilestone })}
      />
    </>
  );
}

const earnedValueMethods = [
  ['pct', '% Complete'],
  ['physical', 'Physical % Complete'],
] as const;
