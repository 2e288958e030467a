import { paired, without } from '../../basics/pairs';
import { resultOf, type Steps } from '../../basics/steps';
import { closedLinks } from '../../core/merged-projects/members';
import { byId } from '../../core/schedule/lookups';
import type { ExternalRelationship, Schedule, XerTables } from '../../core/schedule/schedule';
import { readRelationships } from './read-activities';

/*
 * Links into a project from others. P6 also writes the far ends of such links into a file, with the projects that these
 * belong to. Links that were made here have no row there: P6 may not know the other project at all.
 */

/** Finds such links in another state of the project: by their rows, else by what they join. */
export function sameExternalLinks(
  from: readonly ExternalRelationship[] = [],
  to: readonly ExternalRelationship[] = [],
): Map<ExternalRelationship, ExternalRelationship> {
  return paired(from, to, [
    // In another database, a row with the same id tells of other activities.
    ({ id, successorId }) => (id === undefined ? undefined : `${id} ${successorId}`),
    ({ predecessorProject, predecessorCode, successorId, type }) =>
      JSON.stringify([predecessorProject, predecessorCode, successorId, type]),
  ]);
}

/** A schedule that an earlier build has read, which passed over such links. One that was made here since is not doubled. */
export function* withExternalLinks(schedule: Schedule): Steps<Schedule> {
  const { externalRelationships: inFile } = yield* readRelationships(schedule.sourceXer!, schedule);
  if (inFile.length === 0) return schedule;
  const { externalRelationships: own = [] } = schedule;
  const known = sameExternalLinks(own, inFile);
  const withRows = own.map((link) => (known.has(link) ? { ...link, id: known.get(link)!.id! } : link));
  return { ...schedule, externalRelationships: [...withRows, ...without(inFile, known)] };
}

/** How many of these links an export into some tables leaves out; without tables all of them. */
export function countUnwrittenLinks(schedule: Schedule, source: XerTables | null): number {
  const activities = byId(schedule.activities);
  const links = closedLinks(schedule).filter(({ successorId }) => activities.has(successorId));
  if (!source || links.length === 0) return links.length;
  const { externalRelationships: inFile } = resultOf(readRelationships(source, schedule));
  return links.length - sameExternalLinks(links, inFile).size;
}
