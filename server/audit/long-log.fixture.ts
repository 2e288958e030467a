/*
 * Extends the log in one go: the hashes are chained in memory from the stored head, and the rows
 * go in by a single statement, in the same transaction as the new head.
 */
import type { Services } from '../services';
import { type Deed, hashOf, readEnds, writeEnds } from './audit-log';

/** Adds thousands of entries, each as if it had been recorded by itself. */
export function addEntries({ database, vault }: Services, deeds: readonly Deed[], at = new Date()): Promise<void> {
  return database.transaction(async (sql) => {
    const ends = (await readEnds(sql, vault))!;
    let { seq, hash } = ends.head;
    const entries = deeds.map(({ actor, action, target = '', detail = {} }) => {
      const entry = { seq: ++seq, at, actor, action, target, detail: JSON.stringify(detail) };
      hash = hashOf(vault, hash, entry);
      return { ...entry, hash };
    });
    await sql.query('insert into audit_entries select * from json_populate_recordset(null::audit_entries, $1)', [
      JSON.stringify(entries),
    ]);
    // Without the moved head, `verifyLog` would count more rows than it accounts for and report
    // added entries.
    await writeEnds(sql, vault, { ...ends, head: { seq, hash } });
  });
}
