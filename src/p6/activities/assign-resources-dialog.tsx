import { assignResource } from '../../core/edits/assigning';
import { resourceTypeLabels } from '../../core/fields/labels';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { codeColumn, type FittedColumn } from '../../panes/fitted-columns';
import { noneYet } from '../../ui/controls/empty-list';
import { WorkAssigner } from './work-assigner';

const columns = (priceOf: (resource: Resource) => string): FittedColumn<Resource>[] => [
  codeColumn('Resource ID', 140),
  { head: 'Resource Name', cell: ({ name }) => name },
  { head: 'Type', width: 80, cell: ({ type }) => resourceTypeLabels[type] },
  {
    head: 'Price / Unit',
    width: 116,
    align: 'right',
    cell: (resource) => `${priceOf(resource)}/${resource.unit}`,
  },
];

/** Puts one resource to work on all selected activities. */
export function AssignResourcesDialog({ schedule }: { schedule: Schedule }) {
  return (
    <WorkAssigner
      schedule={schedule}
      noun="Resources"
      assignees={schedule.resources}
      columns={columns}
      assign={assignResource}
      nameOf={({ code }) => code}
      empty={noneYet('resources', 'Add them in the Resources window (Directory bar).')}
    />
  );
}
