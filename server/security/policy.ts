import { z } from 'zod';
import { dayMs } from '../../src/basics/time';
import { auditRetentions, p6ApprovalRules, type SecurityPolicy } from '../../src/interchange/team/administration';
import { record } from '../audit/audit-log';
import type { Sql } from '../database/database';
import { readSetting, writeSetting } from '../database/stored-settings';
import { bodyOf } from '../http/body';
import type { Call, Route, SignedInCall } from '../http/route';

export const securityRoutes: Route[] = [
  { method: 'GET', path: '/security', access: 'admin', answer: getPolicy },
  { method: 'PUT', path: '/security', access: 'admin', answer: changePolicy },
];

interface StoredPolicy extends SecurityPolicy {
  /** The longer time for which entries are still kept after a shorter one has been chosen, and until when. */
  before?: { auditDays: number; until: number } | undefined;
}

const firstPolicy: StoredPolicy = { p6Approval: 'admin', auditDays: 0 };

/** So long a choice that removes entries can be put back. */
const reflectionMs = dayMs;

const aChange = z
  .strictObject({
    p6Approval: z.enum(p6ApprovalRules).exactOptional(),
    auditDays: z.literal(auditRetentions).exactOptional(),
  })
  .refine((change) => Object.keys(change).length === 1, 'one field must be changed at a time');

/** What the administrators have chosen. In a transaction it stays as it is until the end. */
export async function readPolicy(sql: Sql): Promise<StoredPolicy> {
  return (await readSetting<StoredPolicy>(sql, 'security')) ?? firstPolicy;
}

/** For how many days entries of the audit log are kept at a moment; 0 for ever. */
export function auditDaysAt(now: number, { auditDays, before }: StoredPolicy): number {
  return before && now < before.until ? before.auditDays : auditDays;
}

async function getPolicy({ database }: Call): Promise<SecurityPolicy> {
  return chosen(await readPolicy(database));
}

async function changePolicy({ database, vault, request, account }: SignedInCall): Promise<SecurityPolicy> {
  const change = await bodyOf(request, aChange);
  const [field] = Object.keys(change) as (keyof SecurityPolicy)[];
  return database.transaction(async (sql) => {
    // Where none is stored there is nothing to lock, and of two first changes at once one would be lost.
    await sql.query("insert into settings values ('security', $1) on conflict do nothing", [
      JSON.stringify(firstPolicy),
    ]);
    const old = await readPolicy(sql);
    const policy = { ...old, ...change };
    if (policy[field] === old[field]) return chosen(old);
    if (field === 'auditDays') policy.before = keptBefore(old, policy.auditDays);
    await writeSetting(sql, 'security', policy);
    const detail = { from: old[field], to: policy[field] };
    await record(sql, vault, { actor: account.email, action: 'security.policy', target: field, detail });
    return chosen(policy);
  });
}

function chosen({ p6Approval, auditDays }: StoredPolicy): SecurityPolicy {
  return { p6Approval, auditDays };
}

/** A shorter time waits, and what was in force goes on meanwhile. A longer one takes effect at once. */
function keptBefore(old: StoredPolicy, next: number): StoredPolicy['before'] {
  const now = Date.now();
  const auditDays = auditDaysAt(now, old);
  const isShorter = (next || Infinity) < (auditDays || Infinity);
  return isShorter ? { auditDays, until: now + reflectionMs } : undefined;
}
