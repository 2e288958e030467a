import { ReadableStream } from 'node:stream/web';
import { z } from 'zod';
import { isRecord } from '../../src/basics/shapes';
import { inertText, toCsv } from '../../src/interchange/csv';
import { type AuditEntry, type AuditVerification, auditActionLabels } from '../../src/interchange/team/audit';
import type { Sql } from '../database/database';
import { aPlainText, checked } from '../http/body';
import { type Call, queryOf, type Route, type SignedInCall } from '../http/route';
import { entryPages, recordAlone, type StoredEntry } from './audit-log';
import { verifyLog } from './verify';

export const auditRoutes: Route[] = [
  { method: 'GET', path: '/audit', access: 'admin', answer: listEntries },
  { method: 'GET', path: '/audit/verify', access: 'admin', answer: verify },
  { method: 'GET', path: '/audit/export.csv', access: 'admin', answer: exportLog },
];

const mostEntries = 500;

/** Of an `integer` column. */
const largestNumber = 2 ** 31 - 1;

const aSelection = z.object({
  /** What the action begins with. */
  action: aPlainText.default(''),
  /** Only entries with a lower number. */
  before: z.coerce.number().int().max(largestNumber).default(largestNumber),
  limit: z.coerce.number().int().min(1).default(50),
});

async function listEntries({ database, request }: Call): Promise<AuditEntry[]> {
  const { action, before, limit } = checked(Object.fromEntries(queryOf(request)), aSelection);
  const entries = await newestEntries(database, action, before, Math.min(limit, mostEntries));
  return entries.map(({ hash, at, detail, ...entry }) => ({ ...entry, at: Number(at), detail: membersOf(detail) }));
}

function newestEntries(sql: Sql, prefix: string, before: number, count: number): Promise<StoredEntry[]> {
  if (prefix === '') {
    return sql.query('select * from audit_entries where seq < $1 order by seq desc limit $2', [before, count]);
  }
  // Each action by itself is found by the index, also where the log holds none. All at once, a long log may be read to
  // its end.
  return sql.query(
    `select found.* from unnest($3::text[]) as wanted, lateral
       (select * from audit_entries where action = wanted and seq < $1 order by seq desc limit $2) as found
     order by seq desc limit $2`,
    [before, count, Object.keys(auditActionLabels).filter((action) => action.startsWith(prefix))],
  );
}

/** An entry that somebody has tampered with is listed too. */
function membersOf(detail: string): AuditEntry['detail'] {
  try {
    const members = JSON.parse(detail);
    if (isRecord(members)) return members;
  } catch {}
  return { text: detail };
}

async function verify({ database, vault, account }: SignedInCall): Promise<AuditVerification> {
  const result = await verifyLog(database, vault);
  const { ok, checked, reason } = result;
  const action = ok ? 'audit.verify' : 'audit.broken';
  await recordAlone(database, vault, { actor: account.email, action, detail: { checked, reason } });
  return result;
}

async function exportLog({ database, vault, account }: SignedInCall): Promise<Response> {
  await recordAlone(database, vault, { actor: account.email, action: 'audit.export' });
  return new Response(ReadableStream.from(csvOf(database)) as BodyInit, {
    headers: { 'Content-Type': 'text/csv; charset=utf-8' },
  });
}

/** The whole log from its beginning, page by page as it is fetched. With its hashes, a copy can bear witness later. */
async function* csvOf(sql: Sql): AsyncGenerator<Uint8Array> {
  // The mark tells spreadsheets that it is UTF-8.
  yield Buffer.from('\ufeffNumber,Time,Who,Action,On,Details,Hash\r\n');
  for await (const page of entryPages(sql, 0, largestNumber)) {
    yield Buffer.from(`${toCsv(page.map(cellsOf))}\r\n`);
  }
}

function cellsOf({ seq, at, actor, action, target, detail, hash }: StoredEntry): string[] {
  // One that somebody has tampered with may have no time at all.
  const time = Number.isFinite(at.valueOf()) ? new Date(at).toISOString() : '';
  return [`${seq}`, time, ...[actor, action, target, detail, hash].map(inertText)];
}
