/*
 * Shows the project's roles in a grid and plans the picked one on the activities selected in the
 * table. The grid's choice is kept as an id in local state, the role is looked up from it on each
 * render, and the foot hands that role to assign. The edit goes through commitSchedule, and the
 * status text and the closing of the dialog follow only when it was taken.
 */
import { useState } from 'react';
import { activityCount } from '../../commands/activities/selection';
import { commitSchedule, setStatusText } from '../../commands/commit-schedule';
import { resourcesWithRole } from '../../core/cost/rates';
import { assignRole } from '../../core/edits/roles';
import { formatNumber } from '../../core/fields/display';
import { byId } from '../../core/schedule/lookups';
import type { Role } from '../../core/schedule/resources';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideButton } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { projectStore } from '../../state/project-store';
import { selectedInTableOrder } from '../../state/table-rows';
import { Grid, type GridColumn } from '../../ui/controls/grid';

/** Plans one role on each selected activity, to be staffed later. */
export function AssignRolesDialog() {
  const schedule = projectStore.useValue((state) => state.schedule);
  const count = projectStore.useValue(({ selectedActivities }) => selectedActivities.size);
  // Holding the id rather than the role lets the lookup below pick up later edits of the roles; a
  // role that is gone leaves Assign disabled.
  const [chosen, setChosen] = useState<string | null>(null);
  // React needs the hooks above to run on every render, so this return has to stay below them.
  if (!schedule) return null;
  const { roles = [] } = schedule;
  const role = byId(roles).get(chosen ?? '');

  const assign = ({ id, code }: Role) => {
    // The commit's result tells only whether the edit was taken, so the callback passes the number
    // of additions out through this variable, to be read after the commit.
    let added = 0;
    const isTaken = commitSchedule((project) => {
      const assigned = assignRole(project, selectedInTableOrder(), id);
      added = assigned.added;
      return assigned.schedule;
    }, `Assign role ${code}`);
    // A commit that was not taken leaves the dialog open with the role still chosen.
    if (!isTaken) return;
    setStatusText(`Assigned role ${code} to ${activityCount(added)}. Staff it in the Assignments window.`);
    closeP6Dialog();
  };

  const foot = (
    <>
      <SideButton
        label="Assign"
        kind="ok"
        primary
        disabled={!role || count === 0}
        onClick={() => role && assign(role)}
      />
      <SideButton label="Close" onClick={closeP6Dialog} />
    </>
  );
  const columns: GridColumn<Role>[] = [
    { head: 'Role ID', width: 120, cell: ({ code }) => code },
    { head: 'Role Name', cell: ({ name }) => name },
    { head: 'Price / Unit', width: 90, align: 'right', cell: ({ pricePerUnit }) => formatNumber(pricePerUnit) },
    { head: 'Resources', width: 84, align: 'right', cell: ({ id }) => resourcesWithRole(schedule, id).length },
  ];
  return (
    <P6DialogFrame title={`Assign Roles – ${activityCount(count)}`} foot={foot}>
      <Grid
        label="Roles"
        columns={columns}
        rows={roles}
        keyOf={({ id }) => id}
        isSelected={({ id }) => id === chosen}
        onSelect={({ id }) => setChosen(id)}
        isList
        isLong
        height={320}
        empty="No roles yet. Create them in Enterprise › Roles."
      />
    </P6DialogFrame>
  );
}
