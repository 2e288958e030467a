/*
 * Lists the project's roles above the details of the chosen one, with buttons to add, delete or
 * merge, copy, paste and reorder them. The choice is held as an id and turned into a place in the
 * list on each render; the role, the state of the buttons and the moves follow from that place.
 * New and pasted roles take the same path into the project. The clipboard is a store of the module
 * and not state of the dialog.
 */
import { movedBy } from '../../basics/lists';
import { commitSchedule } from '../../commands/commit-schedule';
import { addRecord } from '../../core/edits/change-records';
import { assignmentsPerRole, copyOfRole, newRole } from '../../core/edits/roles';
import type { Role } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { DisplayListHead } from '../../panes/dialog/display-list-head';
import { P6DialogFrame } from '../../panes/dialog/p6-dialog';
import { SideArrows, SideButton, SideGap } from '../../panes/dialog/side-buttons';
import { closeP6Dialog } from '../../state/p6-ui-store';
import { noneYet } from '../../ui/controls/empty-list';
import { Grid, type GridColumn } from '../../ui/controls/grid';
import { createStore } from '../../ui/create-store';
import { useCurrentRecord } from '../../ui/use-current-record';
import { deleteOrMergeRole } from './merge-role';
import { RoleDetails } from './role-details';
import './roles.css';

/** What Cut or Copy has taken. It outlives the dialog, so that a role can be brought into another project. */
const roleClipboard = createStore(() => ({ role: null as Role | null }));

/**
 * One shared empty list, so that a schedule without roles gives the same value on each render.
 */
const none: readonly Role[] = [];

/** Maintains the roles that activities can be planned with before a resource is chosen. */
export function RolesDialog({ schedule }: { schedule: Schedule }) {
  const { current: chosen, unnamed, select, selectNew } = useCurrentRecord(() => schedule.roles?.at(0)?.id ?? null);
  const copied = roleClipboard.useValue(({ role }) => role);
  const roles = schedule.roles ?? none;
  const place = roles.findIndex(({ id }) => id === chosen);
  // If nothing is chosen, or the id is gone, the place is -1 and this is undefined. The buttons
  // that need a role are then disabled and a hint replaces the details.
  const current: Role | undefined = roles[place];
  const uses = assignmentsPerRole(schedule.assignments);

  // Selects the role only after a successful commit. Both Add and Paste come through here, so a
  // pasted role also counts as new and its ID gets the focus.
  const add = (role: Role) => {
    if (commitSchedule((project) => addRecord(project, 'roles', role), 'Add role')) selectNew(role.id);
  };
  const remove = async () => {
    const next = await deleteOrMergeRole(schedule, current);
    // There are three outcomes: undefined keeps the selection, null clears it, and a role becomes
    // the new choice.
    if (next !== undefined) select(next?.id ?? null);
  };
  const copy = () => roleClipboard.setState({ role: current });
  const cut = () => {
    // Copying comes first, while the role is still there to be taken. It stays on the clipboard
    // whatever is then answered about the removal.
    copy();
    return remove();
  };
  // Returns a handler, or undefined where there is no neighbour to swap with. The first role has
  // place 0, so up looks at -1 and finds none; the last of three has place 2, and down looks at 3.
  // The check of current matters as well: with nothing chosen, down would look at -1 + 1 = 0 and
  // find a role.
  const move = (steps: number) =>
    current && roles[place + steps]
      ? () =>
          commitSchedule((project) => ({ ...project, roles: movedBy(project.roles ?? [], place, steps) }), 'Move role')
      : undefined;

  // Paste makes a new copy at each press, so one role on the clipboard can be pasted several
  // times.
  const foot = (
    <>
      <SideButton label="Close" primary onClick={closeP6Dialog} />
      <SideGap />
      <SideButton label="Add" onClick={() => add(newRole(roles))} />
      <SideButton label="Del. / Merge" kind="delete" disabled={!current} onClick={() => void remove()} />
      <SideButton label="Cut" kind="cut" disabled={!current} onClick={() => void cut()} />
      <SideButton label="Copy" disabled={!current} onClick={copy} />
      <SideButton label="Paste" disabled={!copied} onClick={() => copied && add(copyOfRole(copied))} />
      <SideArrows up={move(-1)} down={move(1)} />
    </>
  );
  const columns: GridColumn<Role>[] = [
    { head: 'Role ID', width: 160, cell: ({ code }) => code },
    { head: 'Role Name', cell: ({ name }) => name },
    { head: 'Assignments', width: 110, align: 'right', cell: ({ id }) => uses.get(id) ?? 0 },
  ];
  // The key renews the details for each role, so the open tab and any unfinished typing belong to
  // one role alone.
  return (
    <P6DialogFrame title="Roles" wide help="roles" foot={foot}>
      <div>
        <DisplayListHead>Current Project's Roles</DisplayListHead>
        <Grid
          label="Roles"
          columns={columns}
          rows={roles}
          keyOf={({ id }) => id}
          isSelected={({ id }) => id === chosen}
          onSelect={({ id }) => select(id)}
          isList
          isLong
          height={170}
          empty={noneYet('roles', 'Press Add for the first one.')}
        />
      </div>
      {current ? (
        <RoleDetails key={current.id} schedule={schedule} role={current} isNew={current.id === unnamed} />
      ) : (
        <p className="muted no-role">
          Add a role (a job title such as Electrician or Planner), tick the resources that can fill it, then assign
          roles to activities from Edit › Assign Roles.
        </p>
      )}
    </P6DialogFrame>
  );
}
