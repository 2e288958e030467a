/*
 * Edits the deadline, constraint, task type, calendar and earned value method of a task as
 * controls over the shared form. The page keeps nothing itself: each edit goes up through `change`
 * and comes back in `form`. The schedule and the task are only read, for the calendar names, the
 * WBS code and the constraint the task already has.
 */
import type { ConstraintType } from '../../../core/schedule/activity';
import { byId } from '../../../core/schedule/lookups';
import { constraintTypeNames, taskTypeNames } from '../../../core/tasks/sheet/labels';
import { choicesByName, labelChoices } from '../../../ui/controls/choice-lists';
import { FieldGroup, Select } from '../../../ui/controls/choices';
import { DateInput } from '../../../ui/controls/fields';
import { formFields } from '../form-fields';
import { FormRow } from '../form-row';
import type { PageProps } from './page';

/**
 * 'asap' stands for a task without a constraint.
 */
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
  const { date, choice, check } = formFields(form, change);
  // Adds the type the task already has, so that the select can show it even if it is not offered
  // otherwise. A listed type adds nothing to the set; another one goes last. As this asks the task
  // and not the form, the extra choice stays when the user picks something else.
  const constraintTypes = new Set(offeredConstraints).add(task.constraint?.type ?? 'asap');
  const constraints = Array.from(constraintTypes, (type) => [type, constraintTypeNames[type]] as const);
  // For these two the date is shown empty but stays in the form, so choosing a dated type again
  // brings it back.
  const hasDate = constraintType !== 'asap' && constraintType !== 'as-late-as-possible';
  return (
    <>
      <FieldGroup label="Constrain task">
        {date('Deadline:', 'deadline', { takesHour: true, wide: true })}
        {choice('Constraint type:', 'constraintType', constraints)}
        <FormRow label="Constraint date:">
          <DateInput
            takesHour
            title="Constraint date"
            value={hasDate ? form.constraintDate : null}
            disabled={!hasDate}
            onChange={(constraintDate) => change({ constraintDate })}
          />
        </FormRow>
      </FieldGroup>
      {choice('Task type:', 'taskType', taskTypes)}
      {check('Effort driven', 'effortDriven')}
      {choice('Calendar:', 'calendarId', choicesByName(schedule.calendars, 'None'))}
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
      {check('Mark task as milestone', 'isMilestone')}
    </>
  );
}

/**
 * The form holds a boolean, so the select translates: 'physical' is true and 'pct' is false.
 */
const earnedValueMethods = [
  ['pct', '% Complete'],
  ['physical', 'Physical % Complete'],
] as const;
