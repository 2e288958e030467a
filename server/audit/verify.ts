import { setImmediate as nextTurn } from 'node:timers/promises';
import type { AuditVerification } from '../../src/interchange/team/audit';
import type { Sql } from '../database/database';
import type { Job } from '../jobs/jobs';
import type { Vault } from '../secrets/vault';
import type { Services } from '../services';
import { areGenuine, type Ends, ends, hashOf, type StoredEntry } from './audit-log';

/** The ends of the log with those of its entries, seen at one moment. */
type Extent = Ends & { first: number | null; last: number | null };

const entriesAtOnce = 1000;

/** Looks at every entry. The server answers others meanwhile, and goes on adding entries. */
export async function verifyLog(sql: Sql, vault: Vault): Promise<AuditVerification> {
  const log = await readExtent(sql);
  const result = await verify(sql, vault, log);
  // Old entries may have been removed under the eyes of the one who read them.
  const isSame = result.ok || (await readExtent(sql))?.startSeq === log?.startSeq;
  return isSame ? result : verifyLog(sql, vault);
}

async function verify(sql: Sql, vault: Vault, log: Extent | undefined): Promise<AuditVerification> {
  if (!log || !areGenuine(vault, log)) return broken(0, 'the record of where the log begins and ends was changed');
  const { startSeq, startAt, headSeq, first, last } = log;
  if ((first ?? startSeq + 1) <= startSeq) return broken(0, 'entries were added before its beginning');
  if ((last ?? startSeq) > headSeq) return broken(0, 'entries were added after its end');

  let { startSeq: seq, startHash: hash } = log;
  while (seq < headSeq) {
    const pageEnd = Math.min(seq + entriesAtOnce, headSeq);
    // By their numbers and not by their count, or a second entry of one number could slip through between two pages.
    const page = await sql.query<StoredEntry>('select * from audit_entries where seq > $1 and seq <= $2 order by seq', [
      seq,
      pageEnd,
    ]);
    for (const entry of page) {
      if (entry.seq === seq) return broken(seq - startSeq, `entry ${seq} is there twice`);
      if (entry.seq !== seq + 1) break;
      if (entry.hash !== hashOf(vault, hash, entry)) return broken(seq - startSeq, `entry ${entry.seq} was changed`);
      ({ seq, hash } = entry);
    }
    if (seq < pageEnd) return broken(seq - startSeq, `entry ${seq + 1} was removed`);
    await nextTurn();
  }
  if (hash !== log.headHash) return broken(seq - startSeq, `entry ${seq} was changed`);
  const lost = await lostSince(sql);
  if (lost) return broken(seq - startSeq, `the newest entries up to ${lost} were removed`);
  return {
    ok: true,
    checked: headSeq - startSeq,
    ...(headSeq > startSeq && { head: { seq, hash } }),
    checkpoints: startAt ? [{ removed: startSeq, at: startAt.toISOString() }] : [],
  };
}

export function watchingJob({ database, vault }: Services): Job {
  return { name: 'Watching the audit log', everyMs: 10_000, work: () => watchLog(database, vault) };
}

/** The newest entry that this server has seen in a database, kept where nobody who can write into that can reach it. */
const seen = new WeakMap<Sql, { seq: number; hash: string }>();

/**
 * Remembers how far the log goes. The signed end is part of the database: with a copy of an earlier one, somebody could
 * put the whole log back to that moment, and no entry of it would be wrong.
 */
export async function watchLog(sql: Sql, vault: Vault): Promise<void> {
  const log = await readExtent(sql);
  // What was seen before is the proof, so it stays for as long as the log does not hold it.
  if (!log || !areGenuine(vault, log) || (await lostSince(sql))) return;
  seen.set(sql, { seq: log.headSeq, hash: log.headHash });
}

/** The number of the newest entry that was seen, if the log has lost it by other ways than its age. */
async function lostSince(sql: Sql): Promise<number | null> {
  const last = seen.get(sql);
  if (!last || last.seq === 0) return null;
  const [kept] = await sql.query(
    'select 1 from audit_entries where seq = $1 and hash = $2 union select 1 from audit_ends where start_seq >= $1',
    [last.seq, last.hash],
  );
  return kept ? null : last.seq;
}

function broken(checked: number, reason: string): AuditVerification {
  return { ok: false, checked, checkpoints: [], reason };
}

async function readExtent(sql: Sql): Promise<Extent | undefined> {
  const [log] = await sql.query<Extent>(
    `select ${ends}, (select min(seq) from audit_entries) as first, (select max(seq) from audit_entries) as last
     from audit_ends`,
  );
  return log;
}
