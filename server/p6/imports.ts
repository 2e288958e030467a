/*
 * Lets planners list the projects behind a P6 connection and import one of them. Both routes look
 * the connection up by the id in the path and hand it to `heavyWork`, which is told by name what
 * to do.
 */
import { z } from 'zod';
import type { P6ProjectRow } from '../../src/interchange/team/connections';
import { recordAlone } from '../audit/audit-log';
import { bodyOf } from '../http/body';
import type { Route, SignedInCall } from '../http/route';
import { sendPacked } from '../projects/transfer';
import { connectionOf } from './connections';

export const p6ImportRoutes: Route[] = [
  { method: 'GET', path: '/p6/:id/projects', access: 'planner', answer: listProjects },
  { method: 'POST', path: '/p6/:id/import', access: 'planner', answer: importProject },
];

async function listProjects(call: SignedInCall): Promise<P6ProjectRow[]> {
  return call.heavyWork('p6Projects', await connectionOf(call, call.id));
}

/**
 * Takes 42 as well as "42"; `String` makes them the same text below.
 */
const anImport = z.object({ objectId: z.union([z.int(), z.string().regex(/^\d+$/)]) });

async function importProject(call: SignedInCall): Promise<Response> {
  const { database, vault, heavyWork, id, request, account } = call;
  const objectId = String((await bodyOf(request, anImport)).objectId);
  const connection = await connectionOf(call, id);
  const { code, packed } = await heavyWork('p6Import', connection, objectId);
  // Only the name of the connection goes into the log, as the connection itself can hold a
  // password or token.
  const detail = { connection: connection.name, objectId };
  // Awaited before the answer, so if the entry cannot be written, the project is not sent.
  await recordAlone(database, vault, { actor: account.email, action: 'p6.import', target: code, detail });
  return sendPacked(request, packed);
}
