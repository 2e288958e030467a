import { randomBytes } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { ServerSession } from '../../src/interchange/team/accounts';
import type { Sql } from '../database/database';
import { sha256 } from '../secrets/sha256';
import type { Account } from './accounts';

/** A session ends when it has not been used for so long. */
const idleTime = '30 days';

/** Signs an account in. Only the hash of the token is kept. */
export async function beginSession(sql: Sql, { id, email, name, role }: Account): Promise<ServerSession> {
  const token = randomBytes(32).toString('base64url');
  await sql.query('insert into sessions (token_hash, account_id) values ($1, $2)', [sha256(token), id]);
  await sql.query('delete from sessions where used_at < now() - $1::interval', [idleTime]);
  return { token, user: { email, name, role } };
}

/** The account behind a token as it is now, unless the session has ended. Asking counts as a use. */
export async function accountOfToken(sql: Sql, token: string): Promise<Account | undefined> {
  const hash = sha256(token);
  const [found] = await sql.query<Account & { stale: boolean }>(
    `select id, email, name, role, used_at < now() - interval '1 minute' as stale
     from sessions join accounts on id = account_id
     where token_hash = $1 and used_at >= now() - $2::interval`,
    [hash, idleTime],
  );
  if (!found) return undefined;
  const { stale, ...account } = found;
  if (stale) await sql.query('update sessions set used_at = now() where token_hash = $1', [hash]);
  return account;
}

/** Ends the session that a request belongs to. */
export async function endSession(sql: Sql, request: IncomingMessage): Promise<void> {
  await sql.query('delete from sessions where token_hash = $1', [ownHash(request)]);
}

/** Signs an account out everywhere else. */
export async function endOtherSessions(sql: Sql, accountId: string, request: IncomingMessage): Promise<void> {
  await sql.query('delete from sessions where account_id = $1 and token_hash <> $2', [accountId, ownHash(request)]);
}

function ownHash({ headers }: IncomingMessage): string {
  return sha256(tokenIn(headers.authorization) ?? '');
}

/** The token in the header "Authorization" of a request. */
export function tokenIn(authorization: string | undefined): string | undefined {
  return authorization?.match(/^Bearer (\S+)$/i)?.[1];
}
