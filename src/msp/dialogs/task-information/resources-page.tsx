import { byId } from '../../../core/schedule/lookups';
import { newResourceRow, type ResourceRow } from '../../../core/tasks/information/resource-rows';
import { formatCurrency } from '../../../core/tasks/sheet/cell-texts';
import { AddButton } from '../../../ui/controls/add-button';
import { choicesByName } from '../../../ui/controls/choice-lists';
import { Select } from '../../../ui/controls/choices';
import { TextInput } from '../../../ui/controls/fields';
import { Grid, type GridColumn } from '../../../ui/controls/grid';
import type { PageProps } from './page';

export function ResourcesPage({ schedule, form, change }: PageProps) {
  const rows = form.resources;
  const resources = byId(schedule.resources);
  const assignments = byId(schedule.assignments);
  const edit = (row: ResourceRow, fields: Partial<ResourceRow>) =>
    change({ resources: rows.map((one) => (one === row ? { ...row, ...fields } : one)) });
  /** What stands for no resource: the role that has nobody yet. */
  const noneFor = ({ id }: ResourceRow) => {
    const role = byId(schedule.roles ?? []).get(assignments.get(id)?.roleId ?? '');
    return role ? `— (${role.name})` : '—';
  };
  const costOf = ({ id }: ResourceRow) => {
    const { actualCost = 0, remainingCost = 0 } = assignments.get(id) ?? {};
    return formatCurrency(actualCost + remainingCost, '');
  };
  const columns: GridColumn<ResourceRow>[] = [
    {
      head: 'Resource Name',
      width: 220,
      cell: (row) => (
        <Select
          title="Resource Name"
          isOneOfMany
          value={row.resourceId}
          options={choicesByName(schedule.resources, noneFor(row))}
          onChange={(resourceId) => edit(row, { resourceId })}
        />
      ),
    },
    {
      head: 'Units',
      width: 80,
      cell: (row) => (
        <TextInput
          title="Units"
          value={row.units}
          disabled={resources.get(row.resourceId)?.type === 'material'}
          onChange={(units) => edit(row, { units })}
        />
      ),
    },
    { head: 'Cost', width: 110, align: 'right', cell: costOf },
  ];
  const canAdd = schedule.resources.length > 0;
  return (
    <>
      <Grid
        label="Resources"
        columns={columns}
        rows={rows}
        keyOf={({ id }) => id}
        onRemove={(row) => change({ resources: rows.filter((one) => one !== row) })}
        removeLabel="Remove"
        empty="Nobody works on this task."
      />
      <AddButton
        label="Add resource"
        onClick={canAdd ? () => change({ resources: [...rows, newResourceRow()] }) : undefined}
      />
    </>
  );
}
