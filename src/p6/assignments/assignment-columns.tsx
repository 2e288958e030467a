/*
 * Builds the columns of the assignments grid, joining each assignment with its activity, its
 * assignee and the schedule's lists of choices. Small builders make the columns of like kind, and
 * their changes run through one edit function that commits a change to a single assignment record.
 * Staffing is the exception: it commits reassigning and unstaffing as edits of the whole project.
 * Cells read the schedule passed in, so the columns have to be built again when it changes.
 */
import type { ReactNode } from 'react';
import { formatDay } from '../../basics/dates';
import { counted } from '../../basics/texts';
import { withFields } from '../../basics/unchanged';
import { showActivities } from '../../commands/activities/show-activities';
import { commitField, commitSchedule } from '../../commands/commit-schedule';
import {
  type AssignmentPart,
  currentPrice,
  type RateSource,
  withPriceOverride,
  withRateSource,
  withRateType,
} from '../../core/cost/assignment-costs';
import { linearCurveId } from '../../core/cost/curves';
import { reassignResource, unstaffRole, withDrivesDates } from '../../core/edits/assignments';
import { changeRecord } from '../../core/edits/change-records';
import { formatPrice } from '../../core/fields/display';
import { assigneeOf, byId, findActivity } from '../../core/schedule/lookups';
import type { Assignment } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { ActivityCode } from '../../panes/activity-code';
import { fieldsNamedBy, TickBox } from '../../panes/field-columns';
import { Figure } from '../../panes/figure';
import type { FittedColumn } from '../../panes/fitted-columns';
import { QuantityInput } from '../../panes/quantity-input';
import { labelOfChoice } from '../../ui/controls/choice-lists';
import { type Choice, Select } from '../../ui/controls/choices';
import { PriceInput } from '../resources/price-input';
import { costAccountChoices, curveChoices, rateTypeChoices, roleChoices, staffChoices } from './assignment-choices';
import { openBucketPlanning } from './bucket-planning-dialog';

type Column = FittedColumn<Assignment>;

/** What the rows of the Assignments window show, and what can be changed there. Every change is taken at once. */
export function assignmentColumns(schedule: Schedule): Column[] {
  const { activities, roles = none, curves = none, costAccounts = none } = schedule;
  const activityOf = ({ activityId }: Assignment) => findActivity(activities, activityId);
  // Names the row in titles and edits, such as "RIG on A1000", with a question mark if the
  // activity is not found.
  const nameOf = (assignment: Assignment) =>
    `${assigneeOf(schedule, assignment).code} on ${activityOf(assignment)?.code ?? '?'}`;
  // The change gets the record and project as they are at the commit, not the ones this row was
  // drawn from. It must therefore work from its arguments; only the id and the name come from the
  // row.
  const edit = (
    assignment: Assignment,
    field: string,
    change: (assignment: Assignment, schedule: Schedule) => Assignment,
  ) => {
    const { id } = assignment;
    commitField((project) => changeRecord(project, 'assignments', id, (one) => change(one, project)), field, {
      id,
      name: nameOf(assignment),
    });
  };

  const field = fieldsNamedBy(nameOf);
  // Makes a drop-down column. The same read function gives the selected value and, through the
  // options, the label used as text, so the two cannot differ.
  const choice = <Value extends string | number>({ head, width, read, isOff, ...details }: ChoiceColumn<Value>) => {
    const text = (assignment: Assignment) => labelOfChoice(details.options, read(assignment));
    return field({ head, width, text, holder: 'choice' }, Select<Value>, (assignment) => ({
      isOneOfMany: true,
      value: read(assignment),
      options: details.options,
      isOff: details.isOptionOff?.(assignment),
      disabled: isOff?.(assignment) ?? false,
      onChange: (value) => edit(assignment, details.edit, (one, project) => details.change(one, value, project)),
    }));
  };
  const units = (head: string, width: number, part: AssignmentPart) =>
    field({ head, width, align: 'right' }, QuantityInput, (assignment) => ({
      assignment,
      part,
      onChange: (change) => edit(assignment, 'Assignment', change),
    }));
  // Read-only costs: these columns have no change handler.
  const figure = (head: string, read: (assignment: Assignment) => number): Column => ({
    head,
    width: 116,
    align: 'right',
    cell: (assignment) => <Figure value={read(assignment)} />,
  });
  // The dates are those of the activity, so all assignments on one activity show the same ones.
  const date = (head: string, end: 'start' | 'finish'): Column => {
    const text = (assignment: Assignment) => formatDay(activityOf(assignment)?.[end]);
    return { head, width: 88, text, cell: text };
  };
  return [
    {
      head: 'Activity ID',
      width: 110,
      text: (assignment) => activityOf(assignment)?.code ?? '',
      cell: (assignment) => (
        <button type="button" className="link" onClick={() => showActivities([assignment.activityId])}>
          <ActivityCode id={assignment.activityId} missing="" />
        </button>
      ),
    },
    {
      head: 'Resource ID',
      width: 125,
      // Text of its own, because the cell is a component from which no text can be read directly.
      text: (assignment) => assigneeOf(schedule, assignment).code,
      holder: roles.length > 0 ? 'choice' : 'cell',
      cell: (assignment) => <Staffing schedule={schedule} assignment={assignment} />,
    },
    {
      head: 'Activity Name',
      width: 230,
      cell: (assignment) => activityOf(assignment)?.name,
    },
    choice({
      head: 'Role',
      width: 110,
      options: roleChoices(roles),
      read: ({ roleId }) => roleId ?? '',
      // An assignment with a role and no resource has only the role to say who does the work, so
      // the role cannot be changed here until somebody is staffed.
      isOff: ({ roleId, resourceId }) => !!roleId && resourceId === '',
      edit: 'Assignment role',
      // The dash option has an empty id, which is passed on as null, so no empty id is stored as a
      // role.
      change: (assignment, id) => withFields(assignment, { roleId: id || null }),
    }),
    choice({
      head: 'Curve',
      width: 120,
      options: curveChoices(curves),
      // curveChoices leaves the linear curve out of its named options and offers it under the
      // empty value. Both a missing curve and the linear id must therefore read as empty to match
      // an option.
      read: ({ curveId }) => (curveId === linearCurveId ? '' : (curveId ?? '')),
      edit: 'Assignment curve',
      change: (assignment, id) => withFields(assignment, { curveId: id || null }),
    }),
    choice({
      head: 'Cost Account',
      width: 170,
      options: costAccountChoices(costAccounts),
      read: ({ costAccountId }) => costAccountId ?? '',
      edit: 'Assignment account',
      change: (assignment, id) => withFields(assignment, { costAccountId: id || null }),
    }),
    choice<RateSource>({
      head: 'Rate Source',
      width: 118,
      options: rateSources,
      // An assignment without a rate source counts as priced by its resource.
      read: ({ rateSource }) => rateSource ?? 'resource',
      // Without a role the Role option is off, as there is no role to take a price from. With one,
      // undefined leaves all three options open.
      isOptionOff: ({ roleId }) => (roleId ? undefined : isRole),
      edit: 'Rate source',
      change: (assignment, source, project) => withRateSource(project, assignment, source),
    }),
    choice({
      head: 'Rate Type',
      width: 120,
      options: rateTypeChoices,
      // Price levels count from 1, so a missing rate type shows the first label.
      read: ({ rateType = 1 }) => rateType,
      // An overridden price is typed in by hand, so there is no price level to choose.
      isOff: ({ rateSource }) => rateSource === 'override',
      edit: 'Rate type',
      // Goes through withRateType with the project, rather than setting the field alone as the
      // role and curve columns do.
      change: (assignment, level, project) => withRateType(project, assignment, level),
    }),
    {
      head: 'Price / Unit',
      width: 88,
      text: (assignment) => formatPrice(currentPrice(schedule, assignment)),
      holder: 'field',
      align: 'right',
      // Only an overridden price can be typed, and it shows 0 while none is set. For the other
      // sources the price is plain text, to be changed through the source or the type.
      cell: (assignment) =>
        assignment.rateSource === 'override' ? (
          <PriceInput
            title={`Price / Unit of ${nameOf(assignment)}`}
            value={assignment.priceOverride ?? 0}
            onChange={(price) =>
              edit(assignment, 'Override price', (one, project) => withPriceOverride(project, one, price))
            }
          />
        ) : (
          formatPrice(currentPrice(schedule, assignment))
        ),
    },
    field({ head: 'Drive Activity Dates', title: drivingHint, width: 145, align: 'center' }, TickBox, (assignment) => ({
      value: assignment.drivesDates !== false,
      // Only an explicit false unticks the box above: an assignment that says nothing drives the
      // dates.
      onChange: (drives) => edit(assignment, 'Drive dates', (one) => withDrivesDates(one, drives)),
    })),
    units('Budgeted Units', 120, 'budget'),
    units('Actual Units', 102, 'actual'),
    units('Remaining Units', 132, 'remaining'),
    figure('Budgeted Cost', ({ budgetCost }) => budgetCost),
    figure('Actual Cost', ({ actualCost }) => actualCost),
    date('Start', 'start'),
    date('Finish', 'finish'),
    {
      head: 'Periods',
      title: 'Future period bucket planning',
      width: 92,
      cell: (assignment) => {
        // No buckets and an empty list are treated alike: both show the offer to plan. With three
        // buckets the button shows their count instead. It is disabled once the activity is
        // complete, but the count stays visible.
        const count = assignment.buckets?.length;
        const text = count ? counted(count, 'period') : 'Plan…';
        return (
          <button
            type="button"
            className={count ? 'link' : 'link offer'}
            aria-label={`Periods of ${nameOf(assignment)}: ${text}`}
            disabled={activityOf(assignment)?.status === 'complete'}
            onClick={() => openBucketPlanning(assignment.id)}
          >
            {text}
          </button>
        );
      },
    },
  ];
}

const drivingHint = "Resource-dependent activities: this resource's calendar sets the dates";

/**
 * Describes a drop-down column for the choice builder; Value is the type of its option values, a
 * text or a number.
 */
interface ChoiceColumn<Value> {
  head: string;
  width: number;
  options: readonly Choice<Value>[];
  /**
   * Has to return a value that occurs in the options, since the label is looked up by it.
   */
  read: (assignment: Assignment) => Value;
  /** Whether there is nothing to choose for an assignment. */
  isOff?: (assignment: Assignment) => boolean;
  /** Tells the options that an assignment cannot take. */
  isOptionOff?: (assignment: Assignment) => ((value: Value) => boolean) | undefined;
  /** What the edit is called. */
  edit: string;
  /**
   * Returns the changed assignment; the schedule is the project being committed, for changes that
   * depend on its prices.
   */
  change: (assignment: Assignment, value: Value, schedule: Schedule) => Assignment;
}

const rateSources: readonly Choice<RateSource>[] = [
  ['resource', 'Resource'],
  ['role', 'Role'],
  ['override', 'Override'],
];

const isRole = (source: RateSource) => source === 'role';

/** The very same list each time, so that what is made of it is remembered. */
const none: never[] = [];

/** Who works on an assignment; where a role is assigned, that can be chosen. */
function Staffing({ schedule, assignment }: { schedule: Schedule; assignment: Assignment }): ReactNode {
  const { id, resourceId, roleId } = assignment;
  // An unstaffed assignment matches no resource, so the title says so instead of giving a name.
  const name = byId(schedule.resources).get(resourceId)?.name ?? 'Unstaffed role';
  // Without a role there is nothing to staff, so the assignee's code is plain text.
  if (!roleId) return <span title={name}>{assigneeOf(schedule, assignment).code}</span>;
  // The empty value is the "(unstaffed)" option and takes the resource off; any other value is the
  // id of the resource that takes over.
  return (
    <Select
      isOneOfMany
      title={name}
      value={resourceId}
      options={staffChoices(schedule, assignment)}
      onChange={(chosen) =>
        chosen === ''
          ? commitSchedule((project) => unstaffRole(project, id), 'Unstaff role')
          : commitSchedule((project) => reassignResource(project, id, chosen), 'Staff role')
      }
    />
  );
}
