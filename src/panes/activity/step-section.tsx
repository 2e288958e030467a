/*
 * Shows the steps of one activity in a grid where names, weights and percentages can be edited,
 * with templates and the percent complete type below. Editing, adding and removing each build a
 * new list of steps and pass it through stepsChange, which makes the change to the activity out of
 * it. Edits then go through updateActivity, while adding and removing are committed with
 * patchActivity. Steps are addressed by their place in the list, so the grid's row order must be
 * that of the activity.
 */
import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { makeId } from '../../basics/ids';
import { changedAt } from '../../basics/lists';
import { clamp, roundTo } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { counted } from '../../basics/texts';
import { applyStepTemplate, saveStepTemplate } from '../../commands/activities/step-templates';
import { commitSchedule } from '../../commands/commit-schedule';
import { patchActivity } from '../../core/edits/change-activities';
import { percentTypeChange, stepsChange, weightedPercent } from '../../core/edits/steps';
import { percentTypeLabels } from '../../core/fields/labels';
import type { ActivityStep } from '../../core/schedule/activity';
import { physicalPercentOf } from '../../core/schedule/percent-complete';
import type { StepTemplate } from '../../core/schedule/schedule';
import { projectStore } from '../../state/project-store';
import { useWords } from '../../state/terms';
import { labelChoices } from '../../ui/controls/choice-lists';
import { type Choice, Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Field, NumberInput } from '../../ui/controls/fields';
import { Grid } from '../../ui/controls/grid';
import { PickList } from '../../ui/controls/pick-list';
import { focusToRetype } from '../../ui/focus';
import { fieldColumns } from '../field-columns';
import type { SectionProps } from './section';

const percentTypes = labelChoices(percentTypeLabels);

/**
 * The name is the value that is picked, and applyStepTemplate receives it, so a template is
 * referred to by its name and not by an id.
 */
const templateChoices = remembered((templates: readonly StepTemplate[]): Choice<string>[] =>
  templates.map(({ name, steps }) => [name, `${name} (${counted(steps.length, 'step')})`]),
);

/** The parts that an activity is done in, each with its share of the whole. */
export function StepSection({ schedule: { stepTemplates = [] }, activity }: SectionProps) {
  // An activity that states no type counts as one of duration, and the choice below shows it so.
  const { id, code, steps = [], pctType = 'duration' } = activity;
  const section = useRef<HTMLElement>(null);
  const words = useWords();
  const { updateActivity } = projectStore.getState();
  // Files may have steps without the percentage that these tell.
  const physical = physicalPercentOf(activity) ?? weightedPercent(steps);
  // Places count from 0 but the label counts from 1, so a new percentage at place 2 is recorded as
  // "Edit % complete of step 3".
  const change = (place: number, fields: Partial<ActivityStep>) => {
    // The keys are an array, which the label turns into text: a change of the weight alone reads
    // "Edit weight of step 1".
    const what = 'pct' in fields ? '% complete' : Object.keys(fields);
    updateActivity(id, stepsChange(activity, changedAt(steps, place, fields)), `Edit ${what} of step ${place + 1}`);
  };
  const add = () => {
    const name = `Step ${steps.length + 1}`;
    // Rows are keyed by this id and not by the name, so two steps may bear the same name.
    const step = { id: makeId('step'), name, weight: 1, pct: 0 };
    // The new row must be on the page before the query below looks for it; without flushSync the
    // last row could still be that of the step before.
    flushSync(() =>
      commitSchedule(
        (project) => patchActivity(project, id, stepsChange(activity, [...steps, step])),
        `Add ${name} to ${code}`,
      ),
    );
    // The step was appended and the name is the first column, so the first input of the last row
    // is the new name, ready to be typed over.
    focusToRetype(section.current?.querySelector<HTMLInputElement>('tbody tr:last-child input'));
  };
  // toSpliced leaves the activity's own list untouched and returns a copy. Removing place 1 of
  // three steps keeps the first and the third, and the label calls it step 2.
  const remove = (place: number) =>
    commitSchedule(
      (project) => patchActivity(project, id, stepsChange(activity, steps.toSpliced(place, 1))),
      `Remove step ${place + 1} of ${code}`,
    );
  // Edits of the name come through this callback and so take the same path through change as
  // weights and percentages.
  const { field, text } = fieldColumns<ActivityStep>((_, fields, place) => change(place, fields), 'name');
  const columns = [
    text('Step name', 'name'),
    field({ head: 'Weight', width: 70, align: 'right' }, NumberInput, ({ weight }, place) => ({
      min: 0,
      value: weight,
      // A typed -5 is stored as 0. There is no upper bound, since a weight is not a percentage.
      onChange: (typed) => change(place, { weight: Math.max(0, typed) }),
    })),
    field({ head: '% complete', width: 98, align: 'right' }, NumberInput, ({ pct }, place) => ({
      min: 0,
      max: 100,
      value: pct,
      // Keeps what is typed within the range of a percentage: 120 is stored as 100, and -5 as 0.
      onChange: (typed) => change(place, { pct: clamp(typed, 0, 100) }),
    })),
  ];
  return (
    <section ref={section} className="details-steps">
      <h3>Steps{steps.length > 0 && ` · physical ${roundTo(physical, 1)}% complete`}</h3>
      <Grid
        label="Steps"
        columns={columns}
        rows={steps}
        keyOf={(step) => step.id}
        onRemove={(_, place) => remove(place)}
        removeLabel={({ name }) => `Remove ${name}`}
        empty={noneYet('steps', 'Press Add step for the first one.')}
      />
      <div className="stack">
        <div className="inline">
          <button type="button" className="tb framed" onClick={add}>
            Add step
          </button>
          <button
            type="button"
            className="tb framed"
            disabled={steps.length === 0}
            onClick={() => void saveStepTemplate(activity)}
          >
            Save as template
          </button>
        </div>
        {stepTemplates.length > 0 && (
          <PickList
            prompt="Add steps from template…"
            options={templateChoices(stepTemplates)}
            onPick={(name) => applyStepTemplate(name, id)}
          />
        )}
        <Field label="Percent complete type">
          <Select
            value={pctType}
            options={percentTypes}
            onChange={(type) => updateActivity(id, percentTypeChange(activity, type), 'Edit percent complete type')}
          />
        </Field>
        <p className="muted">
          With the Physical type, the weighted step progress becomes the % complete of {words.activities} in progress.
          Templates apply to every selected {words.activity}.
        </p>
      </div>
    </section>
  );
}
