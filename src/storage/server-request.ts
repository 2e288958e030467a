import { aFlag, aText, recordOf, type Shape } from '../basics/shapes';
import { stripTrailingSlashes } from '../basics/web-address';
import { aSignedInUser, type ServerSession, type ServerStatus } from '../interchange/team/accounts';
import { type OnProgress, VersionConflictError } from './backend';
import { fromJsonBlob, toJsonBlob } from './large-json';

/** A server has refused a request. */
export class ServerError extends Error {
  readonly status: number;

  constructor(message: string, status: number) {
    super(message);
    this.status = status;
  }
}

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

/**
 * The one way in which a Vantrel Server is asked, with a body that may be packed already. The result is the JSON of its
 * answer, whose reading tells how far it is; null for an empty one.
 */
export async function serverRequest(
  address: string,
  method: Method,
  path: string,
  token: string | null,
  body?: object | Blob,
  onProgress?: OnProgress,
): Promise<unknown> {
  const base = stripTrailingSlashes(address);
  // Anything else is a path to the browser, which would send the password or the token to the page's own host.
  if (!/^\s*https?:\/\/[^/]/i.test(base)) {
    throw new Error(`${cannotReach(address)} An address begins with https:// or http://.`);
  }

  const request = {
    method,
    headers: {
      ...(token && { Authorization: `Bearer ${token}` }),
      ...(body && { 'Content-Type': 'application/json' }),
    },
    body: body && !(body instanceof Blob) ? await toJsonBlob(body) : (body ?? null),
  };
  const unreachable = unreachableAt(address);
  const response = await fetch(base + path, request).catch(unreachable);
  const text = await response.blob().catch(unreachable);
  if (response.ok && text.size === 0) return null;
  if (response.ok) {
    return fromJsonBlob(text, onProgress).catch((error) => {
      // The sign-in page of a guest network, for one, answers in the server's place and calls it a success.
      throw error instanceof SyntaxError ? noServerAt(address) : error;
    });
  }

  // A proxy in front of the server refuses with a web page.
  const { error, version } = Object(await fromJsonBlob(text).catch(() => null));
  const message = aText(error) || `Server error ${response.status}`;
  if (response.status === 409 && typeof version === 'number') throw new VersionConflictError(message, version);
  throw new ServerError(message, response.status);
}

/** Turns whatever the network says into a sentence. */
export function unreachableAt(address: string): (cause: unknown) => never {
  return (cause) => {
    throw new Error(cannotReach(address), { cause });
  };
}

function cannotReach(address: string): string {
  return `Cannot reach the Vantrel Server at ${address}. Check the address and your network.`;
}

const aStatus = recordOf<Partial<ServerStatus>>({ needsSetup: aFlag, pdf: aFlag }, ['needsSetup']);

/** Asks an address whether a Vantrel Server stands there. Any other web host answers too, with a page of its own. */
export async function serverStatus(address: string): Promise<ServerStatus> {
  const answer = await serverRequest(address, 'GET', '/api/status', null).catch((error) => {
    if (error instanceof ServerError) return null;
    throw error;
  });
  const { needsSetup, pdf = true } = aStatus(answer) ?? {};
  if (needsSetup === undefined) throw noServerAt(address);
  return { needsSetup, pdf };
}

export function serverLogin(address: string, email: string, password: string): Promise<ServerSession> {
  return beginSession(address, '/api/login', { email, password });
}

/** Makes the first administrator of a server that has no accounts, and signs in as that. */
export function serverSetup(address: string, email: string, name: string, password: string): Promise<ServerSession> {
  return beginSession(address, '/api/setup', { email, name, password });
}

const aSession = recordOf<ServerSession>({ token: aText, user: aSignedInUser }, ['token', 'user']);

async function beginSession(address: string, path: string, account: object): Promise<ServerSession> {
  return answerOf(address, aSession, await serverRequest(address, 'POST', path, null, account));
}

/** An answer in the shape in which a Vantrel Server gives it. What answers in another is none. */
export function answerOf<Answer>(address: string, shape: Shape<Answer>, answer: unknown): Answer {
  const shaped = shape(answer);
  if (shaped === undefined) throw noServerAt(address);
  return shaped;
}

/** The failure for an answer that no Vantrel Server would give. */
function noServerAt(address: string): Error {
  return new Error(`There is no Vantrel Server at ${address}, or it cannot answer.`);
}
