/*
 * Lists the accounts of the server in use and lets them be added, edited and deleted; without an
 * administered server nothing is drawn. `edited` decides what stands below the grid: the form for
 * that record, or the add button when it is null. Loading, saving and deleting all run through one
 * action, whose failures are copied to `failure`. After a change the list is fetched again, so the
 * grid shows the server's answer and not a guess made here.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { makeId } from '../../../basics/ids';
import type { ServerUser } from '../../../interchange/team/administration';
import { configStore } from '../../../state/config-store';
import { type Administration, administeredServer } from '../../../storage/administration';
import { AddButton } from '../../../ui/controls/add-button';
import { Grid, type GridColumn } from '../../../ui/controls/grid';
import { RowLink } from '../../../ui/controls/row-link';
import { askBeforeLoss } from '../../../ui/dialogs/questions';
import { takeFreeFocus } from '../../../ui/focus';
import { ActionMessage, useActionInTurn } from '../../../ui/use-action';
import { submitting } from '../server-form';
import { UserForm, type UserRecord } from './user-form';

/** The accounts of a Vantrel Server, for its administrators. */
export function UsersTab() {
  const server = configStore.useValue(({ backend }) => administeredServer(backend));
  return server && <Users server={server} />;
}

function Users({ server }: { server: Administration }) {
  const [users, setUsers] = useState<readonly ServerUser[]>([]);
  // The form is keyed by the id of this record, so opening another account mounts a fresh form.
  const [edited, setEdited] = useState<UserRecord | null>(null);
  const action = useActionInTurn();
  // Set while rendering, which makes React render again at once; the comparison with the message
  // is what ends that.
  const [failure, setFailure] = useState('');
  // It stays in view, whatever works after it.
  if (action.failed && action.message !== failure) setFailure(action.message);

  // Wraps both the form and the add button, so it is there whichever is shown. The effect below
  // has no dependency list and therefore runs after every render.
  const foot = useRef<HTMLDivElement>(null);
  // When what had the focus has gone, the foot gets it, never the next "delete".
  useLayoutEffect(() => takeFreeFocus(foot.current?.querySelector<HTMLElement>('input, button') ?? null));

  const list = async () => setUsers(await server.listUsers());
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another server has another list
  useEffect(() => {
    void action.run(list);
  }, [server]);

  // The order matters: when the server refuses, the later steps do not run, and the form stays
  // open with what was typed.
  const save = async ({ id, email, name, role, password, reason }: UserRecord) => {
    const user = { email: email.trim(), name: name.trim(), role };
    // An empty password spreads to nothing, so the key is left out altogether and not sent as ''.
    await server.saveUser(id, { ...user, ...(password && { password }), reason });
    // Another one may have been opened meanwhile.
    setEdited((shown) => (shown?.id === id ? null : shown));
    // The row as it was listed before the save. Its email, not the one just typed, is compared
    // with that of the signed-in user, so a change of one's own address is still recognised. A new
    // account has no row here.
    const before = users.find((one) => one.id === id);
    if (before && before.email === server.user?.email) configStore.getState().update({ user });
    // Some give up their own role.
    if (administeredServer(configStore.getState().backend)) await list();
  };
  // The question comes before the action starts, so a "no" leaves the action as it was. If the
  // deletion fails, the list is not fetched again.
  const remove = async ({ id, name, email }: ServerUser) => {
    const who = name ? `${name} (${email})` : email;
    if (!(await askBeforeLoss(`Delete the account of ${who}? What this person has saved stays.`))) return;
    await action.run(async () => {
      await server.deleteUser(id);
      await list();
    });
  };

  const columns: GridColumn<ServerUser>[] = [
    { head: 'Name', cell: ({ name }) => name },
    { head: 'Email', cell: ({ email }) => email },
    { head: 'Role', width: 100, cell: ({ role }) => role },
    {
      head: '',
      width: 110,
      align: 'right',
      // The form gets a copy of the row, so typing does not alter the grid until the save.
      cell: (user) => (
        <>
          <RowLink verb="edit" of={user.email} onClick={() => setEdited({ ...user, password: '', reason: '' })} />
          <RowLink verb="delete" of={user.email} onClick={() => void remove(user)} />
        </>
      ),
    },
  ];
  // An id that is in no row marks the record as new.
  const isListed = users.some(({ id }) => id === edited?.id);
  return (
    <>
      <Grid
        label="Users"
        columns={columns}
        rows={users}
        keyOf={({ id }) => id}
        empty={failure ? 'The users could not be loaded.' : 'Loading…'}
      />
      <p className="muted">
        Admins manage users and settings; planners edit projects, dashboards and reports; viewers read and receive
        reports. A new password or role signs the user out of their other sessions.
      </p>
      <div ref={foot}>
        {edited ? (
          <UserForm
            key={edited.id}
            record={edited}
            isNew={!isListed}
            onChange={setEdited}
            onSubmit={submitting(action, () => save(edited))}
            onCancel={() => setEdited(null)}
          />
        ) : (
          <AddButton label="Add user" onClick={() => setEdited(newUser())} />
        )}
      </div>
      <ActionMessage action={{ message: failure, failed: true }} />
    </>
  );
}

/**
 * The id is made here, before the server knows of the account, so that new and stored accounts
 * take the same way through `saveUser`.
 */
function newUser(): UserRecord {
  return { id: makeId('usr'), email: '', name: '', role: 'planner', password: '', reason: '' };
}
