/*
 * Lets administrators look at waiting requests to send progress to P6, and decide them. Approval
 * runs in three steps: a transaction claims the request, the progress is checked and sent with no
 * transaction open, and a last transaction stores the outcome. The claim keeps two decisions from
 * sending the same request, even on different servers. A failure after the claim is stored with
 * the request and logged before the caller gets the error.
 */
import { z } from 'zod';
import type { ApprovalRequest } from '../../src/interchange/team/administration';
import type { AuditAction } from '../../src/interchange/team/audit';
import type { ApprovalOutcome } from '../../src/interchange/team/connections';
import { type Account, emailKey } from '../accounts/accounts';
import { type Deed, record, signedEntry } from '../audit/audit-log';
import { aPlainText, bodyOf, checked } from '../http/body';
import { type Call, queryOf, type Route, type SignedInCall } from '../http/route';
import { whileRenewing } from '../jobs/while-renewing';
import { reasonOf } from '../log';
import { connectionOf } from '../p6/connections';
import { Refusal } from '../refusal';
import { readPolicy } from '../security/policy';
import { sendAndNote } from './known-progress';
import { addressOf, unpackProgress } from './packed-progress';
import { pushOf } from './push';
import {
  claimRequest,
  endOutdated,
  endRequest,
  findRequest,
  listRequests,
  packedOf,
  refuseWhileSending,
  renewClaim,
  type StoredRequest,
} from './requests';

export const approvalRoutes: Route[] = [
  { method: 'GET', path: '/approvals', access: 'admin', answer: listApprovals },
  { method: 'GET', path: '/approvals/:id', access: 'admin', answer: getApproval },
  { method: 'POST', path: '/approvals/:id/approve', access: 'admin', answer: approve },
  { method: 'POST', path: '/approvals/:id/reject', access: 'admin', answer: reject },
];

const aDecision = z.object({ reason: z.string().trim().max(500).default('') });

async function listApprovals({ database, request }: Call): Promise<ApprovalRequest[]> {
  const status = checked(queryOf(request).get('status'), aPlainText.nullable());
  return (await listRequests(database, status)).map(approvalOf);
}

async function getApproval({ database, id }: Call): Promise<ApprovalRequest> {
  return approvalOf(await findRequest(database, id));
}

function approvalOf({ id, requestedAt, status, request, decision }: StoredRequest): ApprovalRequest {
  const { title, requestedBy, summary, payloadHash } = request;
  // A request that nobody has decided has no `decision`, and so shows null and no reason.
  const { decidedBy, reason } = decision ?? { decidedBy: null, reason: '' };
  return { id, title, requestedBy, requestedAt: Number(requestedAt), status, decidedBy, reason, summary, payloadHash };
}

/** Sends the progress that somebody has asked to send. */
async function approve(call: SignedInCall): Promise<ApprovalOutcome> {
  const { database, vault, id, account } = call;
  const { reason } = await bodyOf(call.request, aDecision);
  // Must be committed before P6 is contacted, so that other servers see the claim. A refusal in
  // here rolls back the claim together with the log entry, and the request can be decided again.
  const claimed = await database.transaction(async (sql) => {
    const { p6Approval } = await readPolicy(sql);
    // Looks at the target, not the id: another sending to the same project in the same P6 also
    // stops this one.
    await refuseWhileSending(sql, (await findRequest(sql, id)).target);
    const claimed = await claimRequest(sql, id, 'sending');
    if (p6Approval === 'two-person' && isOwn(claimed, account)) {
      throw new Refusal(403, 'You asked for this change: another administrator must approve it.');
    }
    await record(sql, vault, decisionOn(claimed, account.email, 'approval.approve', reason));
    return claimed;
  });

  // Ends the claimed request and logs why in one transaction, then throws the error on to the
  // caller. `Promise<never>` lets it stand in a `catch` without changing the type of the result.
  const giveUp = async (error: unknown, status = 'failed', action: AuditAction = 'approval.failed'): Promise<never> => {
    const reason = reasonOf(error);
    await database.transaction(async (sql) => {
      await endRequest(sql, id, status, { decidedBy: account.email, reason });
      await record(sql, vault, decisionOn(claimed, account.email, action, reason));
    });
    throw error;
  };

  const { connectionId, payloadHash, requestedBy } = claimed.request;
  const connection = await connectionOf(call, connectionId).catch((error) => giveUp(error));
  const packed = await packedOf(database, id);
  // Uses the address that the connection has now. If its URL or database was edited after the
  // request, the hash differs and the payload is null.
  const payload = unpackProgress({ packed, payloadHash }, addressOf(connection));
  // Whoever can write into the database can change a request with its fingerprint, but not sign the log.
  const asked = await signedEntry(database, vault, 'approval.request', id);
  // With no signed entry, the first comparison is already false and `asked.detail` is not read.
  const isAsAsked = asked?.actor === requestedBy && JSON.parse(asked.detail).sha256 === payloadHash;
  if (!payload || !isAsAsked) {
    const changed = 'By the audit log, nobody has asked to send this progress to this address of P6.';
    return giveUp(
      new Refusal(409, `${changed} Nothing was sent: have it asked for again.`),
      'changed',
      'approval.tampered',
    );
  }
  // The claim is renewed while the sending runs, so that a long one does not lose it. The progress
  // is noted under the requester, not the approver, which lets the requester go on from it.
  // `skipped` is left out of both answer and log.
  const { skipped, ...result } = await whileRenewing(
    () => renewClaim(database, id),
    () => sendAndNote(database, connection, claimed.target, claimed.requesterId, payload),
  ).catch((error) => giveUp(error));
  await database.transaction(async (sql) => {
    await endRequest(sql, id, 'approved', { decidedBy: account.email, reason });
    // Counts from when this was asked for, not from the approval. Of three requests, approving the
    // second ends the first; the third holds newer progress and stays pending.
    const outdated = await endOutdated(sql, claimed.target, claimed.requestedAt, account.email);
    await record(sql, vault, pushOf(account.email, connection, claimed.request, { ...result, outdated }));
  });
  return { result };
}

async function reject({ database, vault, id, request, account }: SignedInCall): Promise<void> {
  const { reason } = await bodyOf(request, aDecision);
  await database.transaction(async (sql) => {
    const claimed = await claimRequest(sql, id, 'rejected');
    // Checked after the claim, as that returns whose request it is. Throwing rolls the claim back.
    if (!reason && !isOwn(claimed, account)) {
      throw new Refusal(400, 'Give a reason: whoever asked for this has to know why it is rejected.');
    }
    await endRequest(sql, id, 'rejected', { decidedBy: account.email, reason });
    await record(sql, vault, decisionOn(claimed, account.email, 'approval.reject', reason));
  });
}

/** People stay who they are when their address changes, and when their account is deleted and made again. */
function isOwn({ requesterId, request }: StoredRequest, { id, email }: Account): boolean {
  // Either match is enough: the id holds when the address changes, the address when the account is
  // made anew.
  return requesterId === id || emailKey(request.requestedBy) === emailKey(email);
}

function decisionOn({ id, request }: StoredRequest, actor: string, action: AuditAction, reason: string): Deed {
  // An empty reason is left out of the entry.
  const detail = { ...(reason && { reason }), requestedBy: request.requestedBy, id, sha256: request.payloadHash };
  return { actor, action, target: request.summary.projectCode, detail };
}
