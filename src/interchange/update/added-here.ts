import { freeId } from '../../basics/ids';
import { pathTo } from '../../basics/tree';
import type { Renames } from '../../core/merged-projects/repointed';
import { answersExport, type Rename } from '../../core/schedule/counterparts';
import { byId, isFromMsProject, wbsTree } from '../../core/schedule/lookups';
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
  const found = withRenamedThere(issues, inBoth.activities);
  const activities = staying('activities', open.activities);
  const wbs = staying('wbs', open.wbs);
  const withActivities = { ...inBoth, activities: withFreeIds(found, activities, imported.activities) };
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
  const sent = isFromMsProject(imported) && answersExport(open, imported) ? sentToMsProject(open) : new Set();
  return (_list, id) => !isOfFile(id) && !sent.has(id);
}

/**
 * Finds activities as before, and those that were added here and have got another name in P6. A file that can only come from an
 * export has them under the Activity IDs of that.
 */
function withRenamedThere({ open, older, answered, imported }: Issues, found: Rename): Rename {
  const lastIssue = older.at(-1);
  if (!lastIssue || answered.length === 0 || answered.includes(lastIssue)) return found;
  const known = new Set(open.activities.map(({ id }) => found(id)));
  const others = new Map(imported.activities.flatMap(({ id, code }) => (known.has(id) ? [] : [[code, id] as const])));
  if (others.size === 0) return found;
  const renamed = open.activities.flatMap(({ id }) => {
    const sent = byId(answered[0].activities).get(id);
    const isLost = found(id) === undefined && sent && !byId(lastIssue.activities).has(id);
    return isLost ? [[id, others.get(sent.code)] as const] : [];
  });
  const ids = new Map(renamed);
  return (id) => found(id) ?? ids.get(id ?? '');
}

/** What an export has taken along: it leaves a unique id on each task. */
function sentToMsProject({ activities, wbs }: Schedule): ReadonlySet<unknown> {
  const sent = activities.filter(({ mspUid }) => mspUid !== undefined);
  const elements = new Set(sent.map(({ wbsId }) => wbsId));
  const over = [...elements].flatMap((id) => pathTo(wbsTree(wbs), id));
  return new Set([...sent, ...over].map(({ id }) => id));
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
