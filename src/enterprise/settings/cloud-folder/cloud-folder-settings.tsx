/*
 * Switches the cloud folder settings between connecting and connected, going by the folder in the
 * stored configuration. Both views work through one action held above them, so the message of a
 * command that swaps the views, such as connecting, is still there afterwards. A native shell gets
 * an explanation in place of either view.
 */
import { useEffect, useRef, useState } from 'react';
import { messageOf } from '../../../basics/errors';
import { isNativeShell } from '../../../platform/device';
import { folderInUse } from '../../../state/app-config';
import { configStore, localBackend } from '../../../state/config-store';
import type { CloudProvider } from '../../../storage/cloud/cloud-client';
import { askBeforeLoss, showMessage } from '../../../ui/dialogs/questions';
import { type Action, ActionMessage, useAction } from '../../../ui/use-action';
import { Section } from '../pieces';
import { ConnectFolder } from './connect-folder';
import { copyProjects } from './copy-projects';
import './cloud-folder.css';

/** Connects a Google Drive or OneDrive folder, copies projects into it, and leaves it again. */
export function CloudFolderSettings() {
  const isConnected = configStore.useValue(({ config }) => folderInUse(config) !== null);
  // The configuration gives just the first value. The choice is held above both views, so after
  // leaving a OneDrive folder the form still offers OneDrive, although the storage is then
  // 'local'.
  const [provider, setProvider] = useState<CloudProvider>(
    configStore.getState().config.storage === 'onedrive' ? 'onedrive' : 'gdrive',
  );
  const action = useAction();
  const panel = useFocusAfter(action);
  // Stands after the hooks, because React needs them called in the same order on each render.
  if (isNativeShell()) return <NoSignInHere />;
  return (
    <div className="cloud-folder" ref={panel}>
      <Section title={isConnected ? 'Cloud folder' : 'Use a Google Drive or OneDrive folder'}>
        {isConnected ? (
          <ConnectedFolder action={action} />
        ) : (
          <ConnectFolder provider={provider} onProvider={setProvider} action={action} />
        )}
        <ActionMessage action={action} />
      </Section>
    </div>
  );
}

function NoSignInHere() {
  return (
    <Section title="Google Drive / OneDrive folder">
      <p className="muted">
        Google and Microsoft do not allow sign-in inside this Android app. For the shared cloud folder on a phone or
        tablet, open the Vantrel website in Chrome and choose Install app (Add to Home screen): it runs full screen like
        this app and signs in normally. This app keeps its own database on this device.
      </p>
    </Section>
  );
}

function ConnectedFolder({ action }: { action: Action }) {
  const backend = configStore.useValue((state) => state.backend);
  const copy = () =>
    action.run(({ say, isLatest }) =>
      copyProjects(localBackend(), backend, { confirm: askBeforeLoss, say }).catch((error) => {
        // The copying goes on when the settings are closed, and its failure must still be seen.
        if (!isLatest()) void showMessage(messageOf(error));
        // Thrown again so that the action itself also ends as failed; the dialog is an addition
        // for when this run is no longer the latest.
        throw error;
      }),
    );
  // Storage, folder and user are reset together, as they were set together when the folder was
  // chosen.
  const disconnect = () =>
    action.run(async () => configStore.getState().update({ storage: 'local', cloudFolder: null, user: null }));
  return (
    <>
      <p>
        Using <b>{backend.label}</b>
        {backend.user && ` as ${backend.user.email}`}. Everyone with edit access to this folder sees the same projects,
        EPS and portfolios.
      </p>
      <div className="inline">
        <button type="button" className="tb framed" disabled={action.busy} onClick={copy} data-resumes>
          Copy this browser's projects to the folder
        </button>
        <button type="button" className="tb framed" disabled={action.busy} onClick={disconnect}>
          Disconnect (use this browser)
        </button>
      </div>
    </>
  );
}

/** A button that is pressed here is disabled or gone, and the focus with it; it resumes at the last marked control. */
function useFocusAfter({ busy }: Action) {
  const panel = useRef<HTMLDivElement>(null);
  // Remembers that a command has run, so that merely opening the settings does not move the focus.
  const hasWorked = useRef(false);
  // Has no dependency list on purpose: the end of the work and the change of view may come in
  // different renders, so each render is checked.
  useEffect(() => {
    hasWorked.current ||= busy;
    const focused = document.activeElement;
    // Focus counts as lost when it has fallen back to the body or to an element around the panel,
    // such as a dialog. If the user has moved on to another control, it stays there.
    const isLost = focused === document.body || focused?.contains(panel.current);
    if (busy || !hasWorked.current || !isLost) return;
    // Cleared before the focus moves, so one command brings it back once and later renders leave
    // it alone.
    hasWorked.current = false;
    // After connecting this finds the copy button, and after disconnecting the sign-in button.
    [...(panel.current?.querySelectorAll<HTMLElement>('[data-resumes]') ?? [])].at(-1)?.focus();
  });
  return panel;
}
