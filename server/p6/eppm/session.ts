import { webPageAt } from '../../../src/basics/web-address';
import type { P6Connection } from '../../../src/interchange/team/connections';
import { noInterface, P6Failure, webPage } from './failure';
import { type HttpRequest, httpAnswer } from './http';

/** P6 after the sign-in. */
export interface P6Session {
  /** The body of an answer. Rejects with a sentence when P6 refuses: it "refuses to" do what the purpose says. */
  ask: (purpose: string, path: string, request?: P6Request) => Promise<Buffer>;
}

export interface P6Request extends Pick<HttpRequest, 'method' | 'patience' | 'isTrial'> {
  query?: Record<string, string | undefined>;
  /** Sent as JSON. */
  json?: unknown;
}

export interface OpenSession extends P6Session {
  /** Never fails. */
  signOut: () => Promise<void>;
}

/** Signs in, does some work and signs out, also when the work has failed. */
export async function signedIn<Result>(
  connection: P6Connection,
  work: (p6: P6Session) => Promise<Result>,
): Promise<Result> {
  const session = await signIn(connection);
  try {
    return await work(session);
  } finally {
    await session.signOut();
  }
}

export async function signIn(connection: P6Connection): Promise<OpenSession> {
  const { auth, database, user = '', password = '', token = '', caCert } = connection;
  const base = addressOf(connection);
  const cookies = new Map<string, string>();
  const usesToken = auth === 'bearer';
  const authToken = Buffer.from(`${user}:${password}`).toString('base64');

  const send = async (
    path: string,
    { query = {}, json, ...request }: P6Request & Pick<HttpRequest, 'isAlive'>,
    signInHeaders = {},
  ) => {
    const url = new URL(base + path);
    // P6 takes blanks only as "%20", and `searchParams` would write "+".
    const pairs = Object.entries(query).filter(([, value]) => value);
    url.search = pairs.map(([name, value]) => `${name}=${encodeURIComponent(value!)}`).join('&');
    const headers: Record<string, string> = { Accept: 'application/json, */*;q=0.8', ...signInHeaders };
    if (cookies.size > 0) headers.Cookie = [...cookies].map(([name, value]) => `${name}=${value}`).join('; ');
    if (usesToken) headers.Authorization = `Bearer ${token.replace(/\s+/g, '')}`;
    if (json !== undefined) headers['Content-Type'] = 'application/json';
    const body = json === undefined ? '' : JSON.stringify(json);
    const answer = await httpAnswer(url, { ...request, caCert, headers, body });
    for (const cookie of answer.cookies) {
      const [, name, value] = /^\s*([^=;]+)=([^;]*)/.exec(cookie) ?? [];
      if (name) cookies.set(name, value);
    }
    return answer;
  };
  const wordsOf = (body: Buffer) => refusalWords(body, [password, token, authToken, ...cookies.values()]);

  // With a token there is no sign-in, but a small question shows whether P6 accepts it.
  const { status, body } = usesToken
    ? await send(smallQuestion, {})
    : await send('/login', { method: 'POST', query: { DatabaseName: database } }, { authToken });
  if (status === 404) throw noInterface();
  if (isWebPage(body)) throw webPage(status);
  if (status === 401 || status === 403) throw usesToken ? endedToken() : wrongAccount(wordsOf(body));
  if (status >= 400) {
    const sentence = `P6 refuses the sign-in with error ${status}${wordsOf(body)}.`;
    throw new P6Failure(sentence, 'Compare the database name with the one on the P6 sign-in page.');
  }

  // P6 may work for minutes before it sends any of a large project. That it still does shows in a small question.
  const isAlive = () => send(smallQuestion, { patience: 20_000 });
  return {
    ask: async (purpose, path, request = {}) => {
      const waiting = request.patience === undefined ? { patience: 20_000, isAlive } : {};
      const { status, body } = await send(path, { ...request, ...waiting });
      if (status >= 400) {
        const sentence = `P6 refuses to ${purpose}: error ${status}${wordsOf(body)}.`;
        throw new P6Failure(sentence, status < 500 ? accessHint : 'The log of the P6 server tells more.', status);
      }
      if (isWebPage(body)) throw webPage(status);
      return body;
    },
    signOut: async () => {
      if (usesToken) return;
      // The work is done or has failed by now; P6 ends a forgotten session by itself.
      await send('/logout', { method: 'POST', patience: 5000 }).catch(() => {});
    },
  };
}

const smallQuestion = '/project/fields';

const accessHint = 'See what the user may do in P6, and in which projects.';

function wrongAccount(words: string): P6Failure {
  return new P6Failure(
    `P6 does not accept this user name and password${words}.`,
    'Try them on the P6 sign-in page. In P6, the user also needs access to the module "Web Services".',
  );
}

function endedToken(): P6Failure {
  return new P6Failure(
    'P6 does not accept the token.',
    'Tokens end after some time. Have a new one made, and enter it in the connection.',
  );
}

/** The address of the REST interface, without what may stand around it, such as a password. */
export function addressOf({ url = '' }: P6Connection): string {
  const address = webPageAt(url.trim());
  if (!address) {
    throw new P6Failure(
      'The connection has no REST API address that begins with https://.',
      'It looks like the address of P6 in the browser, and ends in "/p6ws/restapi".',
    );
  }
  return address.origin + address.pathname.replace(/\/+$/, '');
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
