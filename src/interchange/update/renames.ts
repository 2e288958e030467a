import { freeId } from '../../basics/ids';
import { makeTree } from '../../basics/tree';
import { costAccountPath } from '../../core/schedule/cost-accounts';
import { byId, wbsPaths } from '../../core/schedule/lookups';
import { obsPath } from '../../core/schedule/obs';
import type { CostAccount, FundingSource, ObsNode, Schedule } from '../../core/schedule/schedule';
import { compact, nonEmpty } from '../values';
import { counterparts, goByUid } from './counterparts';
import { settled } from './settle';

/** Gives the id that a record of the open schedule has in the updated one; undefined when it is not there. */
export type Rename = (id: string | null | undefined) => string | undefined;

/** The same for each list of records, by their names in a schedule. */
export type Renames = Record<
  'activities' | 'wbs' | 'calendars' | 'resources' | 'roles' | 'costAccounts' | 'obs' | 'fundingSources',
  Rename
>;

interface JoinedRecords {
  /** Another database numbers the same records differently, so they are known by what planners call them. */
  to: Renames;
  /** Accounts, organisation and funding sources: those of the file, then those that only the project has. */
  dictionaries: Partial<Schedule>;
}

/**
 * Finds the records of the open schedule in the imported one, and adds to it those that planners add to over time. What was
 * renamed here goes by the name that it had in the older issue.
 */
export function joinRecords(open: Schedule, older: Partial<Schedule>, imported: Schedule): JoinedRecords {
  const activities = counterparts(open, imported);
  const byPath = namesakes([older.wbs, open.wbs], imported.wbs, ({ id }, wbs) => wbsPaths(wbs).get(id));
  const isSameSource = open.projectId === imported.projectId;
  const sameNode: Rename = (id) => byId(imported.wbs).get(id ?? '')?.id;
  const accounts = joined(
    [older.costAccounts, open.costAccounts],
    imported.costAccounts,
    ({ id }, costAccounts) => costAccountPath({ costAccounts }, id),
    isSameSource,
  );
  const obs = joined([older.obs, open.obs], imported.obs, ({ id }, obs) => obsPath({ obs }, id), isSameSource);
  const sources = joined(
    [older.fundingSources, open.fundingSources],
    imported.fundingSources,
    ({ name }) => name,
    isSameSource,
  );
  const knownRole = namesakes([older.roles, open.roles], imported.roles ?? open.roles, codeAndName);
  const rolesInFiles = byId([...(older.roles ?? []), ...(imported.roles ?? [])]);
  return {
    to: {
      activities: (id) => activities.get(id ?? '')?.id,
      wbs: goByUid(open, imported) ? sameNode : (id) => byPath(id) ?? (isSameSource ? sameNode(id) : undefined),
      calendars: namesakes([older.calendars, open.calendars], imported.calendars, ({ name }) => name),
      resources: namesakes([older.resources, open.resources], imported.resources, codeAndName),
      // One that was added here stays.
      roles: (id) => knownRole(id) ?? (id && !rolesInFiles.has(id) ? id : undefined),
      costAccounts: accounts.rename,
      obs: obs.rename,
      fundingSources: sources.rename,
    },
    dictionaries: compact<Partial<Schedule>>({
      costAccounts: nonEmpty(accounts.records),
      obs: nonEmpty(obs.records),
      fundingSources: nonEmpty(sources.records),
    }),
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

/**
 * The updated project without the accounts and the like that only the older issue had and that nothing names: P6 may list
 * no more than a project uses.
 */
export function withoutUnused(updated: Schedule, older: Partial<Schedule>, imported: Schedule, to: Renames): Schedule {
  const lists = (Object.keys(namedIn) as (keyof typeof namedIn)[]).map((list) => {
    const records: (CostAccount | ObsNode | FundingSource)[] = updated[list] ?? [];
    const left = new Set((older[list] ?? []).map(({ id }) => to[list](id)));
    for (const { id } of imported[list] ?? []) left.delete(id);
    const tree = makeTree(records, () => 0);
    const others = records.filter(({ id }) => !left.has(id)).map(({ id }) => id);
    // A file may name what it lacks. That is none of these.
    const namedThere = new Set(namedIn[list](imported));
    const named = new Set([...namedIn[list](updated).filter((id) => !namedThere.has(id)), ...others]);
    // What stands above something used is used as well.
    for (const { id } of tree.topDown.toReversed()) if (named.has(id)) named.add(tree.parentOf.get(id)?.id);
    return [list, nonEmpty(records.filter(({ id }) => named.has(id)))];
  });
  return compact<Schedule>({ ...updated, ...Object.fromEntries(lists) });
}

type NameOf<Item> = (record: Item, list: Item[]) => string | undefined;

const codeAndName = ({ code, name }: { code: string; name: string }) => `${code}\t${name}`;

/** A list as it was in the older issue, and as it is in the open schedule. */
type Earlier<Item> = [older: Item[] | undefined, own: Item[] | undefined];

function namesakes<Item extends { id: string }>(
  earlier: Earlier<Item>,
  newer: Item[] = [],
  nameOf: NameOf<Item>,
): Rename {
  const ids = new Map(newer.map((record) => [nameOf(record, newer), record.id]));
  const idIn = (list: Item[] = [], id: string) => {
    const record = byId(list).get(id);
    return record && ids.get(nameOf(record, list));
  };
  return (id = '') => idIn(earlier[0], id ?? '') ?? idIn(earlier[1], id ?? '');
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
  const [older = [], own = []] = earlier;
  const ids = new Map([...older, ...own].map(({ id }) => [id, known(id)]));
  const added = own.filter(({ id }) => ids.get(id) === undefined);
  for (const { id } of added) ids.set(id, freeId(id, used));
  const rename: Rename = (id) => ids.get(id ?? '');
  const moved = (record: Item) => ({ ...record, id: rename(record.id)!, parentId: rename(record.parentId) ?? null });
  const [before, mine] = [older, own].map((list) => new Map(list.map((record) => [rename(record.id), moved(record)])));
  const now = newer.map((record) => settled(before.get(record.id), record, mine.get(record.id) ?? record));
  return { records: [...now, ...added.map(moved)], rename };
}
