import { X509Certificate } from 'node:crypto';
import { once } from 'node:events';
import { request as httpRequest, type IncomingMessage } from 'node:http';
import { request as httpsRequest } from 'node:https';
import { buffer } from 'node:stream/consumers';
import { rootCertificates } from 'node:tls';
import { networkFailure, noAnswer, P6Failure } from '../failure';

export interface HttpRequest {
  method: 'GET' | 'POST' | 'PUT';
  headers: Record<string, string>;
  body: string;
  /** The company's own root certificate. */
  caCert: string | undefined;
  /** How long P6 may be silent. */
  patienceMs: number;
}

interface HttpAnswer {
  status: number;
  cookies: string[];
  body: Buffer;
}

const certificateHint =
  'If that is the company\'s own authority, paste its root certificate under "Company certificate".';

/** Sends one request. It follows no redirection, as that could take the sign-in along to another server. */
export async function httpAnswer(url: URL, request: HttpRequest): Promise<HttpAnswer> {
  const { method, headers, body, caCert, patienceMs } = request;
  // Each request has a connection of its own: P6 may close an idle one in the moment in which it is used again.
  const options = { method, headers, agent: false, timeout: patienceMs, ...trusting(caCert) };
  const sending = (url.protocol === 'https:' ? httpsRequest : httpRequest)(url, options);
  let isSilent = false;
  sending.on('timeout', () => {
    isSilent = true;
    sending.destroy();
  });
  // What fails once the answer has begun is heard below, while it is read.
  sending.on('error', () => {});
  sending.end(body);
  try {
    const [response] = (await once(sending, 'response')) as [IncomingMessage];
    const status = response.statusCode!;
    if (status >= 300 && status < 400) throw redirected(url, response.headers.location);
    return { status, cookies: response.headers['set-cookie'] ?? [], body: await buffer(response) };
  } catch (error) {
    throw isSilent ? noAnswer(url.host) : networkFailure(error, url.host, certificateHint);
  } finally {
    sending.destroy();
  }
}

/** Trust in a company's own authority comes on top of the usual ones. */
function trusting(caCert = ''): { ca?: string[] } {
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

/** Only the place is told: what follows it may hold a key. */
function redirected(from: URL, to = ''): P6Failure {
  const target = URL.canParse(to, from) ? new URL(to, from) : null;
  const place = target ? `${target.origin}${target.pathname}` : 'another address';
  return new P6Failure(
    `${from.host} refers to ${place} instead of answering.`,
    'Give the connection the address at which P6 itself answers, without a sign-in page before it.',
  );
}
