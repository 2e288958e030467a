import { Refusal } from '../../http/route';
import { codeOf, reasonOf } from '../../log';

/** Why P6 did not do what it was asked: a sentence for the planner, and a hint for whoever looks after P6. */
export class P6Failure extends Refusal {
  readonly hint: string | undefined;
  /** The status of an answer that does not hold what was asked for. */
  readonly refusedWith: number | undefined;

  constructor(sentence: string, hint?: string, refusedWith?: number) {
    super(502, sentence);
    this.hint = hint;
    this.refusedWith = refusedWith;
  }
}

export function hintOf(error: unknown): string | undefined {
  return error instanceof P6Failure ? error.hint : undefined;
}

const addressHint = 'Compare the address with the one that a browser opens P6 at. It ends in "/p6ws/restapi".';
const firewallHint = 'See that P6 is running, and that no firewall stands between it and the Vantrel Server.';
const certificateHint =
  'If the certificate comes from the company\'s own authority, paste its root certificate under "Company certificate".';

type Explanation = [sentence: (host: string) => string, hint: string];

const notSecure: Explanation = [
  (host) => `${host} does not speak HTTPS.`,
  'See whether the port is right, and whether the address of P6 in the browser begins with http://.',
];

const networkFailures: Record<string, Explanation> = {
  ENOTFOUND: [(host) => `There is no server named ${host}.`, addressHint],
  EAI_AGAIN: [
    (host) => `The address of ${host} cannot be looked up.`,
    'See that the name service of the network works.',
  ],
  ECONNREFUSED: [(host) => `Nothing answers at ${host}.`, firewallHint],
  EHOSTUNREACH: [(host) => `No way leads to ${host}.`, firewallHint],
  ENETUNREACH: [(host) => `No way leads to ${host}.`, firewallHint],
  ETIMEDOUT: [(host) => `${host} does not answer.`, firewallHint],
  ECONNRESET: [
    (host) => `${host} has broken off the connection.`,
    'See whether the address begins with https:// as that of P6 in the browser does, and that P6 is running.',
  ],
  EPROTO: notSecure,
  ERR_SSL_WRONG_VERSION_NUMBER: notSecure,
  CERT_HAS_EXPIRED: [(host) => `The certificate of ${host} has expired.`, 'The P6 server needs a new one.'],
  CERT_NOT_YET_VALID: [(host) => `The certificate of ${host} is not valid yet.`, 'Compare the clocks of both servers.'],
  ERR_TLS_CERT_ALTNAME_INVALID: [
    (host) => `The certificate of ${host} is made out to another name.`,
    'Use the name that stands in the certificate.',
  ],
  DEPTH_ZERO_SELF_SIGNED_CERT: [untrusted, certificateHint],
  SELF_SIGNED_CERT_IN_CHAIN: [untrusted, certificateHint],
  UNABLE_TO_GET_ISSUER_CERT: [untrusted, certificateHint],
  UNABLE_TO_GET_ISSUER_CERT_LOCALLY: [untrusted, certificateHint],
  UNABLE_TO_VERIFY_LEAF_SIGNATURE: [
    untrusted,
    `${certificateHint} Otherwise the P6 server does not send its intermediate certificate.`,
  ],
};

function untrusted(host: string): string {
  return `The certificate of ${host} comes from an authority that is not trusted here.`;
}

/** A failure of the network on the way to a host. */
export function networkFailure(error: unknown, host: string): P6Failure {
  if (error instanceof P6Failure) return error;
  const code = codeOf(error);
  if (code === undefined || !Object.hasOwn(networkFailures, code)) {
    return new P6Failure(`${host} cannot be reached (${code ?? reasonOf(error)}).`, firewallHint);
  }
  const [sentence, hint] = networkFailures[code];
  return new P6Failure(sentence(host), hint);
}

export function noAnswer(host: string): P6Failure {
  return new P6Failure(`${host} does not answer in time.`, firewallHint);
}

export function webPage(status: number): P6Failure {
  return new P6Failure('A web page answers at this address, not the REST interface of P6.', addressHint, status);
}

export function noInterface(): P6Failure {
  return new P6Failure('There is no REST interface of P6 at this address.', addressHint);
}

export function noProject(): P6Failure {
  return new P6Failure('P6 has no such project any more. List the projects again.');
}
