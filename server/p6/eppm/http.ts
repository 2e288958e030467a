import { X509Certificate } from 'node:crypto';
import { once } from 'node:events';
import { request as httpRequest, type IncomingMessage } from 'node:http';
import { request as httpsRequest } from 'node:https';
import { rootCertificates } from 'node:tls';
import { networkFailure, noAnswer, P6Failure } from './failure';

export interface HttpRequest {
  method?: 'GET' | 'POST' | 'PUT';
  headers?: Record<string, string>;
  body?: string;
  /** The company's own root certificate. */
  caCert?: string | undefined;
  /** How long P6 may take, in milliseconds. */
  patience?: number;
  /** For work that keeps P6 busy for long: it may go on as long as this, tried whenever the patience ends, succeeds. */
  isAlive?: () => Promise<unknown>;
  /** Only the status of a good answer is wanted: the rest is not waited for. */
  isTrial?: boolean;
}

export interface HttpAnswer {
  status: number;
  cookies: string[];
  body: Buffer;
}

/** A sign-out may still follow, and all of it is to end within a minute. */
const usualPatience = 45_000;

/** So many bytes earn an answer that goes on arriving its time anew. */
const livelyAnswer = 250_000;

/** However alive P6 is, no answer begins later than this. */
const longestWork = 10 * 60_000;

/** Trust in a company's own authority comes on top of the usual ones. */
export function trusting(caCert = ''): { ca?: string[] } {
  if (caCert.trim() === '') return {};
  try {
    new X509Certificate(caCert);
  } catch {
    throw new P6Failure(
      'The company certificate in the connection cannot be read.',
      'Export the root certificate as Base-64 (PEM), and paste all of it.',
    );
  }
  return { ca: [...rootCertificates, caCert] };
}

/** Sends one request. It follows no redirection, as that could take the sign-in along to another server. */
export async function httpAnswer(url: URL, request: HttpRequest = {}): Promise<HttpAnswer> {
  const { method = 'GET', headers, body, caCert, patience = usualPatience, isAlive, isTrial } = request;
  const giveUp = new AbortController();
  const begun = Date.now();
  let hasBegun = false;
  const timer = setTimeout(async () => {
    if (!isAlive || hasBegun || Date.now() - begun > longestWork) return giveUp.abort();
    try {
      await isAlive();
    } catch {
      if (!hasBegun) return giveUp.abort();
    }
    // All of the answer may have come meanwhile.
    if (!giveUp.signal.aborted) timer.refresh();
  }, patience);
  try {
    // Each request has a connection of its own: P6 may close an idle one in the moment in which it is used again.
    const options = { method, headers, agent: false, signal: giveUp.signal, ...trusting(caCert) };
    const sending = (url.protocol === 'https:' ? httpsRequest : httpRequest)(url, options);
    // What fails once the answer has begun is heard below, while it is read.
    sending.on('error', () => {});
    sending.end(body);
    const [response] = (await once(sending, 'response')) as [IncomingMessage];
    hasBegun = true;
    const status = response.statusCode!;
    const cookies = response.headers['set-cookie'] ?? [];
    if (status >= 300 && status < 400) throw redirected(url, response.headers.location);
    if (isTrial && status < 300) return { status, cookies, body: Buffer.alloc(0) };
    const chunks: Buffer[] = [];
    let lately = 0;
    for await (const chunk of response) {
      chunks.push(chunk);
      lately += chunk.length;
      if (lately < livelyAnswer) continue;
      lately = 0;
      timer.refresh();
    }
    return { status, cookies, body: Buffer.concat(chunks) };
  } catch (error) {
    throw giveUp.signal.aborted ? noAnswer(url.host) : networkFailure(error, url.host);
  } finally {
    clearTimeout(timer);
    giveUp.abort();
  }
}

/** Only the place is told: what follows it may hold a key. */
function redirected(from: URL, to = ''): P6Failure {
  const target = URL.canParse(to, from) ? new URL(to, from) : null;
  const place = target ? `${target.origin}${target.pathname}` : 'another address';
  return new P6Failure(
    `${from.host} refers to ${place} instead of answering.`,
    'Give the connection the address at which P6 itself answers, without a sign-in page before it.',
  );
}
