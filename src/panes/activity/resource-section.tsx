/*
 * Shows the assignments of one activity in a grid, with quantities to edit and the budget cost,
 * and below it a list to pick a further resource from. Edited quantities and newly picked
 * resources both go to the store through upsertAssignment, and removals through deleteAssignment.
 * Where the schedule has no resources, NoResources stands in the place of the list.
 */
import { useMemo } from 'react';
import { codeAndName } from '../../basics/texts';
import type { Time } from '../../basics/time';
import { type AssignmentPart, pricingTime } from '../../core/cost/assignment-costs';
import { priceAt } from '../../core/cost/rates';
import { joining } from '../../core/edits/assigning';
import { formatNumber } from '../../core/fields/display';
import { assigneeOf, byId } from '../../core/schedule/lookups';
import type { Assignment, Resource } from '../../core/schedule/resources';
import { projectStore } from '../../state/project-store';
import type { Choice } from '../../ui/controls/choices';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { PickList } from '../../ui/controls/pick-list';
import { fieldsNamedBy } from '../field-columns';
import { Figure } from '../figure';
import { NoResources } from '../no-resources';
import { QuantityInput } from '../quantity-input';
import type { SectionProps } from './section';

/**
 * Each pair becomes one quantity column of the grid, in this order: first the part of the
 * assignment that it edits, then its heading.
 */
const parts: readonly (readonly [AssignmentPart, string])[] = [
  ['budget', 'Budget'],
  ['actual', 'Actual'],
  ['remaining', 'Remain'],
];

/** Everybody who can be assigned, at the price of a time. */
function resourceChoices(resources: readonly Resource[], time: Time): Choice<string>[] {
  return resources.map((resource) => {
    const { id, unit } = resource;
    // The id is what a pick hands back, and the resource is looked up by it; the text with the
    // price per unit is only for reading.
    return [id, `${codeAndName(resource)} (${formatNumber(priceAt(resource, time))}/${unit})`];
  });
}

/** Who works on an activity, how much and for what. */
export function ResourceSection({ schedule, activity }: SectionProps) {
  const { assignments, resources } = schedule;
  const own = useMemo(
    () => assignments.filter(({ activityId }) => activityId === activity.id),
    [assignments, activity.id],
  );
  // A resource may have different prices at different times, so the choices show the one that
  // holds when this activity is priced.
  const time = pricingTime(schedule, activity);
  const choices = useMemo(() => resourceChoices(resources, time), [resources, time]);
  const { upsertAssignment, deleteAssignment } = projectStore.getState();
  // The fields of a row and its removal button take their names from this one function, so they
  // speak of the same assignee.
  const nameOf = (assignment: Assignment) => assigneeOf(schedule, assignment).code;
  const field = fieldsNamedBy(nameOf);
  const quantityColumn = ([part, head]: (typeof parts)[number]) =>
    field({ head, align: 'right' }, QuantityInput, (assignment) => ({
      assignment,
      part,
      // What arrives is a function and not a number: it makes the new assignment from the one in
      // the row and the schedule, and the result is stored.
      onChange: (change) => upsertAssignment(change(assignment, schedule)),
    }));
  const columns: GridColumn<Assignment>[] = [
    { head: 'Resource', cell: (assignment) => <Assignee {...assigneeOf(schedule, assignment)} /> },
    ...parts.map(quantityColumn),
    { head: 'Budget cost', align: 'right', cell: ({ budgetCost }) => <Figure value={budgetCost} /> },
  ];
  return (
    <section className="details-resources">
      <h3>Resources and cost</h3>
      {own.length + resources.length > 0 && (
        <Grid
          label="Assignments"
          columns={columns}
          rows={own}
          keyOf={({ id }) => id}
          onRemove={({ id }) => deleteAssignment(id)}
          removeLabel={(assignment) => `Remove ${nameOf(assignment)}`}
          empty={noneYet('assigned resources', 'Choose one below.')}
        />
      )}
      {resources.length > 0 ? (
        <PickList
          prompt="+ Assign resource…"
          options={choices}
          onPick={(id) => upsertAssignment(joining(schedule, activity, { resource: byId(resources).get(id)! }))}
        />
      ) : (
        <NoResources />
      )}
    </section>
  );
}

/**
 * The name follows the code only where it differs, so a resource with "Crane" as both code and
 * name is not written twice.
 */
function Assignee({ code, name }: { code: string; name: string }) {
  return (
    <span title={name}>
      {code} {name !== code && <span className="muted">{name}</span>}
    </span>
  );
}
