import type { AuditVerification } from '../../src/interchange/team/audit';
import type { Database, Sql } from '../database/database';
import type { Vault } from '../secrets/vault';
import { type Ends, entryPages, hashOf, type Link, readEnds, type StoredEntry } from './audit-log';

/** Looks at every entry. The server answers others meanwhile, and goes on adding entries. */
export async function verifyLog(database: Database, vault: Vault): Promise<AuditVerification> {
  const broken = (reason: string, checked = 0) => ({ ok: false, checked, checkpoints: [], reason });
  const [ends, count] = await database.transaction(async (sql) => [
    await readEnds(sql, vault),
    await countEntries(sql),
  ]);
  if (!ends) return broken('the record of where the log begins and ends was changed');
  const { start, startAt, head, unproved, loss } = ends;
  const recorded = head.seq - start.seq;
  if (count > unproved + recorded) return broken('entries were added');

  const { seq, flaw } = await proveEntries(database, vault, ends);
  if (flaw) {
    // Old entries may have been removed under the eyes of the one who read them.
    const isSame = (await readEnds(database, vault))?.start.seq === start.seq;
    return isSame ? broken(flaw, seq - start.seq) : verifyLog(database, vault);
  }
  if (loss) return broken(loss, recorded);
  return {
    ok: true,
    checked: recorded,
    ...(recorded > 0 && { head }),
    checkpoints: startAt ? [{ removed: start.seq, at: startAt }] : [],
  };
}

async function countEntries(sql: Sql): Promise<number> {
  const [{ count }] = await sql.query<{ count: number }>('select count(*)::integer as count from audit_entries');
  return count;
}

/**
 * Follows the log from its beginning for as long as entries are wanted, and gives the last of them. It ends before the
 * first that somebody has tampered with, and says what is wrong there.
 */
export async function proveEntries(
  sql: Sql,
  vault: Vault,
  { start, head }: Ends,
  isWanted = (_: StoredEntry) => true,
): Promise<Link & { flaw?: string }> {
  let { seq, hash } = start;
  const endingBy = (flaw: string) => ({ seq, hash, flaw });
  for await (const page of entryPages(sql, seq, head.seq)) {
    for (const entry of page) {
      if (entry.seq !== seq + 1) return endingBy(`entry ${seq + 1} was removed`);
      if (entry.hash !== hashOf(vault, hash, entry)) return endingBy(`entry ${entry.seq} was changed`);
      if (!isWanted(entry)) return { seq, hash };
      ({ seq, hash } = entry);
    }
  }
  if (seq < head.seq) return endingBy(`entry ${seq + 1} was removed`);
  return hash === head.hash ? { seq, hash } : endingBy(`entry ${seq} was changed`);
}
