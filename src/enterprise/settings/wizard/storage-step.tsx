/*
 * Lets projects be kept on this device or on a server, and signs in to the server before going on.
 * The server takes two stages: `AddressCheck` asks for its status and sets `serverState`, which
 * brings up the account form; `connect` then signs in, stores the connection and calls `onNext`.
 * Both stages share one action, so while one is busy the other's button is disabled, and one
 * message line serves both. The local choice needs neither stage.
 */
import { LaptopMinimal, Server } from 'lucide-react';
import { useId, useState } from 'react';
import { signOut } from '../../../commands/database/sign-out';
import { hasDesktopBridge } from '../../../platform/desktop';
import { configStore } from '../../../state/config-store';
import { serverStatus } from '../../../storage/server-request';
import { ToolButton } from '../../../ui/controls/tool-button';
import { type Action, ActionMessage, type Running, useAction } from '../../../ui/use-action';
import { Card } from '../pieces';
import { AccountFields, AddressField, signIn, signInLabel, submitting, useServerForm } from '../server-form';
import { WizardPage } from './wizard-page';

/** What the last check of the address found. */
type ServerState = 'unchecked' | 'new' | 'set up';

/**
 * Taken from what the hook returns, so a field added there is known here without a second
 * declaration.
 */
type StorageChoice = ReturnType<typeof useStorageChoice>;

/** What is chosen and typed in the step. The wizard holds it, so that it is still there after "Back". */
export function useStorageChoice() {
  // Somebody whose configuration already names a server finds that card chosen.
  const [isServer, setIsServer] = useState(() => configStore.getState().config.storage === 'server');
  // Starts unchecked even then, so the server has to answer before the account form is shown.
  const [serverState, setServerState] = useState<ServerState>('unchecked');
  return { isServer, setIsServer, serverState, setServerState, form: useServerForm() };
}

interface StorageStepProps {
  choice: StorageChoice;
  onBack: () => void;
  onNext: () => void;
}

/** Chooses between the local place and a Vantrel Server, and signs in to the server. */
export function StorageStep({ choice, onBack, onNext }: StorageStepProps) {
  const { isServer, serverState, form } = choice;
  const action = useAction();
  // The submit button stands among the page's buttons, outside the form; its `form` attribute
  // finds the form by this id.
  const accountForm = useId();

  // The action belongs to the server's side and is forgotten with it. `serverState` and the typed
  // fields are left alone, so they are still there when the server's card is chosen again.
  const chooseLocal = () => {
    choice.setIsServer(false);
    action.forget();
  };
  const goOnLocally = () => {
    // A sign-in from before the page was reloaded must not stay behind.
    signOut();
    onNext();
  };
  const connect = async ({ isLatest }: Running) => {
    // The second argument is true for a server that has no administrator yet, where the account is
    // to be created and not just used.
    const connection = await signIn(form, serverState === 'new');
    // When another run has taken the place of this one, its late answer must neither change the
    // stored connection nor move the wizard on.
    if (!isLatest()) return;
    configStore.getState().update(connection);
    onNext();
  };

  // This may be a string and not a boolean: with a checked server, an email and no password it is
  // '', which `!canConnect` turns into disabled.
  const canConnect = serverState !== 'unchecked' && form.email && form.password && !action.busy;
  const buttons = (
    <>
      <ToolButton label="Back" onClick={onBack} />
      {isServer ? (
        <button type="submit" form={accountForm} className="tb primary" disabled={!canConnect}>
          {signInLabel(serverState === 'new')}
        </button>
      ) : (
        <button type="button" className="tb primary" data-default onClick={goOnLocally}>
          Next
        </button>
      )}
    </>
  );

  return (
    <WizardPage step="storage" buttons={buttons}>
      <h2>Where should projects be stored?</h2>
      <div className="cards">
        <Card
          title={`On this ${hasDesktopBridge() ? 'computer' : 'browser'}`}
          picture={<LaptopMinimal className="place-icon" aria-hidden />}
          isChosen={!isServer}
          onChoose={chooseLocal}
        >
          <span className="muted">
            {hasDesktopBridge()
              ? 'A local database file in your profile. Works offline. Scheduled reports go out while Vantrel is open.'
              : 'Saved in this browser only. For P6 connections and emailed reports, use the desktop app or a Vantrel Server.'}
          </span>
        </Card>
        <Card
          title="Vantrel Server (shared)"
          picture={<Server className="place-icon" aria-hidden />}
          isChosen={isServer}
          onChoose={() => choice.setIsServer(true)}
        >
          <span className="muted">
            One database for the whole team, with sign-in and roles. Reports are emailed on schedule even when
            everyone's PC is off.
          </span>
        </Card>
      </div>
      {isServer && <AddressCheck choice={choice} action={action} />}
      {isServer && serverState !== 'unchecked' && (
        <form id={accountForm} onSubmit={submitting(action, connect)}>
          <AccountFields form={form} isNewServer={serverState === 'new'} takesFocus />
        </form>
      )}
      <ActionMessage action={action} />
    </WizardPage>
  );
}

function AddressCheck({ choice: { form, setServerState }, action }: { choice: StorageChoice; action: Action }) {
  const check = async ({ isLatest }: Running) => {
    // Takes the account form away while the server is asked, so nobody signs in on what was found
    // at an earlier address. If the request fails, the state stays like this.
    setServerState('unchecked');
    const { needsSetup, pdf } = await serverStatus(form.address);
    // Without this, a slow answer from a first address could overwrite what a later check has
    // found.
    if (!isLatest()) return;
    // This choice decides later whether `connect` creates an account or uses one, as well as the
    // words on its button.
    setServerState(needsSetup ? 'new' : 'set up');
    configStore.getState().update({ serverPdf: pdf });
    return needsSetup ? 'New server: create the first administrator account.' : 'Server found. Sign in.';
  };
  return (
    <form className="field-row" noValidate onSubmit={submitting(action, check)}>
      <AddressField form={form} />
      <button type="submit" className="tb framed" disabled={!form.address || action.busy}>
        Check
      </button>
    </form>
  );
}
