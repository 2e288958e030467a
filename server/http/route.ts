import type { IncomingMessage } from 'node:http';
import type { AccountRole } from '../../src/interchange/team/accounts';
import type { Account } from '../accounts/accounts';
import type { Services } from '../services';

/** One kind of request under /api. What it answers is sent as JSON, unless it is a `Response`; nothing gives 204. */
export type Route = { method: 'GET' | 'POST' | 'PUT' | 'DELETE'; path: string } & (
  | { access: 'anybody'; answer: (call: Call) => Promise<unknown> }
  | {
      /** The lowest role that may call it. */
      access: AccountRole;
      answer: (call: SignedInCall) => Promise<unknown>;
    }
);

export interface Call extends Services {
  /** What stands for ":id" in the path. */
  id: string;
  /** Its body has not been read. */
  request: IncomingMessage;
}

export interface SignedInCall extends Call {
  account: Account;
}

/** What stands behind the "?" of its address. */
export function queryOf({ url }: IncomingMessage): URLSearchParams {
  return new URL(url!, 'http://server').searchParams;
}

/** What anybody is told of a fault of the server itself; its log says more. */
export const ownFailure = 'The Vantrel Server failed. Try again, or have its log looked at.';

/** Ends a request with a status and a sentence for the user. Whatever else is thrown is the server's own failure. */
export class Refusal extends Error {
  readonly status: number;
  /** Further fields of the answer. */
  readonly details: object;

  constructor(status: number, sentence: string, details = {}) {
    super(sentence);
    this.status = status;
    this.details = details;
  }
}
