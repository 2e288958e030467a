/*
 * Edits one WBS element on three tabs: general fields, weighted milestones and the technique for
 * earned value. The pages keep no copy of the element. They pass the changed fields to onChange,
 * which commits them as one patch under the element's id, and they show the new values when the
 * changed element comes back as a prop. What the pane itself remembers is which new milestone
 * still waits for its name.
 */
import { useState } from 'react';
import { makeId } from '../../basics/ids';
import { changedAt } from '../../basics/lists';
import { clamp } from '../../basics/numbers';
import { commitField } from '../../commands/commit-schedule';
import { earningNode, wbsEarnedFraction } from '../../core/cost/earned-value';
import { changeWbsElement, type WbsPatch } from '../../core/edits/wbs';
import { projectStatusLabels } from '../../core/fields/labels';
import { finishOn, startOn } from '../../core/schedule/day-edges';
import { ownProjectAlone } from '../../core/schedule/project-alone';
import type { Schedule, WbsMilestone, WbsNode } from '../../core/schedule/schedule';
import { fieldColumns } from '../../panes/field-columns';
import { AddButton } from '../../ui/controls/add-button';
import { labelChoices } from '../../ui/controls/choice-lists';
import { type Choice, RadioGroup, Select } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { DateInput, Field, NumberInput, TextInput } from '../../ui/controls/fields';
import { Grid } from '../../ui/controls/grid';
import { DetailTabs } from '../../ui/controls/tabs';
import { focusToRetype } from '../../ui/focus';
import './wbs.css';

interface WbsDetailsProps {
  schedule: Schedule;
  element: WbsNode;
}

/** What the list of WBS elements has no room for. */
export function WbsDetailsPane({ schedule, element }: WbsDetailsProps) {
  const { id, code } = element;
  const change = (fields: WbsPatch) =>
    void commitField((project) => changeWbsElement(project, id, fields), 'WBS details', { id, name: code });
  return (
    <DetailTabs
      tabs={[
        ['General', <GeneralPage key="general" schedule={schedule} element={element} onChange={change} />],
        ['WBS Milestones', <MilestonePage key="milestones" element={element} onChange={change} />],
        ['Earned Value', <EarnedValuePage key="ev" schedule={schedule} element={element} onChange={change} />],
      ]}
    />
  );
}

interface PageProps {
  element: WbsNode;
  onChange: (fields: WbsPatch) => void;
}

/**
 * Made once when the module loads, since the labels do not depend on the schedule.
 */
const statuses = labelChoices(projectStatusLabels);

function GeneralPage({ schedule, element, onChange }: PageProps & { schedule: Schedule }) {
  // These fields may be absent from an element; it then shows as active and with empty dates, and
  // nothing is written until the user changes one.
  const { id, code, name, status = 'active', anticipatedStart = null, anticipatedFinish = null } = element;
  // Picked days are turned into moments by startOn and finishOn against this project, not against
  // the whole schedule. A cleared date arrives as null, and the && below passes that null on
  // unconverted, which clears the field.
  const project = ownProjectAlone(schedule, { wbsId: id });
  return (
    <div className="wbs-fields">
      <Field label="WBS Code">
        <TextInput value={code} onChange={(typed) => onChange({ code: typed })} />
      </Field>
      <Field label="WBS Name">
        <TextInput value={name} onChange={(typed) => onChange({ name: typed })} />
      </Field>
      <Field label="Status">
        <Select value={status} options={statuses} onChange={(chosen) => onChange({ status: chosen })} />
      </Field>
      <Field label="Anticipated Start">
        <DateInput
          title="Anticipated Start"
          value={anticipatedStart}
          onChange={(day) => onChange({ anticipatedStart: day && startOn(project, day) })}
        />
      </Field>
      <Field label="Anticipated Finish">
        <DateInput
          title="Anticipated Finish"
          value={anticipatedFinish}
          onChange={(day) => onChange({ anticipatedFinish: day && finishOn(project, day) })}
        />
      </Field>
    </div>
  );
}

/**
 * An element without milestones gets an empty list here, so adding, changing and removing need no
 * special case. Each of them hands over a complete new list, because the patch replaces the
 * milestones as a whole.
 */
function MilestonePage({ element: { milestones = [] }, onChange }: PageProps) {
  /** A new milestone whose name waits to be typed. */
  const [unnamed, setUnnamed] = useState<string | null>(null);
  // The row is found by its place in the list, counted from 0, and the milestone itself is
  // ignored. Ticking Done in the second row sends { done: true } with place 1, and the other rows
  // stay as they are.
  const change = (_: WbsMilestone, fields: Partial<WbsMilestone>, place: number) =>
    onChange({ milestones: changedAt(milestones, place, fields) });
  const add = () => {
    // The number in the name is just a proposal, "Milestone 3" after two others. Rows are told
    // apart by id, so equal names do no harm to the grid.
    const milestone = { id: makeId('wms'), name: `Milestone ${milestones.length + 1}`, weight: 1, done: false };
    onChange({ milestones: [...milestones, milestone] });
    // The new row is recognised by this id when it is drawn, and its name field then gets the
    // focus to be typed over.
    setUnnamed(milestone.id);
  };
  const { check, field, text } = fieldColumns(change, 'name');
  const columns = [
    check('Done', 'done', 56, ({ name }) => ({ title: `${name} done` })),
    text('WBS Milestone', 'name', undefined, ({ id }) => ({
      ref: id === unnamed ? focusToRetype : undefined,
      // Leaving the field ends the naming, so the row no longer asks for the focus when it is
      // drawn again.
      onBlur: () => setUnnamed(null),
    })),
    field({ head: 'Weight', width: 80, align: 'right' }, NumberInput, (milestone, place) => ({
      min: 0,
      value: milestone.weight,
      // A typed -2 is stored as 0. The limit is applied here as well as in min, so that no
      // negative weight reaches the sum of weights.
      onChange: (weight) => change(milestone, { weight: Math.max(0, weight) }, place),
    })),
  ];
  return (
    <>
      <Grid
        label="WBS Milestones"
        columns={columns}
        rows={milestones}
        keyOf={({ id }) => id}
        onRemove={(_, place) => onChange({ milestones: milestones.toSpliced(place, 1) })}
        removeLabel={({ name }) => `Remove ${name}`}
        empty={noneYet('milestones', 'Add the steps that this element is done in.')}
        height={122}
      />
      <AddButton
        label="Add"
        hint="Used when the Earned Value technique is WBS Milestones percent complete: done weight ÷ total weight."
        onClick={add}
      />
    </>
  );
}

/**
 * An element may lack a technique, but a choice must name one, so undefined is taken out of the
 * type.
 */
type Technique = NonNullable<WbsNode['evTechnique']>;

/**
 * The first part of each pair is the value stored in the element, the second the text shown. The
 * type rejects an unknown value but does not notice a technique that is left out of the list.
 */
const techniques: readonly Choice<Technique>[] = [
  ['activity-pct', 'Activity percent complete'],
  ['0-100', '0 / 100 percent complete'],
  ['50-50', '50 / 50 percent complete'],
  ['custom', 'Custom percent complete'],
  ['wbs-milestones', 'WBS milestones percent complete'],
];

/**
 * What is shown may come from an element above, while a change is written to this element.
 * Choosing a technique therefore gives it one of its own and leaves the one above untouched.
 */
function EarnedValuePage({ schedule, element, onChange }: PageProps & { schedule: Schedule }) {
  const { id } = element;
  // Without a technique of its own, an element earns by that of the nearest one above it.
  const { evTechnique = 'activity-pct', evCustomStartPct = 50 } = earningNode(schedule.wbs, id) ?? element;
  // The technique is sent together with the percentage because it may be inherited. The percentage
  // alone would leave the element without a technique of its own, still earning by the one above.
  // A typed 120 is stored as 100.
  const startPercent = (
    <>
      – earned at start
      <NumberInput
        title="Percent earned at start"
        min={0}
        max={100}
        value={evCustomStartPct}
        onChange={(typed) => onChange({ evTechnique, evCustomStartPct: clamp(typed, 0, 100) })}
      />
      %
    </>
  );
  // The start percentage appears beside the custom choice just while that choice is in force. The
  // earned fraction is shown with one decimal: 0.375 becomes 37.5%.
  return (
    <>
      <RadioGroup
        label="Technique for computing performance percent complete"
        value={evTechnique}
        options={techniques}
        onChange={(technique) => onChange({ evTechnique: technique })}
        beside={(technique) => technique === 'custom' && evTechnique === 'custom' && startPercent}
      />
      <p>
        Performance % Complete: <b>{(wbsEarnedFraction(schedule, id) * 100).toFixed(1)}%</b>
      </p>
    </>
  );
}
