import { setImmediate as nextTurn } from 'node:timers/promises';
import type { AuditAction } from '../../src/interchange/team/audit';
import type { Database, Sql } from '../database/database';
import { readSetting, writeSetting } from '../database/stored-settings';
import type { Vault } from '../secrets/vault';

/** Something that was done on this server. */
export interface Deed {
  /** Who did it: an e-mail address, or "server". */
  actor: string;
  action: AuditAction;
  /** What it was done on. */
  target?: string;
  /** What readers look for comes first, as a line shows only the beginning. Never a password or a token. */
  detail?: object;
}

/** An entry as it is stored. The hash covers it and the hash of the one before. */
export interface StoredEntry {
  seq: number;
  at: Date;
  actor: string;
  action: string;
  target: string;
  /** As text, because its order belongs to what was hashed. */
  detail: string;
  hash: string;
}

/** An entry by its number, with its hash. */
export interface Link {
  seq: number;
  hash: string;
}

/** Where the log begins and ends. This is signed, or entries could be taken away there unseen. */
export interface Ends {
  /** The last entry before the log begins: it was removed because of its age. */
  start: Link;
  /** When that was, as an ISO text. */
  startAt: string | null;
  /** The newest entry. */
  head: Link;
  /** The entries up to the start that are kept although nothing proves them: the log began anew after them. */
  unproved: number;
  /** Why it began anew, if nobody had asked for that: the end of a sentence. */
  loss?: string;
}

const longestText = 500;

/**
 * Adds an entry in the transaction of the deed itself, as its last statement: until that is committed, nobody else can
 * add one.
 */
export async function record(sql: Sql, vault: Vault, { actor, action, target = '', detail = {} }: Deed): Promise<void> {
  // Once somebody has changed the ends they stay as they are, so that it is found when the log is verified. Work goes on.
  const ends = await readEnds(sql, vault);
  // Where their row is gone, it holds up nobody else, and two entries at once would get the same number.
  if (!ends) await sql.query('lock table audit_entries in share row exclusive mode');
  const [{ last }] = await sql.query<{ last: number | null }>('select max(seq) as last from audit_entries');
  const entry = {
    seq: Math.max(ends?.head.seq ?? 0, last ?? 0) + 1,
    at: new Date(),
    actor: plain(actor),
    action,
    target: plain(target),
    detail: JSON.stringify(detail),
  };
  const hash = hashOf(vault, ends?.head.hash ?? '', entry);
  await sql.query(
    'insert into audit_entries (seq, at, actor, action, target, detail, hash) values ($1, $2, $3, $4, $5, $6, $7)',
    [...Object.values(entry), hash],
  );
  if (ends) await writeEnds(sql, vault, { ...ends, head: { seq: entry.seq, hash } });
}

/** Adds an entry for a deed that changes nothing in the database. */
export function recordAlone(database: Database, vault: Vault, deed: Deed): Promise<void> {
  return database.transaction((sql) => record(sql, vault, deed));
}

/** A `text` column refuses some characters, and anybody's words can stand here. */
function plain(text: string): string {
  return text.slice(0, longestText).replace(/[\p{Cc}\p{Cs}]/gu, ' ');
}

export function hashOf(vault: Vault, before: string, entry: Omit<StoredEntry, 'hash'>): string {
  const { seq, at, actor, action, target, detail } = entry;
  // What somebody has written into the column may be no date, such as PostgreSQL's "infinity".
  return vault.sign(JSON.stringify([before, seq, Number(at), actor, action, target, detail]));
}

/** The ends of the log, which stand still until the transaction is over; null when they are not what the server wrote. */
export async function readEnds(sql: Sql, vault: Vault): Promise<Ends | null> {
  const stored = await readSetting<{ ends: Ends; signature: string }>(sql, 'audit');
  return stored && stored.signature === signatureOf(vault, stored.ends) ? stored.ends : null;
}

export function writeEnds(sql: Sql, vault: Vault, ends: Ends): Promise<void> {
  return writeSetting(sql, 'audit', { ends, signature: signatureOf(vault, ends) });
}

function signatureOf(vault: Vault, ends: Ends): string {
  return vault.sign(JSON.stringify(['ends', ends]));
}

/** Begins the log of new data. */
export function startLog(sql: Sql, vault: Vault): Promise<void> {
  const none = { seq: 0, hash: '' };
  return writeEnds(sql, vault, { start: none, startAt: null, head: none, unproved: 0 });
}

/** Begins it anew under another key, after what it holds. With a loss, it does not verify from then on. */
export async function restartLog(sql: Sql, vault: Vault, loss?: string): Promise<void> {
  const [{ last, count }] = await sql.query<{ last: number; count: number }>(
    'select coalesce(max(seq), 0) as last, count(*)::integer as count from audit_entries',
  );
  const start = { seq: last, hash: '' };
  await writeEnds(sql, vault, { start, startAt: null, head: start, unproved: count, ...(loss && { loss }) });
  const reason = loss ?? 'The key was replaced: no entry before this one is proved any more.';
  await record(sql, vault, { actor: 'server', action: 'audit.broken', detail: { reason } });
}

/** The entry of an action that names an id in its details, unless somebody else than the server has written it. */
export async function signedEntry(
  sql: Sql,
  vault: Vault,
  action: AuditAction,
  id: string,
): Promise<StoredEntry | undefined> {
  const found = await sql.query<StoredEntry & { before: string | null }>(
    `select entry.*, earlier.hash as before from audit_entries as entry
     left join audit_entries as earlier on earlier.seq = entry.seq - 1
     where entry.action = $1 and strpos(entry.detail, $2) > 0`,
    [action, JSON.stringify({ id }).slice(1, -1)],
  );
  const start = (await readEnds(sql, vault))?.start.hash ?? '';
  // Without one before it, an entry follows the start of the log, or nothing since somebody has changed the ends.
  return found.find(({ before, ...entry }) =>
    [before ?? start, ''].some((hash) => hashOf(vault, hash, entry) === entry.hash),
  );
}

const entriesAtOnce = 1000;

/** The entries after a number up to another one, in their order, page by page as they are wanted. */
export async function* entryPages(sql: Sql, after: number, last: number): AsyncGenerator<StoredEntry[]> {
  for (let seq = after; seq < last; ) {
    const page = await sql.query<StoredEntry>(
      'select * from audit_entries where seq > $1 and seq <= $2 order by seq limit $3',
      [seq, last, entriesAtOnce],
    );
    if (page.length === 0) return;
    yield page;
    seq = page.at(-1)!.seq;
    // The embedded database answers at once, and others would never have their turn.
    await nextTurn();
  }
}
