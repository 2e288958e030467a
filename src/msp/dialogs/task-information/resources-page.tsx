/*
 * Edits who works on a task as table rows in the form. Each row shares its id with an assignment
 * of the schedule, if there is one, and the cost and the role name are read from there. Only the
 * resource and the units are edited; they go back up through `change`.
 */
import { changedAt } from '../../../basics/lists';
import { offeredResources } from '../../../core/merged-projects/same-resource';
import { byId } from '../../../core/schedule/lookups';
import { newResourceRow, type ResourceRow, withRowResource } from '../../../core/tasks/information/resource-rows';
import { formatCurrency } from '../../../core/tasks/sheet/cell-texts';
import { fieldColumns } from '../../../panes/field-columns';
import { choicesByName } from '../../../ui/controls/choice-lists';
import { Select } from '../../../ui/controls/choices';
import { noneYet } from '../../../ui/controls/empty-list';
import type { GridColumn } from '../../../ui/controls/grid';
import { RowTable } from '../row-table';
import type { PageProps } from './page';

export function ResourcesPage({ schedule, task, form, change }: PageProps) {
  const rows = form.resources;
  // A row without an assignment finds nothing here, and then has a plain dash for no resource and
  // a cost of zero.
  const assignments = byId(schedule.assignments);
  const edit = (place: number, fields: Partial<ResourceRow>) => change({ resources: changedAt(rows, place, fields) });
  /** What stands for no resource: the role that has nobody yet. */
  const noneFor = ({ id }: ResourceRow) => {
    // With a role named Welder the empty choice reads '— (Welder)'. A schedule without roles, or
    // an assignment without one, leads to the plain dash.
    const role = byId(schedule.roles ?? []).get(assignments.get(id)?.roleId ?? '');
    return role ? `— (${role.name})` : '—';
  };
  // Comes from the schedule and not from the form, so it stays the same while units are typed. An
  // actual cost of 200 with 300 remaining shows 500.
  const costOf = ({ id }: ResourceRow) => {
    const { actualCost = 0, remainingCost = 0 } = assignments.get(id) ?? {};
    return formatCurrency(actualCost + remainingCost, '');
  };
  const { field, text } = fieldColumns<ResourceRow>((_, fields, place) => edit(place, fields));
  const columns: GridColumn<ResourceRow>[] = [
    field({ head: 'Resource Name', width: 220 }, Select<string>, (row, place) => ({
      isOneOfMany: true,
      value: row.resourceId,
      options: choicesByName(offeredResources(schedule, task, [row.resourceId]), noneFor(row)),
      // The new resource goes through `withRowResource`, which is given the row as it stands and
      // supplies the fields to change.
      onChange: (resourceId) => edit(place, withRowResource(schedule, row, resourceId)),
    })),
    text('Units', 'units', 110),
    { head: 'Cost', width: 110, align: 'right', cell: costOf },
  ];
  // While the schedule has no resources, `newRow` is undefined and the add button gets no click
  // handler; the text of the empty table then tells where resources come from.
  return (
    <RowTable
      label="Resources"
      columns={columns}
      rows={rows}
      onChange={(resources) => change({ resources })}
      addLabel="Add resource"
      newRow={schedule.resources.length > 0 ? newResourceRow : undefined}
      empty={
        schedule.resources.length > 0
          ? noneYet('resources on this task', 'Press Add resource for the first one.')
          : noneYet('resources', 'Names typed into the Resource Names column of the sheet become some.')
      }
    />
  );
}
