import type { CloudClient, CloudFolderEntry, CloudProvider } from '../../src/storage/cloud/cloud-client';
import { keptTokens, lastingToken } from '../../src/storage/cloud/drives/access-tokens';
import { googleDriveClient } from '../../src/storage/cloud/drives/google-drive-client';
import { oneDriveClient } from '../../src/storage/cloud/drives/onedrive-client';
import { type Account, type Drive, newDrive, teamFolder, tokenFor } from './drive';
import { driveFetch } from './drive-fetch';
import { clientIdOfAnas } from './microsoft-graph';

export interface TeamDrive {
  /** Empty at first; both may work in it. */
  folder: CloudFolderEntry;
  ana: CloudClient;
  ben: CloudClient;
  /** What the provider keeps. */
  drive: Drive;
  /** Runs before each request. It can hold it up, throw as a broken network does, or answer in the provider's place. */
  onRequest?: ((request: SeenRequest) => unknown) | undefined;
}

export interface SeenRequest {
  account: Account;
  method: string;
  address: string;
  headers: Headers;
}

/** The real clients of two users, signed in to a stand-in of the provider that lives in memory. */
export function teamDrive(provider: CloudProvider): TeamDrive {
  const drive = newDrive();
  const answer = driveFetch(
    async (_provider, work) => work(drive),
    (address) => Promise.reject(new TypeError(`No network: ${address}`)),
  );
  const clientOf = (account: Account) =>
    (provider === 'gdrive' ? googleDriveClient : oneDriveClient)(
      keptTokens(async () => lastingToken(tokenFor(provider, account, drive.tokenGeneration), 3600)),
      async (address, request) => {
        const seen = { account, method: request.method ?? 'GET', address, headers: new Headers(request.headers) };
        const instead = await team.onRequest?.(seen);
        return instead instanceof Response ? instead : answer(address, request);
      },
    );
  const folder = provider === 'gdrive' ? teamFolder : { ...teamFolder, id: clientIdOfAnas(teamFolder.id) };
  const team: TeamDrive = { folder, ana: clientOf('ana'), ben: clientOf('ben'), drive };
  return team;
}
