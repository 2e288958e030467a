/*
 * Lets a planner type the remaining units of one assignment period by period and stores them in
 * the schedule as buckets. The assignment's id waits in a module variable, because the call that
 * opens the dialog passes only the dialog's name, and the dialog copies it when it first renders.
 * The plan and its periods are worked out once at opening. What is typed lives in a list of units
 * that runs parallel to the periods, and nothing reaches the schedule until OK commits it.
 */
import { useState } from 'react';
import { formatDay } from '../../basics/dates';
import { roundTo, sum } from '../../basics/numbers';
import { wallClockNow } from '../../basics/time';
import { commitSchedule } from '../../commands/commit-schedule';
import { futurePeriods, plannedByPeriod, presentPlan, spreadEvenly } from '../../core/cost/bucket-periods';
import { setAssignmentBuckets } from '../../core/cost/period-plan';
import { formatNumber } from '../../core/fields/display';
import type { Activity } from '../../core/schedule/activity';
import { byId, findActivity } from '../../core/schedule/lookups';
import type { Assignment } from '../../core/schedule/resources';
import type { FinancialPeriod, Schedule } from '../../core/schedule/schedule';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideAnswers, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { fieldsNamedBy } from '../../panes/field-columns';
import { UnitsInput } from '../../panes/units-input';
import { closeP6Dialog, p6UiStore } from '../../state/p6-ui-store';
import { Grid, type GridColumn } from '../../ui/controls/grid';

/** The assignment that the dialog is to plan. */
let bucketPlanningAssignmentId: string | null = null;

/**
 * The id must be set before the dialog opens, since the dialog reads it on its first render only.
 */
export function openBucketPlanning(assignmentId: string): void {
  bucketPlanningAssignmentId = assignmentId;
  p6UiStore.getState().open('buckets');
}

/** Says how much of an assignment's remaining units falls into each period to come. */
export function BucketPlanningDialog({ schedule }: { schedule: Schedule }) {
  // State keeps the id of the first render, so a later change of the variable does not switch a
  // dialog that is already showing.
  const [id] = useState(bucketPlanningAssignmentId);
  const assignment = byId(schedule.assignments).get(id ?? '');
  const activity = assignment && findActivity(schedule.activities, assignment.activityId);
  return activity && <BucketPlan schedule={schedule} assignment={assignment} activity={activity} />;
}

interface BucketPlanProps {
  schedule: Schedule;
  assignment: Assignment;
  activity: Activity;
}

/** More periods than these scroll in a frame of their own. */
const mostInFull = 12;

function BucketPlan({ schedule, assignment, activity }: BucketPlanProps) {
  // The initialisers run once, so a schedule that changes while the dialog is open does not move
  // the rows away from the units typed for them. The periods are derived from this plan and so
  // come after it.
  const [planned] = useState(() => presentPlan(schedule, activity, assignment, wallClockNow()));
  const [periods] = useState(() => futurePeriods(schedule, activity, wallClockNow(), planned));
  // `units[n]` belongs to `periods[n]`; whatever sets the units must keep that order and length.
  const [units, setUnits] = useState(() => plannedByPeriod(planned, periods));
  const resource = byId(schedule.resources).get(assignment.resourceId);

  const save = () => {
    // Compares with the unrounded units of the opening. A planned 33.333 shows as 33.33 but still
    // counts as untouched, so OK without an edit closes the dialog and commits nothing.
    const isAsPlanned = plannedByPeriod(planned, periods).every((before, place) => before === units[place]);
    if (isAsPlanned) return closeP6Dialog();
    const buckets = periods.map(({ start, finish }, place) => ({ start, finish, qty: units[place] }));
    const plan = (project: Schedule) => setAssignmentBuckets(project, assignment.id, buckets);
    // When the commit does not go through, the dialog stays open with the units as typed.
    if (commitSchedule(plan, `Bucket planning ${activity.code}`)) closeP6Dialog();
  };
  const foot = (
    <>
      <SideAnswers label="OK" onClick={save} />
      <SideGap />
      <SideButton
        label="Spread evenly"
        onClick={() => setUnits(spreadEvenly(schedule, activity, assignment, periods))}
      />
      <SideButton label="Clear" onClick={() => setUnits(periods.map(() => 0))} />
    </>
  );
  const columns: GridColumn<FinancialPeriod>[] = [
    { head: 'Period', cell: ({ name }) => name },
    { head: 'From', width: 110, cell: ({ start }) => formatDay(start) },
    field({ head: 'Remaining Units', width: 150, align: 'right' }, UnitsInput, (_, place) => ({
      placeholder: '0',
      value: roundTo(units[place], 2),
      // `with` copies the list and replaces one place, so React sees a new array and the list from
      // the opening stays as it was for the comparison in `save`.
      onChange: (typed) => setUnits(units.with(place, typed)),
    })),
  ];
  const remaining = `${formatNumber(assignment.remainingQty)} ${resource?.unit ?? ''}`.trim();
  return (
    <P6DialogFrame
      title={`Future Period Bucket Planning – ${activity.code} / ${resource?.code ?? 'role'}`}
      help="bucket-planning"
      foot={foot}
    >
      <p>
        {activity.name}. Remaining units now {remaining}; entered {formatNumber(sum(units))}. On OK the remaining units
        become the total entered and usage follows these periods instead of the curve.
      </p>
      <Grid
        label="Periods"
        columns={columns}
        rows={periods}
        keyOf={({ id }) => id}
        {...(periods.length > mostInFull && { isLong: true, height: 380 })}
      />
      <p className="muted">With nothing entered, the units stay as they are and follow the curve again.</p>
    </P6DialogFrame>
  );
}

/**
 * Declared below its use, which works because `BucketPlan` reads it only when it renders, after
 * the module has been evaluated.
 */
const field = fieldsNamedBy(({ name }: FinancialPeriod) => name);
