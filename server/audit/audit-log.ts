import type { AuditAction } from '../../src/interchange/team/audit';
import type { Sql } from '../database/database';
import type { Vault } from '../secrets/vault';

/** Something that was done on this server. */
export interface Deed {
  /** Who did it: an e-mail address, or "server". */
  actor: string;
  action: AuditAction;
  /** What it was done on. */
  target?: string;
  /** Never a password or a token. */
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

/** The two ends of the log. They are signed, or the newest entries could be taken away unseen. */
export interface Ends {
  /** The newest entry. */
  headSeq: number;
  headHash: string;
  /** The last one that was removed because of its age. */
  startSeq: number;
  startHash: string;
  /** When that was. */
  startAt: Date | null;
  signature: string;
}

export const ends = `head_seq as "headSeq", head_hash as "headHash", start_seq as "startSeq", start_hash as "startHash",
  start_at as "startAt", signature`;

const longestText = 500;

/**
 * Adds an entry in the transaction of the deed itself, as its last statement: until that is committed, nobody else can
 * add one.
 */
export async function record(sql: Sql, vault: Vault, { actor, action, target = '', detail = {} }: Deed): Promise<void> {
  const log = await lockEnds(sql);
  // An entry that somebody has slipped in after the end must not stop all work: it is found when the log is verified.
  const [{ last }] = await sql.query<{ last: number | null }>('select max(seq) as last from audit_entries');
  const entry = {
    seq: Math.max(log.headSeq, last ?? 0) + 1,
    at: new Date(),
    actor: plain(actor),
    action,
    target: plain(target),
    detail: JSON.stringify(detail),
  };
  const hash = hashOf(vault, log.headHash, entry);
  await sql.query(
    'insert into audit_entries (seq, at, actor, action, target, detail, hash) values ($1, $2, $3, $4, $5, $6, $7)',
    [...Object.values(entry), hash],
  );
  await moveEnds(sql, vault, log, { headSeq: entry.seq, headHash: hash });
}

/** The ends of the log, which stand still until the transaction is over. */
export async function lockEnds(sql: Sql): Promise<Ends> {
  const [found] = await sql.query<Ends>(`select ${ends} from audit_ends for update`);
  if (found) return found;
  // Somebody has deleted them. The server goes on, and the missing signature tells.
  await sql.query("insert into audit_ends values (1, 0, '', 0, '', null, '') on conflict do nothing");
  return lockEnds(sql);
}

/** Signs the ends anew, unless they had been changed from outside: that must not be covered up. */
export async function moveEnds(sql: Sql, vault: Vault, before: Ends, change: Partial<Ends>): Promise<void> {
  const { headSeq, headHash, startSeq, startHash, startAt } = { ...before, ...change };
  const values = [headSeq, headHash, startSeq, startHash, startAt];
  await sql.query(
    `update audit_ends
     set head_seq = $1, head_hash = $2, start_seq = $3, start_hash = $4, start_at = $5, signature = $6`,
    [...values, areGenuine(vault, before) ? signatureOf(vault, { ...before, ...change }) : ''],
  );
}

export function areGenuine(vault: Vault, log: Ends): boolean {
  return log.signature === signatureOf(vault, log);
}

function signatureOf(vault: Vault, { headSeq, headHash, startSeq, startHash, startAt }: Ends): string {
  return vault.sign(JSON.stringify(['ends', headSeq, headHash, startSeq, startHash, startAt]));
}

export function hashOf(vault: Vault, before: string, entry: Omit<StoredEntry, 'hash'>): string {
  const { seq, at, actor, action, target, detail } = entry;
  // What somebody has written into the column may be no date, such as PostgreSQL's "infinity".
  return vault.sign(JSON.stringify([before, seq, Number(at), actor, action, target, detail]));
}

/** A `text` column refuses some characters, and anybody's words can stand here. */
function plain(text: string): string {
  return text.slice(0, longestText).replace(/[\p{Cc}\p{Cs}]/gu, ' ');
}

/** Begins the log of new data. */
export async function startLog(sql: Sql, vault: Vault): Promise<void> {
  const log = { headSeq: 0, headHash: '', startSeq: 0, startHash: '', startAt: null };
  const signature = signatureOf(vault, { ...log, signature: '' });
  await sql.query("insert into audit_ends values (1, 0, '', 0, '', null, $1)", [signature]);
}

const entriesAtOnce = 5000;

/** Hashes the whole log with another key. What was changed in it before can no longer be found, so an entry says so. */
export async function resealLog(sql: Sql, vault: Vault): Promise<void> {
  const log = await lockEnds(sql);
  let { startSeq: seq, startHash: hash } = log;
  for (;;) {
    const page = await readEntries(sql, seq, entriesAtOnce);
    if (page.length === 0) break;
    const hashes = page.map((entry) => {
      hash = hashOf(vault, hash, entry);
      return hash;
    });
    seq = page.at(-1)!.seq;
    await sql.query(
      `update audit_entries set hash = new_hash from unnest($1::integer[], $2::text[]) as renewed (number, new_hash)
       where seq = number`,
      [page.map((entry) => entry.seq), hashes],
    );
  }
  const signature = signatureOf(vault, { ...log, headSeq: seq, headHash: hash });
  await sql.query('update audit_ends set head_seq = $1, head_hash = $2, signature = $3', [seq, hash, signature]);
  await record(sql, vault, {
    actor: 'server',
    action: 'audit.broken',
    detail: { reason: 'The key was replaced: no entry before this one is proved any more.' },
  });
}

/** The next entries after a number. */
export function readEntries(sql: Sql, after: number, count: number): Promise<StoredEntry[]> {
  return sql.query<StoredEntry>('select * from audit_entries where seq > $1 order by seq limit $2', [after, count]);
}
