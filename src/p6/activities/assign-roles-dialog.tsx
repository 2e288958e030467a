/*
 * Offers the project's roles in the shared WorkAssigner dialog, which commits assignRole for the
 * chosen one on the selected activities.
 */
import { resourcesWithRole } from '../../core/cost/rates';
import { assignRole } from '../../core/edits/assigning';
import { distinctResources } from '../../core/merged-projects/same-resource';
import type { Role } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { codeColumn, type FittedColumn } from '../../panes/fitted-columns';
import { noneYet } from '../../ui/controls/empty-list';
import { WorkAssigner } from './work-assigner';

/**
 * One shared list, so that a schedule without roles passes the same array on every render.
 */
const noRoles: readonly Role[] = [];

/** Plans one role on each selected activity, to be staffed later. */
export function AssignRolesDialog({ schedule }: { schedule: Schedule }) {
  // Built inside the component because the last column counts resources of the current schedule.
  const columns = (priceOf: (role: Role) => string): FittedColumn<Role>[] => [
    codeColumn('Role ID', 130),
    { head: 'Role Name', cell: ({ name }) => name },
    { head: 'Price / Unit', width: 104, align: 'right', cell: priceOf },
    {
      head: 'Resources',
      width: 90,
      align: 'right',
      // Counted per cell, over distinct resources and without naming an activity, so the number
      // does not depend on the selection.
      cell: ({ id }) => resourcesWithRole(distinctResources(schedule), id).length,
    },
  ];
  return (
    <WorkAssigner
      schedule={schedule}
      noun="Roles"
      assignees={schedule.roles ?? noRoles}
      columns={columns}
      assign={assignRole}
      nameOf={({ code }) => `role ${code}`}
      advice=" Staff it in the Assignments window."
      empty={noneYet('roles', 'Create them in Enterprise › Roles.')}
    />
  );
}
