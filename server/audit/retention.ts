import { dayMs, hourMs, utcDayStart } from '../../src/basics/time';
import type { Database } from '../database/database';
import type { Job } from '../jobs/jobs';
import type { Vault } from '../secrets/vault';
import { auditDaysAt, readPolicy } from '../security/policy';
import type { Services } from '../services';
import { readEnds, record, writeEnds } from './audit-log';
import { proveEntries } from './verify';

export function retentionJob({ database, vault }: Services): Job {
  return { name: 'Removing old audit entries', everyMs: hourMs, work: () => removeOldEntries(database, vault) };
}

/** Removes the entries that are older than the administrators want them kept, and signs where the log begins now. */
export async function removeOldEntries(database: Database, vault: Vault, now = Date.now()): Promise<void> {
  const days = auditDaysAt(now, await readPolicy(database));
  const ends = await readEnds(database, vault);
  if (days === 0 || !ends) return;
  // By whole days, or every run would remove a few, and the log fill with the entries that say so.
  const firstToStay = utcDayStart(now) - days * dayMs;
  // Only what is proved goes. Afterwards nobody could see that an entry had been changed, or dated back to be removed.
  const { seq, hash } = await proveEntries(database, vault, ends, ({ at }) => Number(at) < firstToStay);
  const removed = seq - ends.start.seq;
  if (removed === 0) return;

  await database.transaction(async (sql) => {
    const current = await readEnds(sql, vault);
    // Another server may have been quicker.
    if (current?.start.seq !== ends.start.seq) return;
    await sql.query('delete from audit_entries where seq <= $1', [seq]);
    const startAt = new Date(now).toISOString();
    await writeEnds(sql, vault, { ...current, start: { seq, hash }, startAt, unproved: 0 });
    await record(sql, vault, { actor: 'server', action: 'audit.retention', detail: { removed, olderThanDays: days } });
  });
}
