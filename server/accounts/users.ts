/*
 * Lists, saves and deletes accounts for administrators. Saving and deleting each run in one
 * transaction that locks the accounts first, so that the checks for a taken address and for a
 * remaining administrator hold until the commit. The change, the sessions it ends and its audit
 * entry are kept or undone together, as a refusal thrown inside rolls everything back.
 */
import { z } from 'zod';
import { roles, type SignedInUser } from '../../src/interchange/team/accounts';
import type { ServerUser } from '../../src/interchange/team/administration';
import { record } from '../audit/audit-log';
import type { Sql } from '../database/database';
import { bodyOf } from '../http/body';
import type { Call, Route, SignedInCall } from '../http/route';
import { Refusal } from '../refusal';
import { accountOfEmail, checkEmail, createAccount, emailKey, lockAccounts } from './accounts';
import { hashNewPassword } from './passwords';
import { endOtherSessions } from './sessions';
import { aSetup, forgetAttempts } from './sign-in';

/** How administrators look after the accounts. */
export const userRoutes: Route[] = [
  { method: 'GET', path: '/users', access: 'admin', answer: listUsers },
  { method: 'PUT', path: '/users/:id', access: 'admin', answer: saveUser },
  { method: 'DELETE', path: '/users/:id', access: 'admin', answer: deleteUser },
];

/**
 * Only the password may be missing, which leaves the old one in place. A missing name becomes
 * empty rather than staying as it was.
 */
const aChange = aSetup
  .partial({ password: true })
  .extend({ role: z.enum(roles), reason: z.string().max(500).default('') });

/**
 * Sorted by the lower-case key, so that capitals in an address do not affect the order.
 */
async function listUsers({ database }: Call): Promise<ServerUser[]> {
  return database.query('select id, email, name, role from accounts order by email_key');
}

/** Changes an account, or adds the one that is not there yet. */
async function saveUser({ database, vault, id, request, account }: SignedInCall): Promise<void> {
  const { password, reason, ...user } = await bodyOf(request, aChange);
  checkEmail(user.email);
  // Hashing is slow, so it is done before the transaction, where it would hold up everybody who
  // waits for the accounts. An empty password counts as none.
  const passwordHash = password ? await hashNewPassword(password) : null;
  await database.transaction(async (sql) => {
    await lockAccounts(sql);
    const sameEmail = await accountOfEmail(sql, user.email);
    // The account itself may have the address already, or Ben@ could not be changed to ben@.
    if (sameEmail && sameEmail.id !== id) throw new Refusal(409, `${sameEmail.email} has an account already.`);

    const [before] = await sql.query<SignedInUser>('select email, name, role from accounts where id = $1', [id]);
    if (before) {
      await sql.query(
        `update accounts
         set email = $2, email_key = $3, name = $4, role = $5, password_hash = coalesce($6, password_hash)
         where id = $1`,
        [id, user.email, emailKey(user.email), user.name, user.role, passwordHash],
      );
      // Asked after the update, so that the new role counts.
      await refuseWithoutAdministrator(sql);
      // Administrators who change their own account stay signed in where they do it; on another
      // account this ends all sessions.
      if (passwordHash || user.role !== before.role) await endOtherSessions(sql, id, request);
    } else if (passwordHash) await createAccount(sql, user, passwordHash, id);
    else throw new Refusal(400, 'A new account needs a password.');
    // Needed for a new account too, as failures are also counted for addresses without one.
    if (passwordHash) await forgetAttempts(sql, user.email);

    await record(sql, vault, {
      actor: account.email,
      action: before ? 'user.update' : 'user.create',
      target: before?.email ?? user.email,
      detail: {
        ...(before ? differences(before, user) : { name: user.name, role: user.role }),
        ...(before && passwordHash && { password: 'changed' }),
        ...(reason && { reason }),
      },
    });
  });
}

async function deleteUser({ database, vault, id, account }: SignedInCall): Promise<void> {
  await database.transaction(async (sql) => {
    await lockAccounts(sql);
    // The sessions go with it.
    const deletion = 'delete from accounts where id = $1 returning email, name, role';
    const [gone] = await sql.query<SignedInUser>(deletion, [id]);
    // An id without an account is no error and leaves no entry in the log, so a deletion can be
    // repeated.
    if (!gone) return;
    await refuseWithoutAdministrator(sql);
    const { email: target, ...detail } = gone;
    await record(sql, vault, { actor: account.email, action: 'user.delete', target, detail });
  });
}

/** Takes a change back that has left no administrator. Without any account, whoever comes first could set up the server. */
async function refuseWithoutAdministrator(sql: Sql): Promise<void> {
  if ((await sql.query("select 1 from accounts where role = 'admin' limit 1")).length > 0) return;
  throw new Refusal(409, 'This is the only administrator. Make somebody else an administrator first.');
}

/** What a change does to an account, such as "planner → viewer". */
function differences(before: SignedInUser, after: SignedInUser): object {
  // Compared to the letter, so Ben@ → ben@ is a change although both have the same key.
  const changed = (['email', 'name', 'role'] as const).filter((field) => after[field] !== before[field]);
  return Object.fromEntries(changed.map((field) => [field, `${before[field]} → ${after[field]}`]));
}
