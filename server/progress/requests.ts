import { makeId } from '../../src/basics/ids';
import type { ProgressSummary } from '../../src/interchange/team/administration';
import type { P6Connection } from '../../src/interchange/team/connections';
import type { Account } from '../accounts/accounts';
import { record } from '../audit/audit-log';
import type { Sql } from '../database/database';
import { Refusal } from '../refusal';
import type { Vault } from '../secrets/vault';
import type { PackedProgress } from './packed-progress';

/** A request as it is kept, without the progress itself. */
export interface StoredRequest {
  id: string;
  /** The id of an account, whose address may have changed since. */
  requesterId: string;
  /** Where it goes, as in `PackedProgress`. */
  target: string;
  requestedAt: Date;
  request: {
    title: string;
    requestedBy: string;
    connectionId: string;
    summary: ProgressSummary;
    payloadHash: string;
  };
  /** "pending", "sending", or what has become of it. */
  status: string;
  decision: Decision | null;
}

interface Decision {
  decidedBy: string;
  reason: string;
}

/**
 * The server that sends a request claims it for a minute, again and again. If it is stopped in the middle, the request
 * waits for approval as before: sending progress twice does no harm.
 */
const claimEnd = "now() + interval '1 minute'";
const status = `case when status = 'sending' and claimed_until < now() then 'pending' else status end`;

const columns = `id, requester_id as "requesterId", target, requested_at as "requestedAt", request, ${status} as status, decision`;

/** Has progress wait until an administrator has decided. */
export async function askForApproval(
  sql: Sql,
  vault: Vault,
  account: Account,
  connection: P6Connection,
  { packed, summary, target, payloadHash }: PackedProgress,
): Promise<void> {
  const id = makeId('apr');
  const request: StoredRequest['request'] = {
    title: `Progress of ${summary.projectCode} to ${connection.name || 'P6'}`,
    requestedBy: account.email,
    connectionId: connection.id,
    summary,
    payloadHash,
  };
  await sql.query('insert into approvals (id, requester_id, target, request, packed) values ($1, $2, $3, $4, $5)', [
    id,
    account.id,
    target,
    JSON.stringify(request),
    packed,
  ]);
  const detail = { connection: connection.name, activities: summary.activities, id, sha256: payloadHash };
  await record(sql, vault, {
    actor: account.email,
    action: 'approval.request',
    target: summary.projectCode,
    detail,
  });
}

/** Those of one status or all, newest first. */
export async function listRequests(sql: Sql, wanted: string | null): Promise<StoredRequest[]> {
  return sql.query<StoredRequest>(
    `select ${columns} from approvals where $1::text is null or ${status} = $1 order by requested_at desc, id`,
    [wanted],
  );
}

export async function findRequest(sql: Sql, id: string): Promise<StoredRequest> {
  const [found] = await sql.query<StoredRequest>(`select ${columns} from approvals where id = $1`, [id]);
  if (!found) throw new Refusal(404, 'There is no such request on this server.');
  return found;
}

/** The progress that a request is about, as it was packed. */
export async function packedOf(sql: Sql, id: string): Promise<Uint8Array> {
  const [{ packed }] = await sql.query<{ packed: Uint8Array }>('select packed from approvals where id = $1', [id]);
  return packed;
}

/**
 * Takes a request out of those that wait. It is one statement, so of any number of decisions exactly one counts; one
 * that turns out not to be allowed is undone with its transaction.
 */
export async function claimRequest(sql: Sql, id: string, next: 'sending' | 'rejected'): Promise<StoredRequest> {
  const [claimed] = await sql.query<StoredRequest>(
    `update approvals set status = $2, claimed_until = ${claimEnd} where id = $1 and ${status} = 'pending' returning ${columns}`,
    [id, next],
  );
  if (claimed) return claimed;
  const found = await findRequest(sql, id);
  if (found.status === 'outdated') throw new Refusal(409, outdatedReason);
  const who = found.decision?.decidedBy ?? 'Somebody';
  throw new Refusal(409, `${who} has already decided this request.`);
}

export async function renewClaim(sql: Sql, id: string): Promise<void> {
  await sql.query(`update approvals set claimed_until = ${claimEnd} where id = $1`, [id]);
}

/** What is left of a decided request tells what it was about; the progress itself has served its purpose. */
export async function endRequest(sql: Sql, id: string, status: string, decision: Decision): Promise<void> {
  await sql.query('update approvals set status = $2, decision = $3, packed = null where id = $1', [
    id,
    status,
    JSON.stringify(decision),
  ]);
}

const outdatedReason = 'Newer progress of this project has gone to P6.';

/**
 * Ends the requests that are older than progress which has gone to the same project: approved later, they would put P6
 * back. Gives their ids, if there are any.
 */
export async function endOutdated(
  sql: Sql,
  target: string,
  sentAt: Date,
  sender: string,
): Promise<string[] | undefined> {
  const decision: Decision = { decidedBy: sender, reason: outdatedReason };
  const ended = await sql.query<{ id: string }>(
    `update approvals set status = 'outdated', decision = $3, packed = null
     where target = $1 and requested_at < $2 and ${status} = 'pending' returning id`,
    [target, sentAt, JSON.stringify(decision)],
  );
  return ended.length > 0 ? ended.map(({ id }) => id) : undefined;
}

/** Two at once would leave P6 with some of each. */
export async function refuseWhileSending(sql: Sql, target: string): Promise<void> {
  const [sending] = await sql.query(`select 1 from approvals where target = $1 and ${status} = 'sending'`, [target]);
  if (sending) throw new Refusal(409, 'Progress of this project is already on its way to P6. Try again in a moment.');
}
