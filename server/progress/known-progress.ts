import type { P6Connection, SentProgress } from '../../src/interchange/team/connections';
import type { Progress } from '../../src/interchange/xer/imported-progress';
import type { Database } from '../database/database';
import { sendProgress, type Told } from '../p6/eppm/send-progress';
import { sha256 } from '../secrets/sha256';
import type { Payload } from './packed-progress';

/**
 * Sends progress, and keeps what P6 has been told of a project since its import, and by which account. Whoever works on that
 * import can so go on from there, whether an administrator approved it or not.
 */
export async function sendAndNote(
  database: Database,
  connection: P6Connection,
  target: string,
  sender: string,
  { projectObjectId, importId = '', rows }: Payload,
): Promise<SentProgress> {
  const origin = sha256(target + importId);
  const parts = await database.query<{ sender: string; progress: [id: string, Progress][] }>(
    'select sender, progress from sent_progress where origin = $1 order by number',
    [origin],
  );
  const told = new Map<string, Told[]>();
  for (const part of parts) {
    const isOwn = part.sender === sender;
    for (const [id, progress] of part.progress) told.set(id, [...(told.get(id) ?? []), { progress, isOwn }]);
  }
  return sendProgress(connection, projectObjectId, rows, {
    told,
    note: async (taken) => {
      if (taken.size === 0) return;
      await database.query('insert into sent_progress (origin, sender, progress) values ($1, $2, $3)', [
        origin,
        sender,
        JSON.stringify([...taken]),
      ]);
    },
  });
}
