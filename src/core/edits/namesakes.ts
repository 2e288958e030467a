import { entryOf, groupedBy } from '../../basics/grouping';
import { byId, isFromMsProject, wbsPaths } from '../schedule/lookups';
import { ownProject } from '../schedule/own-project';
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

/** What the records in some lists are called. */
export type Namings<List extends string> = Record<List, readonly Naming[]>;

/** The lists in which activities have their place. */
export const placeLists = ['members', 'wbs'] as const;

export type PlaceNamings = Namings<(typeof placeLists)[number]>;

/** Gives the id that a record of one project has in another; null when it is not there. */
type FindNamesake<List extends string> = (list: List, id: string | null | undefined) => string | null;

export function placeNamings(schedule: Schedule): PlaceNamings {
  const { projects = [], wbs } = schedule;
  // In a file from Microsoft Project the codes are outline numbers, which strangers share.
  const hasCode = (wbsId: string) => !isFromMsProject(ownProject(schedule, { wbsId }));
  const paths = wbsPaths(wbs);
  return {
    members: projects.map(({ key, code, name }) => ({ id: key, code, name })),
    wbs: wbs.map(({ id, name }) => ({ id, name, code: hasCode(id) ? paths.get(id)! : '' })),
  };
}

/** Finds records by code and name; failing that by the code, then by the name, where only one record has it. */
export function namesakeFinder<List extends string>(from: Namings<List>, to: Namings<List>): FindNamesake<List> {
  const found = new Map<List, ReadonlyMap<string, string | undefined>>();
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
