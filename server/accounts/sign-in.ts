import { z } from 'zod';
import type { ServerSession, ServerStatus } from '../../src/interchange/team/accounts';
import { record, recordAlone } from '../audit/audit-log';
import type { Database, Sql } from '../database/database';
import { aPlainText, bodyOf, kilobyte } from '../http/body';
import type { Call, Route } from '../http/route';
import { Refusal } from '../refusal';
import { findBrowser } from '../reports/printer';
import { sha256 } from '../secrets/sha256';
import type { Vault } from '../secrets/vault';
import { accountOfEmail, checkEmail, createAccount, emailKey, lockAccounts, needsSetup } from './accounts';
import { hashNewPassword, passwordMatches, takingPassword } from './passwords';
import { beginSession, endSession } from './sessions';

/** Signing out is the only one of them that needs a token. */
export const signInRoutes: Route[] = [
  { method: 'GET', path: '/status', access: 'anybody', answer: status },
  { method: 'POST', path: '/setup', access: 'anybody', answer: setUp },
  { method: 'POST', path: '/login', access: 'anybody', answer: logIn },
  {
    method: 'POST',
    path: '/logout',
    access: 'viewer',
    answer: ({ database, request }) => endSession(database, request),
  },
];

const allowedFailures = 10;
const lockMinutes = 15;

/** Anybody can send these, so they must cost next to nothing to hold and to read. */
const largestBody = 16 * kilobyte;

const aLogin = z.object({ email: z.string().trim().max(254).pipe(aPlainText), password: z.string().max(1000) });
export const aSetup = aLogin.extend({ name: aPlainText.trim().max(200).default('') });

async function status({ database }: Call): Promise<ServerStatus> {
  return { needsSetup: await needsSetup(database), pdf: (await findBrowser()) !== null };
}

async function setUp({ database, vault, request }: Call): Promise<ServerSession> {
  await refuseWhenSetUp(database);
  const { email, name, password } = await bodyOf(request, aSetup, largestBody);
  checkEmail(email);
  const hash = await takingPassword(() => hashNewPassword(password));
  return database.transaction(async (sql) => {
    await lockAccounts(sql);
    await refuseWhenSetUp(sql);
    const session = await beginSession(sql, await createAccount(sql, { email, name, role: 'admin' }, hash));
    await record(sql, vault, { actor: email, action: 'setup.admin' });
    return session;
  });
}

async function refuseWhenSetUp(sql: Sql): Promise<void> {
  if (await needsSetup(sql)) return;
  throw new Refusal(403, 'This server has its administrator and cannot be set up again. Sign in instead.');
}

async function logIn({ database, vault, request }: Call): Promise<ServerSession> {
  // Only with its body: whoever sends that slowly takes no place.
  const login = await bodyOf(request, aLogin, largestBody);
  return takingPassword(() => tryPassword(database, vault, login));
}

async function tryPassword(
  database: Database,
  vault: Vault,
  { email, password }: z.infer<typeof aLogin>,
): Promise<ServerSession> {
  const account = await accountOfEmail(database, email);
  // People now and then type their password into this field, so the log is told only the address of an account.
  const actor = account?.email ?? 'unknown';
  await countAttempt(database, vault, actor, email);
  const matches = await passwordMatches(password, account?.passwordHash);
  if (!account || !matches) {
    await recordAlone(database, vault, { actor, action: 'login.failed' });
    throw wrongPassword();
  }
  return database.transaction(async (sql) => {
    // An administrator may have changed the password while it was checked, and with that ended all sessions.
    const unchanged = 'select 1 from accounts where id = $1 and password_hash = $2 for share';
    if ((await sql.query(unchanged, [account.id, account.passwordHash])).length === 0) throw wrongPassword();
    await forgetAttempts(sql, email);
    const session = await beginSession(sql, account);
    await record(sql, vault, { actor, action: 'login.ok' });
    return session;
  });
}

/** Lets an address be tried again, also when it was locked. */
export async function forgetAttempts(sql: Sql, email: string): Promise<void> {
  await sql.query('delete from sign_in_attempts where email_hash = $1', [attemptsKey(email)]);
}

/** Hashed, as it may be a password that was typed into the wrong field. */
function attemptsKey(email: string): string {
  return sha256(emailKey(email));
}

function wrongPassword(): Refusal {
  return new Refusal(401, 'Wrong email or password.');
}

/**
 * Refuses when an address has had its attempts. One is counted before its password is looked at, or a thousand sent
 * at once would all be tried; and for any address, or the lock would tell which have an account.
 */
async function countAttempt(database: Database, vault: Vault, actor: string, email: string): Promise<void> {
  await database.query('delete from sign_in_attempts where last_at < now() - make_interval(mins => $1)', [lockMinutes]);
  // Counting writes to the disk even where it changes nothing, and saves would wait for that.
  const isLocked = 'select 1 from sign_in_attempts where email_hash = $1 and attempts > $2';
  if ((await database.query(isLocked, [attemptsKey(email), allowedFailures])).length > 0) throw locked();
  const [counted] = await database.query<{ attempts: number }>(
    `insert into sign_in_attempts as earlier (email_hash) values ($1)
     on conflict (email_hash) do update set attempts = earlier.attempts + 1, last_at = now()
     where earlier.attempts <= $2
     returning attempts`,
    [attemptsKey(email), allowedFailures],
  );
  if (counted && counted.attempts <= allowedFailures) return;
  // Only the first that is refused: nobody can flood the log through a locked address.
  if (counted) await recordAlone(database, vault, { actor, action: 'login.locked' });
  throw locked();
}

function locked(): Refusal {
  return new Refusal(429, `Too many failed sign-ins. Try again in ${lockMinutes} minutes.`);
}
