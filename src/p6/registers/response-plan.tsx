/*
 * Shows the steps planned against one risk in an editable grid, with a summary of the risk above
 * and the total cost and number of finished steps below. The dialog keeps no copy of the plan: it
 * draws the risk it is given, and each edit is written as a change of that risk's row in the
 * schedule. Its only own state is the id of the step just added, which the column definitions use
 * to put the focus into that step's text.
 */
import { useState } from 'react';
import { makeId } from '../../basics/ids';
import { counted } from '../../basics/texts';
import { hourMs, type Time } from '../../basics/time';
import { commitField, commitSchedule } from '../../commands/commit-schedule';
import {
  addResponseStep,
  changeRegisterRow,
  changeResponseStep,
  removeResponseStep,
  responseTotals,
} from '../../core/edits/registers';
import { formatNumber } from '../../core/fields/display';
import { registerRowName } from '../../core/schedule/registers';
import type { RegisterRow, ResponseStep, Schedule } from '../../core/schedule/schedule';
import { AmountInput } from '../../panes/amount-input';
import { DisplayListHead } from '../../panes/dialog/display-list-head';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { fieldColumns } from '../../panes/field-columns';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { labelChoices } from '../../ui/controls/choice-lists';
import { noneYet } from '../../ui/controls/empty-list';
import { DateInput } from '../../ui/controls/fields';
import { Grid } from '../../ui/controls/grid';
import { focusToRetype } from '../../ui/focus';

/** The dialog with what is to be done against a risk, and what that costs. */
export function ResponsePlan({ risk }: { risk: RegisterRow }) {
  // A risk without a plan yet counts as one with no steps, so the totals and the grid need no
  // special case.
  const { id, values, responsePlan = [] } = risk;
  /** A new step whose text waits to be typed. */
  const [unnamed, setUnnamed] = useState<string | null>(null);
  // A value that is missing or holds only blanks is shown as a dash.
  const said = (column: string) => values[column]?.trim() || '–';
  const { cost, done } = responseTotals(responsePlan);
  const add = () => {
    const stepId = makeId('rp');
    // The step is added to the row found by id in the schedule passed in, not to the risk this
    // render was given, so the change does not depend on a possibly older copy.
    const change = (schedule: Schedule) =>
      changeRegisterRow(schedule, 'risks', id, (one) => addResponseStep(one, stepId));
    // The new step is marked for typing only when the commit succeeds; otherwise there would be no
    // row with that id.
    if (commitSchedule(change, 'Add response step')) setUnnamed(stepId);
  };
  const remove = (step: ResponseStep) =>
    commitSchedule(
      (schedule) => changeRegisterRow(schedule, 'risks', id, (one) => removeResponseStep(one, step.id)),
      'Remove response step',
    );
  const foot = (
    <>
      <SideButton label="Close" primary onClick={closeP6Dialog} />
      <SideGap />
      <SideButton label="Add Step" onClick={add} />
    </>
  );
  const name = registerRowName('risks', risk) || 'Untitled';
  return (
    <P6DialogFrame title={`Risk – ${name}`} width={980} help="risks" foot={foot}>
      <p className="muted">
        Probability {said('Probability')}, schedule impact {said('Impact (Schedule)')}, cost impact{' '}
        {said('Impact (Cost)')}. Response: {said('Response')}.
      </p>
      <div>
        <DisplayListHead>Response Plan</DisplayListHead>
        <Grid
          label="Response Plan"
          columns={stepColumns(risk, unnamed)}
          rows={responsePlan}
          keyOf={(step) => step.id}
          onRemove={remove}
          removeLabel="Remove step"
          empty={noneYet('response steps', 'Press Add Step for the first one.')}
          height={260}
        />
      </div>
      <p>
        Response cost: {formatNumber(cost)} ({done} of {counted(responsePlan.length, 'step')} done)
      </p>
    </P6DialogFrame>
  );
}

function stepColumns(risk: RegisterRow, unnamed: string | null) {
  // The id of an edit joins the names of the changed fields with the step, so a new cost gives
  // 'cost' followed by the step's id. Edits of another field or another step thus get a different
  // id.
  const edit = (step: ResponseStep, fields: Partial<ResponseStep>) =>
    commitField(
      (schedule) => changeRegisterRow(schedule, 'risks', risk.id, (one) => changeResponseStep(one, step.id, fields)),
      'Response plan',
      { id: `${Object.keys(fields)} ${step.id}`, name: registerRowName('risks', risk) },
    );
  const { choice, field, text } = fieldColumns(edit, 'step');
  // Builds the start and the finish column alike; they differ in the field they write and in the
  // hour put onto the chosen day, 8 for a start and 17 for a finish.
  const day = (head: string, end: 'start' | 'finish', hour: number) =>
    field({ head, width: 122 }, DateInput, (step) => ({
      value: step[end],
      onChange: (day) => edit(step, { [end]: atHour(day, hour) }),
    }));
  return [
    text('Step', 'step', undefined, ({ id }) => ({ ref: id === unnamed ? focusToRetype : undefined })),
    text('Owner', 'owner', 104),
    day('Start', 'start', 8),
    day('Finish', 'finish', 17),
    field({ head: 'Cost', width: 96, align: 'right' }, AmountInput, (step) => ({
      value: step.cost,
      // A negative cost is stored as 0, so a typed -50 cannot lower the response cost of the plan.
      onChange: (cost) => edit(step, { cost: Math.max(0, cost) }),
    })),
    choice('Status', 'status', statusChoices, 116),
  ];
}

const statusChoices = labelChoices({
  proposed: 'Proposed',
  sanctioned: 'Sanctioned',
  rejected: 'Rejected',
  done: 'Done',
});

/**
 * Adds the hour to the time given, so the result is 8:00 or 17:00 only if that time is the start
 * of a day. An emptied date stays null instead of turning into a time.
 */
function atHour(day: Time | null, hour: number): Time | null {
  return day === null ? null : day + hour * hourMs;
}
