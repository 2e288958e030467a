import { pathTo } from '../../basics/tree';
import { freeId } from '../../core/portfolio/members';
import { costAccountTree } from '../../core/schedule/cost-accounts';
import { byId, wbsPaths } from '../../core/schedule/lookups';
import { organisationOf } from '../../core/schedule/obs';
import type { CostAccount, FundingSource, ObsNode, Schedule } from '../../core/schedule/schedule';
import { compact, nonEmpty } from '../values';
import { counterparts, goByUid } from './counterparts';

/** Gives the id that a record of the open schedule has in the updated one; undefined when it is not there. */
export type Rename = (id: string | null | undefined) => string | undefined;

export interface Renames {
  activity: Rename;
  wbs: Rename;
  calendar: Rename;
  resource: Rename;
  role: Rename;
  costAccount: Rename;
  obs: Rename;
  fundingSource: Rename;
}

interface JoinedRecords {
  /** Another database numbers the same records differently, so they are known by what planners call them. */
  to: Renames;
  /** Accounts, organisation and funding sources: those of the file, then those that only the project has. */
  dictionaries: Partial<Schedule>;
}

/** Finds the records of the open schedule in the imported one, and adds to it those that planners add to over time. */
export function joinRecords(open: Schedule, imported: Schedule): JoinedRecords {
  const activities = counterparts(open, imported);
  const byPath = namesakes(open.wbs, imported.wbs, ({ id }, wbs) => wbsPaths(wbs).get(id));
  const isSameSource = open.projectId === imported.projectId;
  const sameNode: Rename = (id) => byId(imported.wbs).get(id ?? '')?.id;
  const accounts = joined(open.costAccounts, imported.costAccounts, accountPath, isSameSource);
  const obs = joined(open.obs, imported.obs, organisationPath, isSameSource);
  const sources = joined(open.fundingSources, imported.fundingSources, ({ name }) => name, isSameSource);
  return {
    to: {
      activity: (id) => activities.get(id ?? '')?.id,
      wbs: goByUid(open, imported) ? sameNode : (id) => byPath(id) ?? (isSameSource ? sameNode(id) : undefined),
      calendar: namesakes(open.calendars, imported.calendars, ({ name }) => name),
      resource: namesakes(open.resources, imported.resources, codeAndName),
      role: namesakes(open.roles, imported.roles ?? open.roles, codeAndName),
      costAccount: accounts.rename,
      obs: obs.rename,
      fundingSource: sources.rename,
    },
    dictionaries: compact<Partial<Schedule>>({
      costAccounts: nonEmpty(accounts.records),
      obs: nonEmpty(obs.records),
      fundingSources: nonEmpty(sources.records),
    }),
  };
}

type NameOf<Item> = (record: Item, list: Item[]) => string | undefined;

const codeAndName = ({ code, name }: { code: string; name: string }) => `${code}\t${name}`;

const accountPath: NameOf<CostAccount> = ({ id }, all) =>
  pathTo(costAccountTree(all), id)
    .map(({ code }) => code)
    .join('\t');
const organisationPath: NameOf<ObsNode> = ({ id }, all) =>
  pathTo(organisationOf(all), id)
    .map(({ name }) => name)
    .join('\t');

function namesakes<Item extends { id: string }>(before: Item[] = [], after: Item[] = [], nameOf: NameOf<Item>): Rename {
  const ids = new Map(after.map((record) => [nameOf(record, after), record.id]));
  return (id) => {
    const record = byId(before).get(id ?? '');
    return record && ids.get(nameOf(record, before));
  };
}

/** The records of the file, then those that only the project has, under ids that are free there. */
function joined<Item extends CostAccount | ObsNode | FundingSource>(
  before: Item[] = [],
  after: Item[] = [],
  nameOf: NameOf<Item>,
  isSameSource: boolean,
): { records: Item[]; rename: Rename } {
  const namesake = namesakes(before, after, nameOf);
  const used = new Set(after.map(({ id }) => id));
  const known = (id: string) => namesake(id) ?? (isSameSource && used.has(id) ? id : undefined);
  const ids = new Map(before.map(({ id }) => [id, known(id)]));
  const added = before.filter(({ id }) => ids.get(id) === undefined);
  for (const { id } of added) ids.set(id, freeId(id, used));
  const rename: Rename = (id) => ids.get(id ?? '');
  const moved = added.map((record) => ({
    ...record,
    id: rename(record.id)!,
    parentId: rename(record.parentId) ?? null,
  }));
  return { records: [...after, ...moved], rename };
}
