import { isFromMsProject } from '../../core/schedule/lookups';
import type { OutlineRow } from '../../core/schedule/outline';
import type { Schedule } from '../../core/schedule/schedule';
import { summaryId } from './summary-links';

/** The numbers by which the records of a file refer to each other, by the ids of the schedule. */
export interface Uids {
  calendars: ReadonlyMap<string, number>;
  summaries: ReadonlyMap<string, number>;
  tasks: ReadonlyMap<string, number>;
  resources: ReadonlyMap<string, number>;
}

/** Tasks and resources that came from Microsoft Project keep their numbers, so that it knows them again. */
export function assignUids(schedule: Schedule, rows: readonly OutlineRow[]): Uids {
  const { calendars, activities, resources } = schedule;
  const ownUid = (id: string, prefix = '') => (isFromMsProject(schedule) ? numericIdAfter(prefix, id) : undefined);
  const listed = new Set(rows.filter(({ kind }) => kind === 'activity').map(({ id }) => id));
  const unlisted = activities.filter(({ id, type }) => type !== 'wbs-summary' && !listed.has(id));
  const taskUids = allocateUids([
    ...rows.map((row) =>
      row.kind === 'wbs' ? ownUid(row.id, summaryId('')) : (row.activity.mspUid ?? ownUid(row.id)),
    ),
    ...unlisted.map(() => undefined),
  ]);
  const summaries = new Map<string, number>();
  const tasks = new Map(unlisted.map(({ id }, index) => [id, taskUids[rows.length + index]]));
  for (const [index, { kind, id }] of rows.entries()) (kind === 'wbs' ? summaries : tasks).set(id, taskUids[index]);

  const resourceUids = allocateUids(resources.map(({ id }) => ownUid(id)));
  return {
    calendars: new Map(calendars.map(({ id }, index) => [id, index + 1])),
    summaries,
    tasks,
    resources: new Map(resources.map(({ id }, index) => [id, resourceUids[index]])),
  };
}

function numericIdAfter(prefix: string, id: string): number | undefined {
  const rest = id.slice(prefix.length);
  return id.startsWith(prefix) && /^\d+$/.test(rest) ? Number(rest) : undefined;
}

/** A number above 0 for each record: the one it claims unless an earlier one has, else the lowest that is free. */
function allocateUids(claims: readonly (number | undefined)[]): number[] {
  const taken = new Set<number>();
  const claimed = claims.map((uid = 0) => {
    if (!Number.isSafeInteger(uid) || uid <= 0 || taken.has(uid)) return undefined;
    taken.add(uid);
    return uid;
  });
  let last = 0;
  const fresh = () => {
    do last++;
    while (taken.has(last));
    return last;
  };
  return claimed.map((uid) => uid ?? fresh());
}
