/*
 * Takes the user from client ids through sign-in and browsing to a chosen folder, and then writes
 * that folder into the configuration. A visit holds the signed-in client and the place reached in
 * its folders; it exists only after a sign-in has fully succeeded. Changing the provider or an id
 * drops the visit and forgets the running action, and each asynchronous step checks that it is
 * still the latest before it changes anything shown or stored.
 */
import { LoaderCircle } from 'lucide-react';
import { useState } from 'react';
import {
  type ClientIds,
  cloudClient,
  effectiveGoogleClientId,
  effectiveMicrosoftClientId,
} from '../../../state/cloud-clients';
import { configStore } from '../../../state/config-store';
import { words } from '../../../state/terms';
import type { CloudAccount, CloudClient, CloudFolderEntry, CloudProvider } from '../../../storage/cloud/cloud-client';
import { Segmented } from '../../../ui/controls/segmented';
import type { Action } from '../../../ui/use-action';
import { GuideLink } from '../guide/guide-link';
import { ClientIdFields } from './client-id-fields';
import { FolderBrowser } from './folder-browser';

/** A sign-in, and how far the user has gone into the folders since. */
interface Visit {
  client: CloudClient;
  account: CloudAccount;
  /**
   * The folders from the top of the drive down to the open one; empty at the top.
   */
  path: CloudFolderEntry[];
  folders: CloudFolderEntry[];
}

interface ConnectFolderProps {
  provider: CloudProvider;
  onProvider: (provider: CloudProvider) => void;
  action: Action;
}

const providers = [
  ['gdrive', 'Google Drive'],
  ['onedrive', 'OneDrive'],
] as const;

/** Signs in to a drive and lets the user choose the team's folder. */
export function ConnectFolder({ provider, onProvider, action }: ConnectFolderProps) {
  const config = configStore.useValue((state) => state.config);
  const [typed, setTyped] = useState<ClientIds>({});
  const [visit, setVisit] = useState<Visit | null>(null);

  // An emptied field shows what is stored again, and what the fields show is what counts.
  const ids: ClientIds = Object.fromEntries(Object.entries(typed).filter(([, text]) => text));
  // Typed ids lie over the stored ones: with A stored and B typed, B counts, and clearing the
  // field brings A back.
  const shown = { ...config, ...ids };
  const clientId = provider === 'gdrive' ? effectiveGoogleClientId(shown) : effectiveMicrosoftClientId(shown);

  /** A sign-in holds for one provider and client id; so do the answers that are still on their way. */
  const startOver = () => {
    setVisit(null);
    action.forget();
  };
  const signIn = () =>
    action.run(async ({ isLatest }) => {
      // The typed ids go into the configuration before the sign-in, so they are kept even if it
      // fails.
      configStore.getState().update(ids);
      const client = cloudClient(provider, shown);
      await client.signIn();
      // Account and folders can be asked for only after the sign-in. Null asks for the top of the
      // drive. If either call fails, no visit begins.
      const begun = { client, account: await client.account(), path: [], folders: await client.folders(null) };
      // If the provider was switched meanwhile, this answer belongs to the old one and would show
      // its account under the new name.
      if (isLatest()) setVisit(begun);
    });

  return (
    <>
      <p className="muted">
        Share one folder with your team (edit access) and everyone opens and saves the same projects from the website,
        the desktop app or a tablet. When two people change the same project, the second save is stopped and offered as
        a copy, so no one overwrites anyone. <GuideLink guide="cloud folder">How to set up a shared folder</GuideLink>
      </p>
      <Segmented
        label="Cloud drive"
        value={provider}
        options={providers}
        onChange={(chosen) => {
          // Pressing the provider already chosen keeps the sign-in and the folder reached.
          if (chosen !== provider) startOver();
          onProvider(chosen);
        }}
      />
      <ClientIdFields
        provider={provider}
        shown={shown}
        clientId={clientId}
        onType={(key, text) => {
          // Even one changed character ends the visit, since its client was made with the id
          // before.
          startOver();
          setTyped({ ...typed, [key]: text });
        }}
      />
      <div className="inline">
        <button type="button" className="tb primary" disabled={action.busy || !clientId} onClick={signIn} data-resumes>
          Sign in to {provider === 'gdrive' ? 'Google' : 'Microsoft'}
        </button>
        {visit && <span className="muted">Signed in as {visit.account.email}</span>}
        {action.busy && <LoaderCircle className="turning" size={14} aria-label="Working" />}
      </div>
      {visit && <Browsing visit={visit} onMove={setVisit} action={action} />}
    </>
  );
}

function Browsing({ visit, onMove, action }: { visit: Visit; onMove: (visit: Visit) => void; action: Action }) {
  const { client, account } = visit;
  const open = (path: CloudFolderEntry[]) =>
    action.run(async ({ isLatest }) => {
      // The last entry of the path is the folder to read: for A, B it is B, and for an empty path
      // the top of the drive. The path moves on together with the folders, so a failed read leaves
      // the user where they were.
      const folders = await client.folders(path.at(-1)?.id ?? null);
      if (isLatest()) onMove({ ...visit, path, folders });
    });
  // The open project keeps its stored id: that counts only in the place that it came from.
  const choose = (findFolder: () => Promise<CloudFolderEntry>) =>
    action.run(async ({ isLatest }) => {
      const { id, name } = await findFolder();
      // Finding the folder may include creating it, which takes time; a choice that has been
      // overtaken must not switch the storage.
      if (!isLatest()) return;
      const user = { email: account.email, name: account.name, role: 'planner' as const };
      // Storage, folder and user change in one update, so the application is never set to a drive
      // without a folder. The settings then switch to the connected view, and the message returned
      // below is shown there.
      configStore.getState().update({ storage: client.provider, cloudFolder: { id, name }, user });
      return `Connected to ${client.label} folder "${name}". Projects you ${words().save.toLowerCase()} are kept there.`;
    });
  // Using an existing folder and creating a new one differ just in how the folder is found; the
  // connecting after that is the same.
  return (
    <FolderBrowser
      path={visit.path}
      folders={visit.folders}
      busy={action.busy}
      onOpen={open}
      onUse={(folder) => choose(async () => folder)}
      onCreateIn={(parent) => choose(() => client.createFolder(parent.id, 'Vantrel 4D'))}
    />
  );
}
