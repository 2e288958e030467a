/*
 * Takes in the progress of a project and either sends it to P6 at once or stores it as a request,
 * depending on the approval rule and the role of the sender. Both ways start from the same packed
 * progress, whose hash covers the payload and the address of P6. A direct sending is logged
 * whether it succeeds or fails, and a success ends older requests for the same project.
 */
import type { P6Connection, P6PushResult } from '../../src/interchange/team/connections';
import { type Deed, record, recordAlone } from '../audit/audit-log';
import type { Route, SignedInCall } from '../http/route';
import { reasonOf } from '../log';
import { connectionOf } from '../p6/connections';
import { receiveLarge } from '../projects/transfer';
import { Refusal } from '../refusal';
import { readPolicy } from '../security/policy';
import { sendAndNote } from './known-progress';
import { addressOf, type PackedProgress, readProgress, unpackProgress } from './packed-progress';
import { askForApproval, endOutdated, refuseWhileSending } from './requests';

export const pushRoutes: Route[] = [{ method: 'POST', path: '/p6/:id/push', access: 'planner', answer: push }];

/** Sends the progress of a project to P6, or has it wait for an administrator where the company wants that. */
async function push(call: SignedInCall): Promise<P6PushResult> {
  const { database, vault, heavyWork, id, request, account } = call;
  const connection = await connectionOf(call, id);
  // Comes before the body is received, so a large upload is not unpacked in vain.
  if (connection.kind !== 'eppm') {
    const way = 'Export an XER file and import it in P6.';
    throw new Refusal(400, `"${connection.name}" only reads the database of P6. ${way}`);
  }
  const address = addressOf(connection);
  const progress = await receiveLarge(
    request,
    (body) => readProgress(body, address),
    (body) => heavyWork('readProgress', body, address),
  );
  const { p6Approval } = await readPolicy(database);
  // Under "admin" an administrator sends directly and a planner waits; any rule other than these
  // two makes both wait.
  if (p6Approval === 'off' || (p6Approval === 'admin' && account.role === 'admin')) {
    return sendNow(call, connection, progress);
  }
  await database.transaction((sql) => askForApproval(sql, vault, account, connection, progress));
  return { pendingApproval: true };
}

async function sendNow({ database, vault, account }: SignedInCall, connection: P6Connection, progress: PackedProgress) {
  // Cannot be null: the hash was made from this payload and the address of this same connection.
  const payload = unpackProgress(progress, addressOf(connection))!;
  await refuseWhileSending(database, progress.target);
  // Taken before the sending, so that requests made while it runs do not count as older. The time
  // is that of the database, which servers share.
  const [{ now }] = await database.query<{ now: Date }>('select now()');
  const result = await sendAndNote(database, connection, progress.target, account.id, payload).catch(async (error) => {
    // P6 may have taken a part of it.
    const failed = reasonOf(error);
    // Older requests stay open here, as they are ended after a success.
    await recordAlone(database, vault, pushOf(account.email, connection, progress, { failed }));
    throw error;
  });
  await database.transaction(async (sql) => {
    const outdated = await endOutdated(sql, progress.target, now, account.email);
    const { updated, changedInP6 } = result;
    await record(sql, vault, pushOf(account.email, connection, progress, { updated, changedInP6, outdated }));
  });
  return result;
}

/** The entry of the audit log for progress that has gone to P6. */
export function pushOf(
  actor: string,
  connection: Pick<P6Connection, 'name'>,
  { summary, payloadHash }: Pick<PackedProgress, 'summary' | 'payloadHash'>,
  outcome: object,
): Deed {
  // The hash comes last, so nothing in `outcome` can replace it.
  const detail = { connection: connection.name, ...outcome, sha256: payloadHash };
  return { actor, action: 'p6.push', target: summary.projectCode, detail };
}
