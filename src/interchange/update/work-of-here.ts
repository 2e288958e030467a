import { freeId } from '../../basics/ids';
import { withSettings } from '../../basics/unchanged';
import { withOwnIds } from '../../core/edits/row-places';
import { withOwnCodes } from '../../core/edits/wbs';
import type { Renames } from '../../core/merged-projects/repointed';
import type { Activity, Relationship } from '../../core/schedule/activity';
import { byId, isFromMsProject, wbsTree } from '../../core/schedule/lookups';
import { rowsUnder } from '../../core/schedule/outline';
import type { Schedule, WbsNode } from '../../core/schedule/schedule';

/** A project before and after an update, with the file that it was updated from. */
interface Update {
  open: Schedule;
  file: Schedule;
  updated: Schedule;
  to: Renames;
}

/**
 * An updated project in which the activities and WBS elements that the file lacks have their links, stand where they stood, and
 * have codes and numbers of their own.
 */
export function withWorkOfHereJoined(update: Update): Schedule {
  const { file, updated } = update;
  const [tasks, elements] = [byId(file.activities), byId(file.wbs)];
  const isOfHere = ({ id }: Activity) => !tasks.has(id);
  if (updated.activities.length + updated.wbs.length === tasks.size + elements.size) return updated;
  const uids = new Set(file.activities.map(({ mspUid }) => mspUid));
  const seqOf = placesOfHere(update);
  const activities = updated.activities.map((one) => {
    if (!isOfHere(one)) return one;
    return withSettings(one, { seq: seqOf(one), mspUid: uids.has(one.mspUid) ? undefined : one.mspUid });
  });
  const wbs = updated.wbs.map((one) => (elements.has(one.id) ? one : { ...one, seq: seqOf(one) ?? one.seq }));
  const relationships = [...updated.relationships, ...linksOfHere(update)];
  return withOwnIds({ ...updated, activities, wbs: withOwnCodes(file.wbs, wbs), relationships }, isOfHere);
}

/** Those that begin or end at an activity which the file lacks. */
function linksOfHere({ open, file, updated, to }: Update): Relationship[] {
  const tasks = byId(file.activities);
  const used = new Set(updated.relationships.map(({ id }) => id));
  return open.relationships.flatMap((link) => {
    const [predecessorId, successorId] = [to.activities(link.predecessorId), to.activities(link.successorId)];
    if (!predecessorId || !successorId || (tasks.has(predecessorId) && tasks.has(successorId))) return [];
    return { ...link, id: freeId(link.id, used), predecessorId, successorId };
  });
}

type Row = Activity | WbsNode;

/**
 * Gives the place of a row that the file lacks. One from Microsoft Project has numbered all others anew; there it comes right
 * below the row that stood above it, or below its summary task where that is gone. In a plan of P6, activities have no places.
 */
function placesOfHere({ open, file, to }: Update): (row: Row) => number | undefined {
  if (!isFromMsProject(file)) return ({ seq }) => seq;
  const havePlaces = file.activities[0]?.seq !== undefined;
  const [tasks, elements] = [byId(file.activities), byId(file.wbs)];
  const idNow = (row: Row) => ('wbsId' in row ? to.activities(row.id) : to.wbs(row.id));
  // A summary task may be a task again.
  const inFile = ({ id }: Row) => tasks.get(to.activities(id) ?? '') ?? elements.get(to.wbs(id) ?? '');
  const { topDown } = wbsTree(open.wbs);
  const step = 1 / (open.activities.length + topDown.length);
  const places = new Map<Row | null, number>();
  const byNewId = new Map<string | undefined, number>();
  for (const element of [null, ...topDown]) {
    let place = element && !idNow(element) ? places.get(element)! : -1;
    for (const row of rowsUnder(open, element?.id ?? null)) {
      place = inFile(row)?.seq ?? place + step;
      places.set(row, place);
      byNewId.set(idNow(row), place);
    }
  }
  return (row) => ('wbsId' in row && !havePlaces ? row.seq : byNewId.get(row.id));
}
