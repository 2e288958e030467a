import { messageOf } from '../../src/basics/errors';
import type { AisocStatus } from '../../src/interchange/team/administration';
import type { StoredEntry } from '../audit/audit-log';
import type { Sql } from '../database/database';
import type { Job } from '../jobs/jobs';
import type { Services } from '../services';
import { sendEvents } from './events';
import { type Forwarding, forwardingOf } from './forwarding';

/** How far the audit log has been handed on. The log itself is the queue. */
interface Delivery {
  sentSeq: number;
  failures: number;
}

const eventsAtOnce = 100;
const longestFlushMs = 40_000;

/** Hands the audit entries on as they are made. */
export function forwardingJob(services: Services): Job {
  let hasStarted = false;
  const work = async () => {
    if (!hasStarted) await services.database.query('update aisoc_delivery set sent = 0');
    hasStarted = true;
    await deliver(services, 'when due');
  };
  return { name: 'Sending events to AiSOC', everyMs: 5000, work };
}

/** Sends what waits. After a failure that is not due for a while, which grows with each further one. */
export async function deliver(services: Services, when: 'now' | 'when due'): Promise<void> {
  const { database } = services;
  const forwarding = await forwardingOf(services);
  if (!forwarding.enabled) return;
  // Of several servers one sends. Should it end meanwhile, another takes over.
  const [claimed] = await database.query<Delivery>(
    `update aisoc_delivery set claimed_until = now() + interval '2 minutes'
     where claimed_until < now() and (due_at <= now() or $1)
     returning sent_seq as "sentSeq", failures`,
    [when === 'now'],
  );
  if (!claimed) return;
  try {
    await sendWaiting(database, forwarding, claimed.sentSeq);
    await database.query("update aisoc_delivery set claimed_until = '-infinity'");
  } catch (error) {
    const pauseSeconds = Math.min(5 * 2 ** claimed.failures, 900);
    await database.query(
      `update aisoc_delivery set failures = least(failures + 1, 20), last_error = $1, last_error_at = now(),
         due_at = now() + make_interval(secs => $2), claimed_until = '-infinity'`,
      [messageOf(error), pauseSeconds],
    );
  }
}

async function sendWaiting(sql: Sql, forwarding: Forwarding, after: number): Promise<void> {
  const end = Date.now() + longestFlushMs;
  for (let seq = after; Date.now() < end; ) {
    const entries = await sql.query<StoredEntry>(
      `select * from audit_entries where seq > $1 and ${isForwarded} order by seq limit $3`,
      [seq, forwarding.forward === 'all', eventsAtOnce],
    );
    if (entries.length === 0) return;
    const rejection = await sendEvents(forwarding, entries);
    seq = entries.at(-1)!.seq;
    await sql.query(
      `update aisoc_delivery set sent_seq = $1, sent = sent + $2, last_sent_at = now(), failures = 0,
         last_error = $3, last_error_at = now(), claimed_until = now() + interval '2 minutes'`,
      [seq, entries.length, rejection],
    );
  }
}

/** With $2 as whether everything is, or only what concerns security. */
const isForwarded = "($2::boolean or action !~ '^(project|dashboard|report)[.]')";

/** What happens while nothing is forwarded is never sent: it may be years of work. */
export async function beginWithNext(sql: Sql): Promise<void> {
  await sql.query(
    `update aisoc_delivery set sent_seq = (select coalesce(max(seq), 0) from audit_entries), failures = 0,
       last_error = null, due_at = now()`,
  );
}

export async function deliveryStatus(sql: Sql, { enabled, forward }: Forwarding): Promise<AisocStatus> {
  const [found] = await sql.query<{
    sent: number;
    queued: number;
    lastSentAt: Date | null;
    lastError: string | null;
    lastErrorAt: Date | null;
  }>(
    `select sent, last_sent_at as "lastSentAt", last_error as "lastError", last_error_at as "lastErrorAt",
       (select count(*)::integer from audit_entries where $1::boolean and seq > sent_seq and ${isForwarded}) as queued
     from aisoc_delivery`,
    [enabled, forward === 'all'],
  );
  const { sent, queued, lastSentAt, lastError, lastErrorAt } = found;
  return {
    sent,
    queued,
    ...(lastSentAt && { lastSentAt: lastSentAt.getTime() }),
    ...(lastError && { lastError, lastErrorAt: lastErrorAt!.getTime() }),
  };
}
