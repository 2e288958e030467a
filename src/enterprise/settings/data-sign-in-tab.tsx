/*
 * Shows where projects are kept at present and offers the way to another place, depending on the
 * kind of backend in the config store. On a server that is signing out; elsewhere it is a cloud
 * folder or the form that connects to a server. Connecting asks the server for its status first,
 * because one without accounts needs its first administrator before anyone can sign in. Signing in
 * updates the config store, and the parts that read from it follow.
 */
import { LoaderCircle } from 'lucide-react';
import { useEffect, useState } from 'react';
import { webPageAt } from '../../basics/web-address';
import { signOut } from '../../commands/database/sign-out';
import { desktopBridge, hasDesktopBridge } from '../../platform/desktop';
import { folderInUse } from '../../state/app-config';
import { configStore } from '../../state/config-store';
import { serverStatus } from '../../storage/server-request';
import { ToolButton } from '../../ui/controls/tool-button';
import { type Action, ActionMessage, useAction } from '../../ui/use-action';
import { CloudFolderSettings } from './cloud-folder/cloud-folder-settings';
import { GuideLink } from './guide/guide-link';
import { Section } from './pieces';
import {
  AccountFields,
  AddressField,
  type ServerForm,
  signIn,
  signInLabel,
  submitting,
  useServerForm,
} from './server-form';

/** Tells where projects are kept, and moves the application to another place. */
export function DataSignInTab() {
  const isOnServer = configStore.useValue(({ backend }) => backend.kind === 'server');
  // The email is read once as a starting value, without subscribing, so later changes of the
  // config do not reach into what is being typed.
  const form = useServerForm(configStore.getState().config.user?.email);
  // Held here rather than in the server form, because that form goes away once the backend is a
  // server. Its "Connected." can still be shown below.
  const action = useAction();
  const goLocal = () =>
    action.run(async () => {
      signOut();
      return 'Signed out. Now using local storage.';
    });
  return (
    <>
      <CurrentPlace />
      {!isOnServer && <CloudFolderSettings />}
      {isOnServer ? (
        <div className="button-with-note">
          <ToolButton label="Sign out and use local storage" onClick={goLocal} />
          <ServerGuide />
        </div>
      ) : (
        <ConnectToServer form={form} action={action} />
      )}
      <ActionMessage action={action} />
    </>
  );
}

/**
 * A cloud folder can come with a backend of kind "browser" too, so the kind alone does not tell
 * that data stays in this browser. The config is asked as well before the note says so.
 */
function CurrentPlace() {
  const { kind, label, user } = configStore.useValue(({ backend }) => backend);
  const isCloud = configStore.useValue(({ config }) => folderInUse(config) !== null);
  const databaseFile = useDatabaseFile();
  return (
    <Section title="Current">
      <div className="current-place">
        <p>
          <b>{label}</b>
          {user && ` · signed in as ${user.email} (${user.role})`}
        </p>
        {kind === 'desktop' && databaseFile && <p className="muted">Database file: {databaseFile}</p>}
        {kind === 'browser' && !isCloud && (
          <p className="muted">
            Data is kept in this browser. Use a cloud folder to share it, or the desktop app or a Vantrel Server for P6
            and emailed reports.
          </p>
        )}
      </div>
    </Section>
  );
}

/** The path of the desktop host's database; empty as long as no host has told it. */
function useDatabaseFile(): string {
  const [path, setPath] = useState('');
  // Without a bridge, or with one that has no info, the chain ends early and the path stays empty.
  // A failed answer empties it too, and the line about the database file is then left out.
  useEffect(() => {
    desktopBridge()
      ?.info?.()
      .then(({ dbFile }) => setPath(dbFile))
      .catch(() => setPath(''));
  }, []);
  return path;
}

function ConnectToServer({ form, action }: { form: ServerForm; action: Action }) {
  // Holds the address that was found without accounts, not a mere flag. Typing another address
  // makes the comparison below fail, so the notice and the fields for a first administrator vanish
  // until that server has been asked.
  const [addressWithoutAccounts, setAddressWithoutAccounts] = useState<string | null>(null);
  const hasNoAccounts = addressWithoutAccounts === form.address;
  // Null when the address makes no web page; the administrator is then never created from here,
  // and the notice shows plain words instead of a link.
  const serverPage = webPageAt(form.address);
  // The server's own page is where the first account is made, and its wizard may have been finished without one.
  const createsAdmin = hasNoAccounts && serverPage?.origin === location.origin;

  // Runs on submit, and the order counts: the status decides whether signing in makes sense at
  // all. On a server without accounts that is not this page's own, it ends with an empty message
  // and leaves the explaining to the notice.
  const connect = async () => {
    const { needsSetup, pdf } = await serverStatus(form.address);
    setAddressWithoutAccounts(needsSetup ? form.address : null);
    // createsAdmin comes from the render in which the form was submitted. The first submit on the
    // server's own page therefore still stops here and brings up the fields for an administrator;
    // the second one goes on to create it.
    if (needsSetup && !createsAdmin) return '';
    // The config changes only after signIn has succeeded, so a refused password leaves the current
    // place in use.
    configStore.getState().update({ ...(await signIn(form, needsSetup)), serverPdf: pdf });
    return 'Connected.';
  };

  return (
    <form noValidate onSubmit={submitting(action, connect)}>
      <Section title="Connect to a Vantrel Server">
        <AddressField form={form} />
        <AccountFields form={form} isNewServer={createsAdmin} />
        {hasNoAccounts && <NoAccountsYet serverPage={serverPage} isThisPage={createsAdmin} />}
        <div className="button-with-note">
          <button type="submit" className="tb primary" disabled={!(form.address && form.email && form.password)}>
            {action.busy && <LoaderCircle className="turning" size={14} aria-hidden />}
            {signInLabel(createsAdmin)}
          </button>
          <p className="settings-note">
            Projects in your local {hasDesktopBridge() ? 'database' : 'browser'} stay there; open them and Save to copy
            them to the server.
          </p>
        </div>
        <ServerGuide />
      </Section>
    </form>
  );
}

/** What the server answers about its own settings refers to these words. */
function ServerGuide() {
  return <GuideLink guide="server">How to run a server for your team</GuideLink>;
}

function NoAccountsYet({ serverPage, isThisPage }: { serverPage: URL | null; isThisPage: boolean }) {
  // Shared by the link and by the plain text that replaces it when there is no page to link to.
  const words = 'the server’s own page';
  const link = serverPage && (
    <a className="link" href={serverPage.href} target="_blank" rel="noreferrer">
      {words}
    </a>
  );
  return (
    <p className="settings-notice" role="status">
      This server has no accounts yet.{' '}
      {isThisPage ? (
        'Create the first administrator account with the name, email and password above.'
      ) : (
        <>Create the first administrator on {link ?? words}, in its setup wizard or its Settings, then sign in here.</>
      )}
    </p>
  );
}
