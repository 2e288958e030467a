import type { Shape } from '../../../basics/shapes';
import type { CloudClient } from '../cloud-client';
import type { AccessTokens } from './access-tokens';

interface DriveService {
  label: CloudClient['label'];
  /** The only origin that ever sees the user's token. */
  origin: string;
  /** A request that is answered with 401 is made once more, with a new token. */
  repeatsRefused: boolean;
}

export interface DriveRequest {
  method?: 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  headers?: Record<string, string>;
  body?: Blob | string;
  /** The failing statuses that the caller deals with. */
  accepts?: readonly number[];
}

export interface DriveAnswer {
  status: number;
  headers: Headers;
  body: Blob;
}

/** The ways to ask a provider. Whatever goes wrong on them is thrown as a sentence. */
export interface DriveRequests {
  /** Asks in the user's name. */
  ask: (address: string, request?: DriveRequest) => Promise<DriveAnswer>;
  /** Asks without the token, as is done at the address of an upload or a download, which is its own key. */
  askOpenly: (address: string, request?: DriveRequest) => Promise<DriveAnswer>;
  jsonOf: <Value>(answer: DriveAnswer, shape: Shape<Value>) => Promise<Value>;
  unreadable: () => Error;
}

export type Fetch = (address: string, request: RequestInit) => Promise<Response>;

export function driveRequests(service: DriveService, tokens: AccessTokens, send: Fetch = pageFetch): DriveRequests {
  const { label, origin, repeatsRefused } = service;
  const unreadable = () => new Error(`${label} gave an answer that cannot be understood. Try again later.`);

  async function exchange(address: string, { accepts: _, ...request }: DriveRequest): Promise<DriveAnswer> {
    try {
      // An answer from the browser's cache would hide what colleagues have saved since.
      const response = await send(address, { ...request, cache: 'no-store' });
      return { status: response.status, headers: response.headers, body: await response.blob() };
    } catch (cause) {
      throw new Error(`Cannot reach ${label}. Check the internet connection.`, { cause });
    }
  }

  async function exchangeAsUser(address: string, request: DriveRequest): Promise<DriveAnswer> {
    const token = await tokens.getToken();
    const headers = { ...request.headers, Authorization: `Bearer ${token}` };
    const answer = await exchange(address, { ...request, headers });
    if (answer.status === 401) tokens.drop(token);
    return answer;
  }

  async function accepted(answer: DriveAnswer, { accepts }: DriveRequest, textLength = 200): Promise<DriveAnswer> {
    if (answer.status < 300 || accepts?.includes(answer.status)) return answer;
    throw new Error(`${label}: ${answer.status} ${(await answer.body.text()).slice(0, textLength)}`);
  }

  return {
    ask: async (address, request = {}) => {
      if (!address.startsWith(`${origin}/`)) throw unreadable();
      const answer = await exchangeAsUser(address, request);
      if (answer.status !== 401 || !repeatsRefused) return accepted(answer, request);
      return accepted(await exchangeAsUser(address, request), request, Infinity);
    },
    askOpenly: async (address, request = {}) => {
      if (!address.startsWith('https://')) throw unreadable();
      return accepted(await exchange(address, request), request);
    },
    jsonOf: async ({ body }, shape) => {
      const value = shape(await new Response(body).json().catch(() => undefined));
      if (value === undefined) throw unreadable();
      return value;
    },
    unreadable,
  };
}

export const jsonType = { 'Content-Type': 'application/json' };

export function withJson(method: 'POST' | 'PATCH', value: object, headers?: Record<string, string>): DriveRequest {
  return { method, headers: { ...jsonType, ...headers }, body: JSON.stringify(value) };
}

function pageFetch(address: string, request: RequestInit): Promise<Response> {
  return fetch(address, request);
}
