import type { SmtpSettings } from '../../src/interchange/team/connections';
import type { Sql } from '../database/database';
import { readSetting, writeSetting } from '../database/stored-settings';
import { Refusal } from '../refusal';
import type { Vault } from '../secrets/vault';

type StoredMailAccount = Omit<SmtpSettings, 'password'> & { sealedPassword: string };

/** The account through which the server sends mail, without its password; undefined as long as none is set. */
export async function readMailAccount(sql: Sql): Promise<SmtpSettings | undefined> {
  const stored = await readSetting<StoredMailAccount>(sql, 'smtp');
  if (!stored) return undefined;
  const { sealedPassword, ...account } = stored;
  return { ...account, password: '' };
}

export async function writeMailAccount(sql: Sql, vault: Vault, { password, ...account }: SmtpSettings): Promise<void> {
  const sealedPassword = vault.seal(password, account.host, account.user);
  await writeSetting(sql, 'smtp', { ...account, sealedPassword } satisfies StoredMailAccount);
}

/**
 * An account with its password: the one that was typed, else the stored one. That opens only for the server and the
 * username that it was saved for, so nobody can have it sent elsewhere.
 */
export async function withPassword(sql: Sql, vault: Vault, account: SmtpSettings): Promise<SmtpSettings> {
  const { host, user, password } = account;
  if (!user) return { ...account, password: '' };
  if (password) return account;
  const stored = await readSetting<StoredMailAccount>(sql, 'smtp');
  const opened = stored && vault.open(stored.sealedPassword, host, user);
  if (opened) return { ...account, password: opened };
  throw new Refusal(400, `The password of ${user} at ${host} is not stored. Type it in Settings → Email.`);
}
