import { setImmediate as nextTurn } from 'node:timers/promises';
import { dayMs, hourMs, utcDayStart } from '../../src/basics/time';
import type { Database, Sql } from '../database/database';
import type { Job } from '../jobs/jobs';
import type { Vault } from '../secrets/vault';
import { auditDaysAt, readPolicy } from '../security/policy';
import type { Services } from '../services';
import { areGenuine, hashOf, lockEnds, moveEnds, readEntries, record } from './audit-log';

/** Nobody else can change anything while entries are removed. */
const entriesAtOnce = 5000;

export function retentionJob({ database, vault }: Services): Job {
  return { name: 'Removing old audit entries', everyMs: hourMs, work: () => removeOldEntries(database, vault) };
}

/**
 * Removes the entries that are older than the administrators want them kept, and leaves a signed mark of where the log
 * begins now. Of several servers that do so at once, each removes what the others have left.
 */
export async function removeOldEntries(database: Database, vault: Vault, now = Date.now()): Promise<void> {
  while (await database.transaction((sql) => removeSome(sql, vault, now))) {
    // The embedded database answers at once, and others would never have their turn.
    await nextTurn();
  }
}

/** Tells whether there may be more. */
async function removeSome(sql: Sql, vault: Vault, now: number): Promise<boolean> {
  const days = auditDaysAt(now, await readPolicy(sql));
  if (days === 0) return false;
  // By whole days, or every run would remove a few, and the log fill with the entries that say so.
  const firstToStay = utcDayStart(now) - days * dayMs;

  const log = await lockEnds(sql);
  const oldest = await readEntries(sql, log.startSeq, entriesAtOnce);
  const staying = oldest.findIndex((entry) => !(Number(entry.at) < firstToStay));
  const old = staying < 0 ? oldest : oldest.slice(0, staying);
  if (old.length === 0) return false;

  // Once they are gone, nobody could see any more that one of them had been changed, or dated back to be removed.
  let { startSeq: seq, startHash: hash } = log;
  for (const entry of old) {
    if (entry.seq !== seq + 1 || entry.hash !== hashOf(vault, hash, entry)) {
      throw new Error(`somebody has tampered with entry ${seq + 1}, so all entries stay. Verify the audit log.`);
    }
    ({ seq, hash } = entry);
  }
  if (!areGenuine(vault, log)) throw new Error('somebody has tampered with the audit log, so all entries stay.');

  await sql.query('delete from audit_entries where seq <= $1', [seq]);
  await moveEnds(sql, vault, log, { startSeq: seq, startHash: hash, startAt: new Date(now) });
  const detail = { removed: old.length, olderThanDays: days, upTo: old.at(-1)!.at.toISOString() };
  await record(sql, vault, { actor: 'server', action: 'audit.retention', detail });
  return old.length === entriesAtOnce;
}
