import { freeId } from '../../basics/ids';
import { makeTree } from '../../basics/tree';
import { type NamedRecord, type Renames, recordNames } from '../../core/merged-projects/repointed';
import {
  counterparts,
  type Earlier,
  type NameOf,
  namesakes,
  type Rename,
  sameElements,
} from '../../core/schedule/counterparts';

import { byId, wbsPaths } from '../../core/schedule/lookups';
import type { CostAccount, FundingSource, ObsNode, Schedule } from '../../core/schedule/schedule';
import { xerSourceOf } from '../../core/schedule/xer-source';
import { compact, nonEmpty } from '../values';
import { addedHere } from './added-here';
import { answeredIssues } from './answered-issue';
import { settled } from './settle';

interface JoinedRecords {
  /** Another database numbers the same records differently, so they are known by what planners call them. */
  to: Renames;
  /** Accounts, organisation and funding sources: those of the file, then those that only the project has. */
  dictionaries: Partial<Schedule>;
  /** The older issues that the newer one may come from. */
  answered: readonly Schedule[];
  /** The ids of the assignments that were added here. */
  added: ReadonlySet<string>;
}

/**
 * Finds the records of the open schedule in the imported one, and adds to it those that planners add to over time. What was
 * renamed here goes by the name that it had in the older issue.
 */
export function joinRecords(open: Schedule, older: Schedule[], imported: Schedule): JoinedRecords {
  const activities = counterparts(open, imported);
  const earlier = <Name extends keyof Schedule>(name: Name) => ({
    older: older.map((issue) => issue[name]),
    own: open[name],
  });
  const byPath = namesakes(earlier('wbs'), imported.wbs, ({ id }, wbs) => wbsPaths(wbs).get(id));
  const isSameSource = open.projectId === imported.projectId;
  const elements = sameElements(open, imported);
  const sameNode: Rename = (id) => (isSameSource ? byId(imported.wbs).get(id ?? '')?.id : undefined);
  const accounts = joined(earlier('costAccounts'), imported.costAccounts, recordNames.costAccounts, isSameSource);
  const obs = joined(earlier('obs'), imported.obs, recordNames.obs, isSameSource);
  const sources = joined(earlier('fundingSources'), imported.fundingSources, recordNames.fundingSources, isSameSource);
  const staying = (list: 'roles' | 'shifts' | 'curves'): Rename => {
    const knownRecord = namesakes<NamedRecord>(earlier(list), imported[list] ?? open[list], recordNames[list]);
    const inFiles = byId([older.at(-1), imported].flatMap((issue): NamedRecord[] => issue?.[list] ?? []));
    // One that was added here stays.
    return (id) => knownRecord(id) ?? (id && !inFiles.has(id) ? id : undefined);
  };
  const inBoth: Renames = {
    activities: (id) => activities.get(id ?? '')?.id,
    // What was deleted here is only known from older issues.
    wbs: (id) => (byId(open.wbs).has(id ?? '') ? elements.get(id ?? '') : (byPath(id) ?? sameNode(id))),
    calendars: namesakes(earlier('calendars'), imported.calendars, recordNames.calendars),
    resources: namesakes(earlier('resources'), imported.resources, recordNames.resources),
    roles: staying('roles'),
    shifts: staying('shifts'),
    curves: staying('curves'),
    costAccounts: accounts.rename,
    obs: obs.rename,
    fundingSources: sources.rename,
  };
  const answered = answeredIssues(older, imported, inBoth, open.sentBefore?.before?.isApart);
  const { to, assignments } = addedHere({ open, older, answered, imported }, inBoth);
  return {
    to,
    dictionaries: compact<Partial<Schedule>>({
      costAccounts: nonEmpty(accounts.records),
      obs: nonEmpty(obs.records),
      fundingSources: nonEmpty(sources.records),
    }),
    answered,
    added: assignments,
  };
}

/** Where a project names its accounts, the nodes of its organisation and its funding sources. */
const namedIn = {
  costAccounts: ({ defaultCostAccountId, assignments, registers }: Schedule) => [
    defaultCostAccountId,
    ...[...assignments, ...(registers?.expenses ?? [])].map((one) => one.costAccountId),
  ],
  obs: ({ obsId, wbs }: Schedule) => [obsId, ...wbs.map((element) => element.obsId)],
  fundingSources: ({ funding = [] }: Schedule) => funding.map(({ sourceId }) => sourceId),
};

interface Versions {
  open: Schedule;
  older: Schedule[];
  imported: Schedule;
  to: Renames;
}

/**
 * The updated project without the accounts and the like that nothing names and that were deleted here, or that the file lacks
 * while P6 had them: it may list no more than a project uses.
 */
export function withoutUnused(updated: Schedule, { open, older, imported, to }: Versions): Schedule {
  // An export may list more than P6 has ever used.
  const came = xerSourceOf(open) ? older.at(-1) : undefined;
  const lists = (Object.keys(namedIn) as (keyof typeof namedIn)[]).map((list) => {
    const records: (CostAccount | ObsNode | FundingSource)[] = updated[list] ?? [];
    const idsNow = (schedule?: Schedule) => (schedule?.[list] ?? []).map(({ id }) => to[list](id));
    const inFile = new Set<string | undefined>(imported[list]?.map(({ id }) => id));
    const own = new Set(idsNow(open));
    const left = new Set([
      ...idsNow(came).filter((id) => !inFile.has(id)),
      ...older.flatMap((issue) => idsNow(issue).filter((id) => !own.has(id))),
    ]);
    const tree = makeTree(records, () => 0);
    const others = records.filter(({ id }) => !left.has(id)).map(({ id }) => id);
    // A file may name what it lacks. That is none of these.
    const namedThere = new Set(namedIn[list](imported));
    const isSound = (id?: string | null) => inFile.has(id ?? '') || !namedThere.has(id);
    const named = new Set([...namedIn[list](updated).filter(isSound), ...others]);
    // What stands above something used is used as well.
    for (const { id } of tree.topDown.toReversed()) if (named.has(id)) named.add(tree.parentOf.get(id)?.id);
    return [list, nonEmpty(records.filter(({ id }) => named.has(id)))];
  });
  return compact<Schedule>({ ...updated, ...Object.fromEntries(lists) });
}

/** The records of the file with what was changed of them here, then those that only the project has, under free ids. */
function joined<Item extends CostAccount | ObsNode | FundingSource>(
  earlier: Earlier<Item>,
  newer: Item[] = [],
  nameOf: NameOf<Item>,
  isSameSource: boolean,
): { records: Item[]; rename: Rename } {
  const namesake = namesakes(earlier, newer, nameOf);
  const used = new Set(newer.map(({ id }) => id));
  const known = (id: string) => namesake(id) ?? (isSameSource && used.has(id) ? id : undefined);
  const { older, own = [] } = earlier;
  const ids = new Map([...older, own].flatMap((list = []) => list.map(({ id }) => [id, known(id)])));
  const added = own.filter(({ id }) => ids.get(id) === undefined);
  for (const { id } of added) ids.set(id, freeId(id, used));
  const rename: Rename = (id) => ids.get(id ?? '');
  const moved = (record: Item) => ({ ...record, id: rename(record.id)!, parentId: rename(record.parentId) ?? null });
  const byNewId = (list: Item[] = []) => new Map(list.map((record) => [rename(record.id), moved(record)]));
  const before = older.map(byNewId);
  const mine = byNewId(own);
  const now = newer.map((record) =>
    before.reduce((file, issue) => settled(issue.get(record.id), file, mine.get(record.id) ?? file), record),
  );
  return { records: [...now, ...added.map(moved)], rename };
}
