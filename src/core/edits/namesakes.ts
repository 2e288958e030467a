import { entryOf, groupedBy } from '../../basics/grouping';
import { allCurves } from '../cost/curves';
import { costAccountPath } from '../schedule/cost-accounts';
import { byId, isFromMsProject, wbsPaths } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';

/*
 * An id means something only within its project, and nothing tells two projects apart for certain: many files number
 * their project and their first resource 1. So what a copy refers to is always found by what planners call it.
 */

/** A record as planners know it. */
interface Naming {
  id: string;
  code?: string;
  name: string;
}

/** The lists of a project to which its activities and assignments refer. */
export const namedLists = ['members', 'wbs', 'resources', 'roles', 'curves', 'costAccounts'] as const;

/** What the records in these lists are called. */
export type Namings = Record<(typeof namedLists)[number], readonly Naming[]>;

/** Gives the id that a record of one project has in another; null when it is not there. */
export type FindNamesake = (list: keyof Namings, id: string | null | undefined) => string | null;

export function namingsOf(schedule: Schedule): Namings {
  const { projects = [], wbs, resources, roles = [], costAccounts = [] } = schedule;
  // In a file from Microsoft Project the codes are outline numbers and initials, which strangers share.
  const hasCodes = !isFromMsProject(schedule);
  const paths = wbsPaths(wbs);
  return {
    members: projects.map(({ key, code, name }) => ({ id: key, code, name })),
    wbs: wbs.map(({ id, name }) => ({ id, name, code: hasCodes ? paths.get(id)! : '' })),
    resources: resources.map(({ id, code, name }) => (hasCodes ? { id, code, name } : { id, name })),
    roles: roles.map(({ id, code, name }) => ({ id, code, name })),
    curves: allCurves(schedule).map(({ id, name }) => ({ id, name })),
    // Every branch of the accounts may have the same codes.
    costAccounts: costAccounts.map(({ id, name }) => ({ id, name, code: costAccountPath(schedule, id) })),
  };
}

/** Finds records by code and name; failing that by the code, then by the name, where only one record has it. */
export function namesakeFinder(from: Namings, to: Namings): FindNamesake {
  const found = new Map<keyof Namings, ReadonlyMap<string, string | undefined>>();
  return (list, id) => (id && entryOf(found, list, () => namesakes(from[list], to[list])).get(id)) || null;
}

function namesakes(from: readonly Naming[], to: readonly Naming[]): Map<string, string | undefined> {
  const both = ({ code = '', name }: Naming) => `${code}\n${name}`;
  const byBoth = groupedBy(to, both);
  const byCode = groupedBy(to, ({ code }) => code);
  const byName = groupedBy(to, ({ name }) => name);
  const only = (groups: ReadonlyMap<string | undefined, Naming[]>, text: string | undefined) =>
    text && groups.get(text)?.length === 1 ? groups.get(text)?.[0] : undefined;
  const namesakeOf = (record: Naming) => {
    // Of several records that are called alike, a copy that stays in its project keeps its own.
    const sameId = byId(to).get(record.id);
    if (sameId && both(sameId) === both(record)) return sameId;
    return only(byBoth, both(record)) ?? only(byCode, record.code) ?? only(byName, record.name);
  };
  return new Map(from.map((record) => [record.id, namesakeOf(record)?.id]));
}
