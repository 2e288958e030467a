/*
 * Lists the standard curves and the project's own beside a form for the chosen one. The dialog
 * holds the id of the choice and looks the curve up again on each render, so the form shows what
 * the last commit left. Adding and deleting move the selection once their commit has gone through,
 * and the form commits each changed field by itself.
 */
import { Plus } from 'lucide-react';
import { commitRecord, commitSchedule } from '../../commands/commit-schedule';
import { scheduleIfConfirmed } from '../../commands/questions';
import { allCurves, standardCurves } from '../../core/cost/curves';
import { addRecord } from '../../core/edits/change-records';
import {
  assignmentsPerCurve,
  copyOfCurve,
  deleteCurve,
  isStandardCurve,
  withCurveValue,
} from '../../core/edits/curves';
import type { ResourceCurve } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { Field, NumberInput, TextInput } from '../../ui/controls/fields';
import { ListWithDetails } from '../../ui/controls/list-with-details';
import { ToolButton } from '../../ui/controls/tool-button';
import { focusToRetype } from '../../ui/focus';
import { useCurrentRecord } from '../../ui/use-current-record';
import { CurveChart } from './curve-chart';

/** Shows the standard curves and maintains the project's own. */
export function ResourceCurvesDialog({ schedule }: { schedule: Schedule }) {
  const { current: chosen, unnamed, select, selectNew } = useCurrentRecord(() => standardCurves[0].id);
  const curves = allCurves(schedule);
  // An id that is not found, as after the curve was deleted, falls back to the first standard
  // curve, so there is one to show and to copy in any case.
  const current = curves.find(({ id }) => id === chosen) ?? standardCurves[0];
  const uses = assignmentsPerCurve(schedule.assignments);

  const add = () => {
    const curve = copyOfCurve(current);
    // The id is selected after the commit has succeeded, since before that no curve in the
    // schedule has it.
    if (commitSchedule((project) => addRecord(project, 'curves', curve), 'Add curve')) selectNew(curve.id);
  };
  const remove = async ({ id, name }: ResourceCurve) => {
    // The project may change while the question is open, so the deletion below works on the
    // project handed to it and not on this render's schedule.
    if (!(await scheduleIfConfirmed(`Delete ${name}? Assignments using it go back to linear.`))) return;
    if (commitSchedule((project) => deleteCurve(project, id), 'Delete curve')) select(standardCurves[0].id);
  };

  // Delete gets no handler while a standard curve is chosen.
  const tools = (
    <>
      <ToolButton icon={Plus} label="Add (copy)" onClick={add} />
      <ToolButton label="Delete" onClick={isStandardCurve(current) ? undefined : () => void remove(current)} />
    </>
  );
  // The key gives each curve a fresh form, so no half-typed text or focus carries over from the
  // one shown before.
  return (
    <P6DialogFrame title="Resource Curves" wide>
      <ListWithDetails
        title="Curves"
        entries={curves.map((curve) => ({
          id: curve.id,
          label: isStandardCurve(curve) ? `${curve.name} (standard)` : curve.name,
          hint: `${uses.get(curve.id) ?? 0} asg.`,
        }))}
        current={current.id}
        onCurrent={select}
        tools={tools}
      >
        <CurveFields key={current.id} curve={current} isNew={current.id === unnamed} />
      </ListWithDetails>
    </P6DialogFrame>
  );
}

interface CurveFieldsProps {
  curve: ResourceCurve;
  /** Its name gets the focus, to be typed. */
  isNew: boolean;
}

function CurveFields({ curve, isNew }: CurveFieldsProps) {
  const isFixed = isStandardCurve(curve);
  // An edit is a function of the curve it is handed, so a new name leaves the points alone and a
  // new point leaves the name alone.
  const change = (edit: (curve: ResourceCurve) => ResourceCurve) => commitRecord('curves', curve, edit, 'Curve');
  // The first standard curve sets how many points there are. A curve with fewer values still gets
  // all the fields, with 0 where it has none. Point 4 is labelled 5 × 4 = 20%.
  return (
    <>
      <Field label="Curve name">
        <TextInput
          ref={isNew ? focusToRetype : undefined}
          disabled={isFixed}
          value={curve.name}
          onChange={(name) => change((edited) => ({ ...edited, name }))}
        />
      </Field>
      <CurveChart curve={curve} />
      <p className="muted">
        Bars: share of the work at each 5% of the duration. Line: cumulative share. Standard curves are read only; copy
        one to change it.
      </p>
      <div className="curve-points">
        {standardCurves[0].values.map((_, point) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a point is its place
          <Field key={point} label={`${5 * point}%`}>
            <NumberInput
              min={0}
              step={0.5}
              disabled={isFixed}
              value={curve.values[point] ?? 0}
              onChange={(value) => change((edited) => withCurveValue(edited, point, value))}
            />
          </Field>
        ))}
      </div>
    </>
  );
}
