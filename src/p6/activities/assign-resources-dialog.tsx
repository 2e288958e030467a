/*
 * Offers the project's resources in the shared WorkAssigner dialog, which picks one and commits
 * the assignment. The list depends on the first activity of the selection, while the edit itself,
 * assignResource, receives the whole selection from WorkAssigner.
 */
import { useState } from 'react';
import { assignResource } from '../../core/edits/assigning';
import { resourceTypeLabels } from '../../core/fields/labels';
import { distinctResources } from '../../core/merged-projects/same-resource';
import { findActivity } from '../../core/schedule/lookups';
import type { Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { codeColumn, type FittedColumn } from '../../panes/fitted-columns';
import { selectedInTableOrder } from '../../state/table-rows';
import { noneYet } from '../../ui/controls/empty-list';
import { WorkAssigner } from './work-assigner';

/**
 * WorkAssigner supplies priceOf, since the price depends on when the selected activities begin.
 */
const columns = (priceOf: (resource: Resource) => string): FittedColumn<Resource>[] => [
  codeColumn('Resource ID', 140),
  { head: 'Resource Name', cell: ({ name }) => name },
  { head: 'Type', width: 80, cell: ({ type }) => resourceTypeLabels[type] },
  {
    head: 'Price / Unit',
    width: 116,
    align: 'right',
    // The price may be a pair: if priceOf gives "10 to 12" and the unit is h, the cell reads "10
    // to 12/h".
    cell: (resource) => `${priceOf(resource)}/${resource.unit}`,
  },
];

/** Puts one resource to work on all selected activities. */
export function AssignResourcesDialog({ schedule }: { schedule: Schedule }) {
  // Read once when the dialog mounts, so the list stays tied to the same activity while it is
  // open.
  const [[first]] = useState(selectedInTableOrder);
  return (
    <WorkAssigner
      schedule={schedule}
      noun="Resources"
      assignees={distinctResources(schedule, findActivity(schedule.activities, first ?? ''))}
      columns={columns}
      assign={assignResource}
      nameOf={({ code }) => code}
      empty={noneYet('resources', 'Add them in the Resources window (Directory bar).')}
    />
  );
}
