import { freeId } from '../../basics/ids';
import { pathTo } from '../../basics/tree';
import type { Renames } from '../../core/merged-projects/repointed';
import type { Activity } from '../../core/schedule/activity';
import { isRowNumber } from '../../core/schedule/activity-ids';
import { answersExport, type Rename } from '../../core/schedule/counterparts';
import { byId, findActivity, isFromMsProject, wbsTree } from '../../core/schedule/lookups';
import type { Assignment } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';

interface Issues {
  open: Schedule;
  /** As P6 can know it, the newest first. */
  older: readonly Schedule[];
  /** Those of them that the newer issue may come from. */
  answered: readonly Schedule[];
  imported: Schedule;
}

interface Added {
  /** Finds the records of the project, also those that the newer issue lacks and that stay. */
  to: Renames;
  /** The ids of the assignments by which somebody was put to work here, on what the newer issue has or on what stays. */
  assignments: ReadonlySet<string>;
}

/** Tells what was added to a project here, and stays though the newer issue lacks it. All else was deleted there, and goes. */
export function addedHere(issues: Issues, inBoth: Renames): Added {
  const { open, imported } = issues;
  const isAdded = additionsTo(issues);
  const staying = <Item extends Identified>(
    list: StayingList,
    records: readonly Item[],
    needed?: ReadonlySet<unknown>,
  ) => records.filter(({ id }) => inBoth[list](id) === undefined && (needed?.has(id) || isAdded(list, id)));
  const activities = staying('activities', open.activities);
  const others = [renamedThere(issues, inBoth.activities), tasksAgain(issues, inBoth)];
  const found: Rename = (id) => inBoth.activities(id) ?? others.map((ids) => ids.get(id ?? '')).find(Boolean);
  const withActivities = { ...inBoth, activities: withFreeIds(found, activities, imported.activities) };
  const hollow = isFromMsProject(imported) ? elementsLeft(open, activities) : new Set();
  const wbs = staying('wbs', open.wbs).filter(({ id }) => !hollow.has(id) && found(id) === undefined);
  const assignments = open.assignments.filter(isWorkAdded(issues, withActivities, activities));
  const resources = staying('resources', open.resources, new Set(assignments.map(({ resourceId }) => resourceId)));
  const inUse = new Set([...activities, ...resources].map(({ calendarId }) => calendarId));
  const calendars = staying('calendars', open.calendars, inUse);
  return {
    to: {
      ...withActivities,
      wbs: withFreeIds(inBoth.wbs, wbs, imported.wbs),
      resources: withFreeIds(inBoth.resources, resources, imported.resources),
      calendars: withFreeIds(inBoth.calendars, calendars, imported.calendars),
    },
    assignments: new Set(assignments.map(({ id }) => id)),
  };
}

interface Identified {
  id: string;
}

type StayingList = 'activities' | 'wbs' | 'resources' | 'calendars';

/** Tells whether a record that the newer issue lacks was added here. */
function additionsTo({ open, older, answered, imported }: Issues): (list: StayingList, id: string) => boolean {
  if (older.length > 0) {
    return (list, id) => {
      // A file lists no more resources and calendars than it uses, so what was exported may be missing there and in use in P6.
      const known = list === 'resources' || list === 'calendars' ? older.slice(-1) : answered;
      return known.some((issue) => !byId<Identified>(issue[list]).has(id));
    };
  }
  // An export to Microsoft Project leaves a unique id on each task.
  const isAnswer = isFromMsProject(imported) && answersExport(open, imported);
  const isSent = (id: string) => isAnswer && findActivity(open.activities, id)?.mspUid !== undefined;
  return (list, id) => !isOfFile(id) && !(list === 'activities' && isSent(id));
}

/**
 * Activities that were added here and have got another name in P6, by the ids that they have there. A file that can only come
 * from an export has them under the Activity IDs of that.
 */
function renamedThere({ open, older, answered, imported }: Issues, found: Rename): ReadonlyMap<string, string> {
  const lastIssue = older.at(-1);
  const renamed = new Map<string, string>();
  if (!lastIssue || answered.length === 0 || answered.includes(lastIssue)) return renamed;
  const unknown = new Map(newActivities(open, imported, found).map(({ id, code }) => [code, id]));
  for (const { id } of open.activities) {
    const sent = byId(answered[0].activities).get(id);
    const idThere = sent && unknown.get(sent.code);
    if (idThere && found(id) === undefined && !byId(lastIssue.activities).has(id)) renamed.set(id, idThere);
  }
  return renamed;
}

/** Tasks of the file that had become summary tasks here, by the ids of these. They are tasks again, with all that they have there. */
function tasksAgain({ open, imported }: Issues, inBoth: Renames): ReadonlyMap<string, string> {
  const keyOf = (parentId: string | null | undefined, name: string) => `${parentId ?? ''}\t${name}`;
  const tasks = new Map(
    newActivities(open, imported, inBoth.activities).map((one) => [keyOf(one.wbsId, one.name), one]),
  );
  const again = new Map<string, string>();
  for (const { id, parentId, code, name } of tasks.size > 0 ? open.wbs : []) {
    const task = inBoth.wbs(id) === undefined && tasks.get(keyOf(inBoth.wbs(parentId), name));
    if (task && (task.code === code || isRowNumber(code))) again.set(id, task.id);
  }
  return again;
}

function newActivities(open: Schedule, { activities }: Schedule, found: Rename): Activity[] {
  const known = new Set(open.activities.map(({ id }) => found(id)));
  return activities.filter(({ id }) => !known.has(id));
}

/** The elements that have held activities, of which none stays. */
function elementsLeft({ activities, wbs }: Schedule, staying: readonly Activity[]): ReadonlySet<unknown> {
  const over = (some: readonly Activity[]) => {
    const elements = new Set(some.map(({ wbsId }) => wbsId));
    return new Set([...elements].flatMap((wbsId) => pathTo(wbsTree(wbs), wbsId).map(({ id }) => id)));
  };
  const held = over(staying);
  return new Set([...over(activities)].filter((id) => !held.has(id)));
}

/** Whether a record came from a file: there they are numbered, or at least their rows, and here they are not. */
const isOfFile = (id: string) => /^w?(row)?\d/.test(id);

function withFreeIds(found: Rename, staying: readonly Identified[], inFile: readonly Identified[]): Rename {
  if (staying.length === 0) return found;
  const used = new Set(inFile.map(({ id }) => id));
  const ids = new Map(staying.map(({ id }) => [id, freeId(id, used)]));
  return (id) => found(id) ?? ids.get(id ?? '');
}

/** Tells whether somebody was put to work here since the last issue, on what the newer one has or on what stays. */
function isWorkAdded(
  { older, imported }: Issues,
  to: Pick<Renames, 'activities' | 'resources'>,
  staying: readonly Identified[],
): (one: Assignment) => boolean {
  const lastIssue = older.at(-1);
  const before = byId(lastIssue?.assignments ?? []);
  const ownWork = byId(staying);
  const keyOf = (activityId = '', resourceId = '') => `${activityId}\t${resourceId}`;
  const inFile = new Set(lastIssue ? [] : imported.assignments.map((one) => keyOf(one.activityId, one.resourceId)));
  return (one) => {
    if (to.activities(one.activityId) === undefined) return false;
    if (lastIssue) return before.get(one.id)?.resourceId !== one.resourceId;
    // No file of Microsoft Project has roles that wait for somebody.
    if (!one.resourceId || ownWork.has(one.activityId)) return true;
    const resourceId = to.resources(one.resourceId);
    if (isOfFile(one.id) || inFile.has(keyOf(to.activities(one.activityId), resourceId))) return false;
    // If the file knows whom only this project had, it has come from an export, and has taken him off this work.
    return resourceId === undefined || isOfFile(one.resourceId);
  };
}
