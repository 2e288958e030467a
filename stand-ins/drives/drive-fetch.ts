import type { CloudProvider } from '../../src/storage/cloud/cloud-client';
import { type Drive, Refusal } from './drive';
import { answerAsGoogle } from './google-drive';
import { answerAsGraph, downloadOrigin, uploadOrigin } from './microsoft-graph';

/** Hands a provider's drive to one piece of work at a time, and keeps what that makes of it. */
export type WithDrive = (
  provider: CloudProvider,
  work: (drive: Drive) => Response,
  isReading: boolean,
) => Promise<Response>;

const providers = new Map<string, CloudProvider>([
  ['https://www.googleapis.com', 'gdrive'],
  ['https://graph.microsoft.com', 'onedrive'],
  [uploadOrigin, 'onedrive'],
  [downloadOrigin, 'onedrive'],
]);

/** A `fetch` that answers in the place of both providers, and passes all other requests on. */
export function driveFetch(withDrive: WithDrive, elsewhere: typeof fetch): typeof fetch {
  return async (address, settings) => {
    const provider = [...providers].find(([origin]) => String(address).startsWith(`${origin}/`))?.[1];
    if (!provider) return elsewhere(address, settings);

    const request = new Request(address, settings);
    const body = new Uint8Array(await request.arrayBuffer());
    const call = { method: request.method, url: new URL(request.url), headers: request.headers, body };
    const answer = (drive: Drive) => {
      try {
        return provider === 'gdrive' ? answerAsGoogle(drive, call) : answerAsGraph(drive, call);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        return Response.json({ error: { message: error.message } }, { status: error.status });
      }
    };
    return withDrive(provider, answer, call.method === 'GET');
  };
}
