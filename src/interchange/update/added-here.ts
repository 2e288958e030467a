import { freeId } from '../../basics/ids';
import type { Renames } from '../../core/merged-projects/repointed';
import type { Rename } from '../../core/schedule/counterparts';
import { byId } from '../../core/schedule/lookups';
import type { Assignment } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';

interface Issues {
  open: Schedule;
  /** As P6 can know it, the newest first. */
  older: Schedule[];
  imported: Schedule;
}

/** The ids of the assignments by which somebody was put to work here since the last issue, on what the newer one has. */
export function workAddedHere(issues: Issues, to: Pick<Renames, 'activities' | 'resources'>): ReadonlySet<string> {
  const { open, older, imported } = issues;
  const lastIssue = older.at(-1);
  const before = byId(lastIssue?.assignments ?? []);
  const keyOf = (activityId = '', resourceId = '') => `${activityId}\t${resourceId}`;
  const inFile = new Set(lastIssue ? [] : imported.assignments.map((one) => keyOf(one.activityId, one.resourceId)));
  const isAdded = (one: Assignment) => {
    if (lastIssue) return before.get(one.id)?.resourceId !== one.resourceId;
    // No file of Microsoft Project has roles that wait for somebody.
    if (!one.resourceId) return true;
    const resourceId = to.resources(one.resourceId);
    if (isOfFile(one) || inFile.has(keyOf(to.activities(one.activityId), resourceId))) return false;
    // If the file knows whom only this project had, it has come from an export, and has taken him off this work.
    return resourceId === undefined || isOfFile({ id: one.resourceId });
  };
  const added = open.assignments.filter((one) => to.activities(one.activityId) !== undefined && isAdded(one));
  return new Set(added.map(({ id }) => id));
}

/** Finds resources in the newer issue, also those that only the project has: they were added or put to work here. */
export function withResourcesOfHere(found: Rename, added: ReadonlySet<string>, issues: Issues): Rename {
  const { open, older, imported } = issues;
  const lastIssue = older.at(-1);
  const atWork = new Set(open.assignments.filter(({ id }) => added.has(id)).map(({ resourceId }) => resourceId));
  const isAdded = (one: { id: string }) => (lastIssue ? !byId(lastIssue.resources).has(one.id) : !isOfFile(one));
  const staying = open.resources.filter((one) => found(one.id) === undefined && (atWork.has(one.id) || isAdded(one)));
  const used = new Set(imported.resources.map(({ id }) => id));
  const ids = new Map(staying.map(({ id }) => [id, freeId(id, used)]));
  return (id) => found(id) ?? ids.get(id ?? '');
}

/** Whether a record came from a file: there they are numbered, and here they are not. */
const isOfFile = ({ id }: { id: string }) => /^\d/.test(id);
