/*
 * Turns what goes wrong on the way to P6 into a `P6Failure` that a person can read. Error codes of
 * Node's network and TLS layers are looked up in one table, whose entries complete a sentence that
 * begins with the place, and `noAnswer` words a timeout from the same entry as `ETIMEDOUT`.
 */
import { codeOf } from '../log';
import { Refusal } from '../refusal';

/** Why P6 did not do what it was asked, and what can be done about it. */
export class P6Failure extends Refusal {
  readonly sentence: string;
  readonly hint: string | undefined;

  constructor(sentence: string, hint?: string) {
    // The message joins both parts for whoever shows it whole. They are also kept apart, so that
    // `sendProgress` can put its own words before the sentence and pass the hint on unchanged.
    super(502, hint ? `${sentence} ${hint}` : sentence);
    this.sentence = sentence;
    this.hint = hint;
  }
}

type Problem = [is: string, hint?: string];

const silent: Problem = [
  'does not answer in time',
  'See that P6 is running and not overloaded, and that no firewall stands between it and the Vantrel Server.',
];
const notEncrypting: Problem = [
  'does not encrypt on this port',
  'See whether the port is right, and whether the address of P6 in the browser begins with http://.',
];
/**
 * Has no hint of its own, so the `certificateHint` of the caller takes its place in
 * `networkFailure`.
 */
const untrusted: Problem = ['has a certificate from an authority that is not trusted here'];

const problems: Record<string, Problem> = {
  ENOTFOUND: ['cannot be found in the network', 'The Vantrel Server must be able to look the name up.'],
  ECONNREFUSED: [
    'takes no connections',
    'See that P6 is running, that the port is right, and that no firewall stands before it.',
  ],
  ECONNRESET: [
    'has broken off the connection',
    'See that P6 is running, that the port is right, and whether the address of P6 begins with https://.',
  ],
  ETIMEDOUT: silent,
  EPROTO: notEncrypting,
  ERR_SSL_WRONG_VERSION_NUMBER: notEncrypting,
  CERT_HAS_EXPIRED: ['has a certificate that has expired', 'It needs a new one.'],
  ERR_TLS_CERT_ALTNAME_INVALID: ['has a certificate for another name', 'Use the name that stands in the certificate.'],
  DEPTH_ZERO_SELF_SIGNED_CERT: untrusted,
  SELF_SIGNED_CERT_IN_CHAIN: untrusted,
  UNABLE_TO_GET_ISSUER_CERT: untrusted,
  UNABLE_TO_GET_ISSUER_CERT_LOCALLY: untrusted,
  UNABLE_TO_VERIFY_LEAF_SIGNATURE: untrusted,
};

/** What a failure on the way to a place means. One without a code is none of the network, and stays what it is. */
export function networkFailure(error: unknown, place: string, certificateHint?: string): unknown {
  const code = codeOf(error);
  if (error instanceof P6Failure || code === undefined) return error;
  // `Object.hasOwn` keeps inherited names such as `toString` from passing as entries. An unlisted
  // code is shown in brackets, with the hint for silence: `EHOSTUNREACH` gives "cannot be reached
  // (EHOSTUNREACH)".
  const [is, hint = certificateHint] = Object.hasOwn(problems, code)
    ? problems[code]
    : [`cannot be reached (${code})`, silent[1]];
  return new P6Failure(`${place} ${is}.`, hint);
}

export function noAnswer(place: string): P6Failure {
  const [is, hint] = silent;
  return new P6Failure(`${place} ${is}.`, hint);
}
