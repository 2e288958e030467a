import { noProject, P6Failure } from './failure';
import type { P6Session } from './session';

/** A record as P6 gives it. Numbers may be texts. */
export type P6Record = Record<string, unknown>;

export interface Question {
  /** The kind of records as the interface calls it, and as a planner does. */
  kind: string;
  called: string;
  fields: string[];
  /** Fields that are welcome, but missing in some versions of P6. */
  extras?: string[];
  /** Which records; with several filters, those that pass any of them. */
  filters?: string[];
}

/**
 * All records that pass a filter. P6 may answer with a part of them, so it is asked for those with higher ids until
 * none is left. That works whatever the size of its pages, and ends also if P6 repeats itself.
 */
export async function readRecords(p6: P6Session, question: Question): Promise<P6Record[]> {
  const { kind, called, fields, filters = [''] } = question;
  const names = ['ObjectId', ...fields, ...(await extrasOf(p6, question))].join(',');
  const records: P6Record[] = [];
  for (const filter of filters) {
    for (let last = 0, before = -1; last > before; ) {
      before = last;
      const following = last > 0 ? `ObjectId:gt:${last}` : '';
      const query = { Fields: names, Filter: [filter, following].filter(Boolean).join(' :and: '), OrderBy: 'ObjectId' };
      for (const record of recordsIn(await p6.ask(`read the ${called}`, `/${kind}`, { query }))) {
        const id = Number(record.ObjectId);
        if (!(id > before)) continue;
        records.push(record);
        last = Math.max(last, id);
      }
    }
  }
  return records;
}

/** Filters for the records with some ids: a few, as an address has a limited length. */
export function withIds(ids: Iterable<string>): string[] {
  const wanted = [...ids];
  const filters: string[] = [];
  for (let from = 0; from < wanted.length; from += 100) {
    filters.push(`ObjectId IN(${wanted.slice(from, from + 100).join(',')})`);
  }
  return filters;
}

/** The id of a project, which comes from a planner's file, as filters can take it: nothing but a number. */
export function projectIdOf(objectId: string): string {
  if (!/^\d+$/.test(objectId)) throw noProject();
  return objectId;
}

/** P6 refuses a question for a field that it does not know, so it is asked first which it has. */
async function extrasOf(p6: P6Session, { kind, called, extras = [] }: Question): Promise<string[]> {
  if (extras.length === 0) return [];
  try {
    const known = new Set((await p6.ask(`list the fields of ${called}`, `/${kind}/fields`)).toString().match(/\w+/g));
    return extras.filter((field) => known.has(field));
  } catch (error) {
    if (error instanceof P6Failure && error.refusedWith) return [];
    throw error;
  }
}

function recordsIn(body: Buffer): P6Record[] {
  try {
    const answer = JSON.parse(body.toString() || '[]');
    if (Array.isArray(answer)) return answer.filter((record) => record !== null && typeof record === 'object');
  } catch {
    // Neither is what P6 answers.
  }
  throw new P6Failure('P6 has answered something that is no list of records.', 'See that the address is right.');
}
