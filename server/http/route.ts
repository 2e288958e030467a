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
