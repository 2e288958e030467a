import { randomBytes } from 'node:crypto';
import { link, mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { needsSetup } from '../accounts/accounts';
import { readEnds, restartLog, startLog } from '../audit/audit-log';
import type { Database } from '../database/database';
import { codeOf, reasonOf } from '../log';
import { leastKeyLength, type Settings } from '../settings';
import { type Vault, vaultOf } from './vault';

/**
 * The vault with the key of this server's data: the setting, or else a file beside the data, which is made at the first
 * start. With another key the stored passwords could not be read and the audit log not go on, so it is refused.
 * Data can have accounts and a new log only when it comes from a release that kept none.
 */
export async function openVault(
  { key, keyFile, replacesKey }: Settings,
  database: Database,
  hasNewLog = false,
): Promise<Vault> {
  const vault = vaultOf(key ?? (await keyIn(keyFile)));
  const mark = vault.sign('the key of this data');
  await database.transaction(async (sql) => {
    const [first] = await sql.query("insert into settings values ('key', $1) on conflict do nothing returning 1", [
      JSON.stringify(mark),
    ]);
    if (first) {
      if (hasNewLog || (await needsSetup(sql))) return startLog(sql, vault);
      // Whoever can delete the mark could have emptied the log too.
      if (await readEnds(sql, vault)) return;
      return restartLog(sql, vault, 'the record of its key was missing when the server started');
    }
    const [{ value }] = await sql.query<{ value: string }>("select value from settings where name = 'key' for update");
    if (value === mark) return;
    if (!replacesKey) {
      throw new Error(
        `The key in ${key ? 'VANTREL_KEY' : keyFile} is not the one that this data was first used with. ` +
          'Put that one there; docs/SERVER.md tells what to do when it is lost.',
      );
    }
    await restartLog(sql, vault);
    await sql.query("update settings set value = $1 where name = 'key'", [JSON.stringify(mark)]);
  });
  return vault;
}

async function keyIn(file: string): Promise<string> {
  try {
    const text = await readFile(file, 'utf8').catch((error) => {
      if (codeOf(error) === 'ENOENT') return makeKey(file);
      throw error;
    });
    // Whoever copies it with an editor may add a line break.
    const key = text.trim();
    if (key.length < leastKeyLength) throw new Error(`it has less than ${leastKeyLength} characters`);
    return key;
  } catch (error) {
    throw new Error(`Cannot use the key file ${file} (${reasonOf(error)}).`);
  }
}

/** Written apart and given its name as a whole: of two servers that start at once, both get the same. */
async function makeKey(file: string): Promise<string> {
  const draft = `${file}.${randomBytes(6).toString('hex')}`;
  await mkdir(dirname(file), { recursive: true, mode: 0o700 });
  await writeFile(draft, randomBytes(32).toString('base64'), { mode: 0o600, flush: true });
  await link(draft, file).catch((error) => {
    if (codeOf(error) !== 'EEXIST') throw error;
  });
  await rm(draft);
  return readFile(file, 'utf8');
}
