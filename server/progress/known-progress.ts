import type { P6Connection, SentProgress } from '../../src/interchange/team/connections';
import type { Progress } from '../../src/interchange/xer/imported-progress';
import type { Database } from '../database/database';
import { type ProgressRow, sendProgress } from '../p6/eppm/send-progress';
import { sha256 } from '../secrets/sha256';
import type { Payload } from './packed-progress';

/**
 * Sends progress, and keeps what P6 has been told of a project since its import. Whoever works on that import knows it from
 * then on, whether an administrator approved it or not, and so can go on from there or take it back.
 */
export async function sendAndNote(
  database: Database,
  connection: P6Connection,
  target: string,
  { projectObjectId, importId = '', rows }: Payload,
): Promise<SentProgress> {
  const origin = sha256(target + importId);
  const told = await database.query<{ progress: ProgressRow[] }>(
    'select progress from sent_progress where origin = $1 order by number',
    [origin],
  );
  const latest = new Map<string, Progress>(told.flatMap(({ progress }) => progress.map((row) => [row.code, row])));
  const known = rows.map((row) => (row.known ? { ...row, known: latest.get(row.code) ?? row.known } : row));
  return sendProgress(connection, projectObjectId, known, async (taken) => {
    if (taken.length === 0) return;
    const progress = JSON.stringify(taken.map(({ known, ...row }) => row));
    await database.query('insert into sent_progress (origin, progress) values ($1, $2)', [origin, progress]);
  });
}
