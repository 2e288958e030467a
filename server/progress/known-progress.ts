import type { P6Connection, SentProgress } from '../../src/interchange/team/connections';
import type { Progress } from '../../src/interchange/xer/imported-progress';
import type { Database } from '../database/database';
import { sendProgress } from '../p6/eppm/send-progress';
import { sha256 } from '../secrets/sha256';
import type { Payload } from './packed-progress';

/**
 * Sends progress, and keeps what P6 has been told of a project since its import. Whoever works on that import can go on from
 * there, whether an administrator approved it or not. Only who has told it, by the id of the account, can take it back.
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
  return sendProgress(connection, projectObjectId, rows, {
    last: new Map(parts.flatMap(({ progress }) => progress)),
    own: new Map(parts.filter((part) => part.sender === sender).flatMap(({ progress }) => progress)),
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
