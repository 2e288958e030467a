import { openDB } from 'idb';
import { desktopBridge } from '../../src/platform/desktop';
import { type Account, type Drive, newDrive, tokenFor } from './drive';
import { driveFetch, type WithDrive } from './drive-fetch';
import { googleAccounts } from './google-accounts';

/**
 * Puts stand-ins in the place of both drives, of Google's sign-in and of the desktop host's. Any client id signs in
 * as the account. Microsoft's sign-in in a browser stays the real one, so OneDrive needs the desktop host's stand-in.
 */
export function standInForDrives(account: Account): void {
  window.fetch = driveFetch(withStoredDrive, window.fetch.bind(window));
  Object.assign(window, { google: { accounts: googleAccounts(() => ({ token: tokenFor('gdrive', account) })) } });
  const bridge = desktopBridge();
  if (bridge) bridge.oauth = async (_command, { provider }) => ({ access_token: tokenFor(provider, account) });
}

/** One transaction for each request: the drives outlive a reload, and all tabs share them. */
const withStoredDrive: WithDrive = async (provider, work, isReading) => {
  const database = await openDB('vantrel-drives-stand-in', 1, { upgrade: (made) => made.createObjectStore('drives') });
  try {
    const { store, done } = database.transaction('drives', 'readwrite');
    const drive: Drive = (await store.get(provider)) ?? newDrive();
    const response = work(drive);
    await Promise.all([isReading || store.put(drive, provider), done]);
    return response;
  } finally {
    database.close();
  }
};
