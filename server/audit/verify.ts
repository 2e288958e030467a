import { setImmediate as nextTurn } from 'node:timers/promises';
import type { AuditVerification } from '../../src/interchange/team/audit';
import type { Sql } from '../database/database';
import type { Vault } from '../secrets/vault';
import { areGenuine, type Ends, ends, hashOf, readEntries } from './audit-log';

/** The ends of the log with those of its entries, seen at one moment. */
type Extent = Ends & { first: number | null; last: number | null };

const entriesAtOnce = 2000;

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
    const page = await readEntries(sql, seq, Math.min(entriesAtOnce, headSeq - seq));
    for (const entry of page) {
      if (entry.seq !== seq + 1) break;
      if (entry.hash !== hashOf(vault, hash, entry)) return broken(seq - startSeq, `entry ${entry.seq} was changed`);
      ({ seq, hash } = entry);
    }
    if (seq < headSeq && seq !== page.at(-1)?.seq) return broken(seq - startSeq, `entry ${seq + 1} was removed`);
    await nextTurn();
  }
  if (hash !== log.headHash) return broken(seq - startSeq, `entry ${seq} was changed`);
  return {
    ok: true,
    checked: headSeq - startSeq,
    ...(headSeq > startSeq && { head: { seq, hash } }),
    checkpoints: startAt ? [{ removed: startSeq, at: startAt.toISOString() }] : [],
  };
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
