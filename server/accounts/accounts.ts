import { makeId } from '../../src/basics/ids';
import type { SignedInUser } from '../../src/interchange/team/accounts';
import type { Sql } from '../database/database';
import { Refusal } from '../refusal';

export interface Account extends SignedInUser {
  id: string;
}

interface StoredAccount extends Account {
  passwordHash: string;
}

/** Whether the server has no account at all. */
export async function needsSetup(sql: Sql): Promise<boolean> {
  return (await sql.query('select 1 from accounts limit 1')).length === 0;
}

/**
 * Lets nobody else change accounts until the transaction is over. It comes first there, as whoever signs in also touches
 * accounts before sessions.
 */
export async function lockAccounts(sql: Sql): Promise<void> {
  await sql.query('lock table accounts in exclusive mode');
}

/** Adds an account, with what `hashPassword` has made of its password. */
export async function createAccount(
  sql: Sql,
  user: SignedInUser,
  passwordHash: string,
  id = makeId('usr'),
): Promise<Account> {
  const { email, name, role } = user;
  await sql.query(
    'insert into accounts (id, email, email_key, name, role, password_hash) values ($1, $2, $3, $4, $5, $6)',
    [id, email, emailKey(email), name, role, passwordHash],
  );
  return { id, email, name, role };
}

/** The account of an e-mail address, in whatever case it is written. */
export async function accountOfEmail(sql: Sql, email: string): Promise<StoredAccount | undefined> {
  const [account] = await sql.query<StoredAccount>(
    'select id, email, name, role, password_hash as "passwordHash" from accounts where email_key = $1',
    [emailKey(email)],
  );
  return account;
}

/** Refuses what cannot be an e-mail address. */
export function checkEmail(email: string): void {
  if (!/^[^\s@]+@[^\s@]+$/.test(email)) throw new Refusal(400, 'The email address is invalid.');
}

/** What all spellings of an address have in common. The database's own `lower` would depend on its locale. */
export function emailKey(email: string): string {
  return email.toLowerCase();
}
