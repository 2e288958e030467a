/*
 * Lists the P6 connections of the present backend and lets those who may edit add, change, remove
 * and test them. Where the backend has no P6 capability, a notice shows instead. The stored list
 * comes from useP6Connections and changes only through its change function, while the connection
 * being edited is a separate draft that reaches the list on save. A test takes either a listed
 * connection or the unsaved draft, and its report stands apart from both.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { messageOf } from '../../../basics/errors';
import { makeId } from '../../../basics/ids';
import type { ConnectionCheck, P6Connection } from '../../../interchange/team/connections';
import { configStore, useShownLayout } from '../../../state/config-store';
import { mayEditConnections } from '../../../storage/administration';
import type { StorageBackend } from '../../../storage/backend';
import { AddButton } from '../../../ui/controls/add-button';
import { EmptyList } from '../../../ui/controls/empty-list';
import { RowLink } from '../../../ui/controls/row-link';
import { askBeforeLoss } from '../../../ui/dialogs/questions';
import { takeFreeFocus } from '../../../ui/focus';
import { ActionMessage, useAction } from '../../../ui/use-action';
import { NeedsServer, type SettingsTabProps } from '../needs-server';
import { ConnectionCheckReport } from './connection-check-report';
import { ConnectionForm, p6ConnectionKinds } from './connection-form';
import { useP6Connections } from './use-p6-connections';
import './p6-connections.css';

/** Where each layout imports and exports XER files. */
const fileCommands = {
  p6: 'File › Import… / Export… (XER)',
  msp: 'File › Open / Save As',
  '4d': 'Import schedule / Export → P6 XER',
};

/** The ways to Primavera P6 that the desktop host or the team's server takes. */
export function P6ConnectionsTab(props: SettingsTabProps) {
  const backend = configStore.useValue((state) => state.backend);
  // Read before the early return, although only the notice uses it, because hooks must run in the
  // same order on each render.
  const layout = useShownLayout();
  if (backend.caps.p6) return <Connections key={backend.place} backend={backend} />;
  return (
    <NeedsServer {...props}>
      {`Connecting to P6 needs the Vantrel desktop app or a Vantrel Server. In the browser, exchange data with P6 through XER files (${fileCommands[layout]}).`}
    </NeedsServer>
  );
}

/**
 * Keyed by the backend's place, so moving to another place drops the open draft and the last
 * report instead of carrying them over.
 */
function Connections({ backend }: { backend: StorageBackend }) {
  const { connections, action, change } = useP6Connections(backend);
  // Null means that no form is open. Typing replaces this draft and leaves the stored list alone,
  // so cancelling only has to drop it.
  const [edited, setEdited] = useState<P6Connection | null>(null);
  const [report, setReport] = useState<{ name: string; check: ConnectionCheck } | null>(null);
  // Kept apart from the action of the list, so that a test and a save can each be busy and show
  // their own message.
  const checking = useAction();
  const mayEdit = mayEditConnections(backend);
  // Empty while the form is open or when the user may not edit, since the button is not drawn
  // then.
  const foot = useRef<HTMLDivElement>(null);
  // When what had the focus has gone, this gets it, never the next "remove".
  useLayoutEffect(() => takeFreeFocus(foot.current?.querySelector('button') ?? null));

  const test = (connection: P6Connection) => {
    // The test button in the form stays clickable during a check, so a second run is stopped here.
    if (checking.busy) return;
    // Clears the message of an earlier save or removal, but leaves one that is still running
    // alone.
    if (!action.busy) action.forget();
    // Taking the old report away first makes the next one mount anew, which scrolls it into view.
    setReport(null);
    void checking.run(async () => {
      const { name } = connection;
      // The name is put before the error because the message stands below the list, away from the
      // connection that it concerns.
      const check = await backend.p6Test(connection).catch((error) => {
        throw new Error(`${name}: ${messageOf(error)}`, { cause: error });
      });
      setReport({ name, check });
    });
  };
  /** Closes the form of a connection. That of another may have been opened meanwhile. */
  const close = (id: string) => setEdited((now) => (now?.id === id ? null : now));
  const save = async (entry: P6Connection) => {
    // Works on the list that change hands in, not on the one rendered. With a and b stored, saving
    // b replaces it in its place, while an unknown c goes to the end. When the change does not
    // succeed, the form stays open with the draft.
    const isSaved = await change((stored) =>
      stored.some(({ id }) => id === entry.id)
        ? stored.map((other) => (other.id === entry.id ? entry : other))
        : [...stored, entry],
    );
    if (isSaved) close(entry.id);
  };
  const remove = async ({ id, name }: P6Connection) => {
    if (!(await askBeforeLoss(`Remove the connection "${name}"?`))) return;
    // Removing a connection also closes its form, if that is the one open; the form of another
    // stays.
    if (await change((stored) => stored.filter((other) => other.id !== id))) close(id);
  };

  // While connections is undefined, neither the empty notice nor the list is drawn, so an unread
  // list is not taken for an empty one.
  return (
    <>
      <p className="muted">
        Pull projects from P6 into Vantrel. EPPM connections can also push progress (actual dates, % complete, remaining
        duration) back. P6 Professional databases are read-only: send changes back with an XER.
        {!mayEdit && ' Only an administrator can change the connections.'}
      </p>
      {connections?.length === 0 && (
        <EmptyList of="connections">
          {mayEdit ? 'Press Add connection for the first one.' : 'An administrator adds them.'}
        </EmptyList>
      )}
      {connections && connections.length > 0 && (
        <ul className="p6-connections" aria-label="P6 connections">
          {connections.map((connection) => (
            <li key={connection.id}>
              <span>
                <b>{connection.name}</b> · {labelOf(connection)}
              </span>
              {mayEdit && <RowLink verb="edit" of={connection.name} onClick={() => setEdited(connection)} />}
              {mayEdit && <RowLink verb="remove" of={connection.name} onClick={() => void remove(connection)} />}
              <RowLink verb="test" of={connection.name} onClick={checking.busy ? undefined : () => test(connection)} />
            </li>
          ))}
        </ul>
      )}
      {mayEdit && !edited && (
        <div ref={foot}>
          <AddButton label="Add connection" onClick={() => setEdited(newConnection())} />
        </div>
      )}
      {edited && (
        <ConnectionForm
          key={edited.id}
          connection={edited}
          stored={connections?.find(({ id }) => id === edited.id)}
          host={backend.kind === 'desktop' ? 'this PC' : 'the Vantrel Server'}
          isChecking={checking.busy}
          onChange={setEdited}
          onSave={() => !action.busy && save(edited)}
          onTest={() => test(edited)}
          onCancel={() => setEdited(null)}
        />
      )}
      {checking.busy && (
        <p className="muted" role="status">
          Checking the connection step by step…
        </p>
      )}
      {report && <ConnectionCheckReport {...report} />}
      <ActionMessage action={checking} />
      <ActionMessage action={action} />
    </>
  );
}

function labelOf({ kind }: P6Connection): string | undefined {
  // Gives undefined for a kind that is not among the choices, and the row then shows just the
  // name.
  return p6ConnectionKinds.find(([known]) => known === kind)?.[1];
}

/**
 * The id is made before anything is stored, because the form's key, save and close all go by it.
 * As no stored connection has that id yet, the form is titled "New connection".
 */
function newConnection(): P6Connection {
  const account = { url: '', database: '', user: '', password: '' };
  return { id: makeId('p6'), name: 'Company P6', kind: 'eppm', auth: 'session', ...account };
}
