import { P6Failure } from '../failure';
import { patience } from '../reach';
import type { P6Session } from './session';

/** A record as P6 gives it. Numbers may be texts. */
export type P6Record = Record<string, unknown>;

/**
 * All records of a kind, or those that pass a filter. P6 may answer with a part of them, so it is asked for those with
 * higher ids until none is left. That works whatever the size of its pages, and ends also if P6 repeats itself.
 */
export async function readRecords(
  p6: P6Session,
  kind: string,
  fields: string[],
  { filter = '', patienceMs = patience.answerMs } = {},
): Promise<P6Record[]> {
  const records: P6Record[] = [];
  for (let last = 0, before = -1; last > before; ) {
    before = last;
    const terms = [filter, last > 0 ? `ObjectId:gt:${last}` : ''].filter(Boolean);
    const query = {
      Fields: ['ObjectId', ...fields].join(','),
      ...(terms.length > 0 && { Filter: terms.join(' :and: ') }),
      OrderBy: 'ObjectId',
    };
    for (const record of recordsIn(await p6.ask(`read each ${kind}`, `/${kind}`, { query, patienceMs }))) {
      const id = Number(record.ObjectId);
      if (!(id > before)) continue;
      records.push(record);
      last = Math.max(last, id);
    }
  }
  return records;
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
