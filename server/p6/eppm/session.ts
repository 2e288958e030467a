import { stripTrailingSlashes, webPageAt } from '../../../src/basics/web-address';
import type { P6Connection } from '../../../src/interchange/team/connections';
import { P6Failure } from '../failure';
import { patience } from '../reach';
import { type HttpRequest, httpAnswer } from './http';

/** P6 EPPM after the sign-in. */
export interface P6Session {
  /** The body of an answer. When P6 refuses, the failure says that it "refuses to" do what the purpose names. */
  ask: (purpose: string, path: string, request?: P6Request) => Promise<Buffer>;
  /** Never fails. */
  signOut: () => Promise<void>;
}

interface P6Request extends Partial<Pick<HttpRequest, 'method' | 'patienceMs'>> {
  query?: Record<string, string>;
  /** Sent as JSON. */
  json?: unknown;
}

export async function signIn(connection: P6Connection): Promise<P6Session> {
  const { auth, database, user = '', password = '', caCert } = connection;
  const token = (connection.token ?? '').replace(/\s+/g, '');
  const base = restAddress(connection);
  const cookies = new Map<string, string>();
  const usesToken = auth === 'bearer';
  const authToken = Buffer.from(`${user}:${password}`).toString('base64');

  // As a token has that was copied from where it ends in "…". No request can hold it.
  if (usesToken && /[^ -~]/.test(token)) throw wrongToken();

  const send = async (path: string, request: P6Request, signInHeaders = {}) => {
    const { method = 'GET', patienceMs = patience.answerMs, query = {}, json } = request;
    const url = new URL(base + path);
    // P6 takes blanks only as "%20", and `searchParams` would write "+".
    url.search = Object.entries(query)
      .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
      .join('&');
    const headers: Record<string, string> = { Accept: 'application/json, */*;q=0.8', ...signInHeaders };
    if (cookies.size > 0) headers.Cookie = [...cookies].map(([name, value]) => `${name}=${value}`).join('; ');
    if (usesToken) headers.Authorization = `Bearer ${token}`;
    if (json !== undefined) headers['Content-Type'] = 'application/json';
    const body = json === undefined ? '' : JSON.stringify(json);
    const answer = await httpAnswer(url, { method, headers, body, caCert, patienceMs });
    for (const cookie of answer.cookies) {
      const [, name, value] = /^([^=;]+)=([^;]*)/.exec(cookie) ?? [];
      if (name) cookies.set(name, value);
    }
    return answer;
  };
  const wordsOf = (body: Buffer) => refusalWords(body, [password, token, authToken, ...cookies.values()]);

  // With a token there is no sign-in, but a small question shows whether P6 accepts it.
  const { status, body } = usesToken
    ? await send('/project/fields', { patienceMs: patience.signInMs })
    : await send(
        '/login',
        { method: 'POST', query: database ? { DatabaseName: database } : {}, patienceMs: patience.signInMs },
        { authToken },
      );
  if (status === 401 || status === 403) throw usesToken ? wrongToken() : wrongAccount(user, wordsOf(body));
  if (status === 404 || (status < 400 && isWebPage(body))) throw notP6(base);
  if (status >= 400) {
    throw new P6Failure(
      `P6 refuses the sign-in to the database "${database ?? ''}" with error ${status}${wordsOf(body)}.`,
      'Compare the database name with the one on the P6 sign-in page.',
    );
  }

  return {
    ask: async (purpose, path, request = {}) => {
      const { status, body } = await send(path, request);
      if (status >= 400) {
        const sentence = `P6 refuses to ${purpose}: error ${status}${wordsOf(body)}.`;
        throw new P6Failure(sentence, status < 500 ? neededPrivileges : 'The log of the P6 server tells more.');
      }
      if (isWebPage(body)) throw notP6(base);
      return body;
    },
    signOut: async () => {
      if (usesToken) return;
      // The work is done or has failed by now; P6 ends a forgotten session by itself.
      await send('/logout', { method: 'POST', patienceMs: 5000 }).catch(() => {});
    },
  };
}

export const neededPrivileges =
  'In P6, an import takes the project privilege "Export Project Data", and progress the one to edit activities.';

function notP6(address: string): P6Failure {
  return new P6Failure(
    `There is no REST interface of P6 at ${address}.`,
    'Compare it with the address that a browser opens P6 at. It ends in "/p6ws/restapi".',
  );
}

function wrongAccount(user: string, words: string): P6Failure {
  return new P6Failure(
    `P6 does not accept the user "${user}" with this password${words}.`,
    'Try them on the P6 sign-in page. In P6, the user also needs access to the module "Web Services".',
  );
}

function wrongToken(): P6Failure {
  return new P6Failure(
    'P6 does not accept the token.',
    'Tokens end after some time. Have a new one made, and enter all of it in the connection.',
  );
}

/** The address of the REST interface, without what may stand around it, such as a password. */
export function restAddress({ url = '' }: P6Connection): string {
  const address = webPageAt(url.trim());
  if (!address) {
    throw new P6Failure(
      'The connection has no REST API address that begins with https://.',
      'It looks like the address of P6 in the browser, and ends in "/p6ws/restapi".',
    );
  }
  return address.origin + stripTrailingSlashes(address.pathname);
}

function isWebPage(body: Buffer): boolean {
  return /^\s*<(!doctype|html)/i.test(body.toString('latin1', 0, 200));
}

/** What P6 says to a refusal, in brackets, if that is short. Whatever repeats a secret is kept quiet. */
function refusalWords(body: Buffer, secrets: string[]): string {
  if (body.length > 2000 || isWebPage(body)) return '';
  const text = body.toString();
  let words: unknown = text;
  try {
    const answer = JSON.parse(text);
    words = answer.message ?? answer.error ?? text;
  } catch {
    // Then P6 has answered a plain text.
  }
  const line = String(words).replace(/\s+/g, ' ').trim().replace(/\.$/, '');
  const isTold = line !== '' && line.length <= 300 && !secrets.some((secret) => secret && line.includes(secret));
  return isTold ? ` (${line})` : '';
}
