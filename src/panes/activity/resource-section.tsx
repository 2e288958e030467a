import { useMemo } from 'react';
import { roundTo } from '../../basics/numbers';
import { remembered } from '../../basics/remembered';
import { type AssignmentPart, newAssignment, withQuantity } from '../../core/cost/assignment-costs';
import { formatCompact } from '../../core/reports/charts';
import { assigneeOf, byId } from '../../core/schedule/lookups';
import type { Assignment, Resource } from '../../core/schedule/resources';
import { projectStore } from '../../state/project-store';
import type { Choice } from '../../ui/controls/choices';
import { NumberInput } from '../../ui/controls/fields';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { PickList } from '../../ui/controls/pick-list';
import type { SectionProps } from './section';

const parts: readonly (readonly [AssignmentPart, string])[] = [
  ['budget', 'Budget'],
  ['actual', 'Actual'],
  ['remaining', 'Remain'],
];

const resourceChoices = remembered((resources: readonly Resource[]): Choice<string>[] =>
  resources.map(({ id, code, name, pricePerUnit, unit }) => [id, `${code} – ${name} (${pricePerUnit}/${unit})`]),
);

/** Who works on an activity, how much and for what. */
export function ResourceSection({ schedule, activity }: SectionProps) {
  const { assignments, resources } = schedule;
  const own = useMemo(
    () => assignments.filter(({ activityId }) => activityId === activity.id),
    [assignments, activity.id],
  );
  const { upsertAssignment, deleteAssignment } = projectStore.getState();
  const nameOf = (assignment: Assignment) => assigneeOf(schedule, assignment).code;
  const quantityColumn = ([part, head]: (typeof parts)[number]): GridColumn<Assignment> => ({
    head,
    align: 'right',
    cell: (assignment) => (
      <NumberInput
        min={0}
        title={`${head} of ${nameOf(assignment)}`}
        value={roundTo(assignment[`${part}Qty`], 2)}
        onChange={(quantity) => upsertAssignment(withQuantity(schedule, assignment, part, Math.max(0, quantity)))}
      />
    ),
  });
  const columns: GridColumn<Assignment>[] = [
    { head: 'Resource', cell: (assignment) => <Assignee {...assigneeOf(schedule, assignment)} /> },
    ...parts.map(quantityColumn),
    { head: 'Budget cost', align: 'right', cell: ({ budgetCost }) => formatCompact(budgetCost) },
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
          empty="No resources assigned."
        />
      )}
      {resources.length > 0 ? (
        <PickList
          prompt="+ Assign resource…"
          options={resourceChoices(resources)}
          onPick={(id) => upsertAssignment(newAssignment(schedule, activity, byId(resources).get(id)!))}
        />
      ) : (
        <p className="muted">No resources in this schedule. Import a P6 or MS Project file that has them.</p>
      )}
    </section>
  );
}

function Assignee({ code, name }: { code: string; name: string }) {
  return (
    <span title={name}>
      {code} {name !== code && <span className="muted">{name}</span>}
    </span>
  );
}
