import { remembered, rememberedTogether } from '../../basics/remembered';
import type { Activity } from './activity';
import { isRowNumber } from './activity-ids';
import { byId, isFromMsProject } from './lookups';
import type { Schedule } from './schedule';
import { type CodeOf, codeHere, codeInFiles, rowsOf, xerSourceOf } from './xer-source';

/** Activities of one schedule by the ids of those in another that are the same work. */
export type Counterparts = ReadonlyMap<string, Activity>;

/**
 * The Activity IDs of a file from Microsoft Project are its row numbers, which move when a task is inserted. What
 * stays with a task there is its unique id.
 */
export function goByUid(one: Schedule, other: Schedule): boolean {
  return isFromMsProject(one) && isFromMsProject(other);
}

/**
 * For each activity of a schedule the same one in another issue of it: by Activity ID, and of several the last. Where these
 * were dealt out anew here, so that other work has them now, those that P6 knows the activities by.
 */
export const counterparts = rememberedTogether((from: Schedule, to: Schedule): Counterparts => {
  const found = pairsOf(from, to, codeHere, codeHere);
  const [fromCode, toCode] = [from, to].map(codeInFiles);
  if (fromCode === codeHere && toCode === codeHere) return found;
  const asInP6 = pairsOf(from, to, fromCode, toCode);
  return countNamesakes(from, asInP6) > countNamesakes(from, found) ? asInP6 : found;
});

/**
 * Whether a file is another issue of a project: it has the code of that, or calls at least half of the activities that it has
 * in common with it the same. A stranger's may well have some of the same Activity IDs.
 */
export function isIssueOf(project: Schedule, file: Schedule): boolean {
  const found = counterparts(project, file);
  const { projectCode } = project;
  const isSameProject = projectCode === file.projectCode && !anyonesCode.test(projectCode);
  return found.size > 0 && (isSameProject || countNamesakes(project, found) * 2 >= found.size);
}

/** What projects are called, here and in other programs, until somebody gives them a code. */
const anyonesCode = /^(NEW(PROJ.*)?|MSP|Project\d*)?$/i;

/** How many activities are found as work of the same name, be it the one that P6 knows them by or that they have here. */
function countNamesakes(schedule: Schedule, found: Counterparts): number {
  const inP6 = namesInP6(schedule);
  return schedule.activities.filter(({ id, name }) => {
    const now = found.get(id)?.name;
    return now !== undefined && (now === name || now === inP6.get(id));
  }).length;
}

const namesInP6 = remembered((schedule: Schedule): ReadonlyMap<string | undefined, string | undefined> => {
  const source = xerSourceOf(schedule);
  return new Map(source && rowsOf(source, 'TASK').map(({ task_id, task_name }) => [task_id, task_name]));
});

function pairsOf(from: Schedule, to: Schedule, fromCode: CodeOf, toCode: CodeOf): Counterparts {
  // Held against a project of another source, such a row number means a task only if both have its name.
  const goesByName = isFromMsProject(from) !== isFromMsProject(to);
  // A plan from Microsoft Project keeps these numbers while P6 updates it. Projects that are open as one share theirs.
  const uidOf = from.sourceFormat && to.sourceFormat ? (activity: Activity) => activity.mspUid : () => undefined;
  const byUid = new Map(to.activities.map((activity) => [uidOf(activity), activity]));
  byUid.delete(undefined);
  const paired = new Set(from.activities.map((activity) => byUid.get(uidOf(activity))));
  const byCode = new Map(to.activities.filter((one) => !paired.has(one)).map((one) => [toCode(one), one]));
  byCode.delete(undefined);

  const found = new Map<string, Activity>();
  for (const activity of from.activities) {
    const uid = uidOf(activity);
    const code = fromCode(activity);
    const namesake = byCode.get(code);
    const areOtherTasks =
      namesake &&
      (goesByName
        ? isRowNumber(code!) && namesake.name !== activity.name
        : uid !== undefined && uidOf(namesake) !== undefined);
    const counterpart = byUid.get(uid) ?? (areOtherTasks ? undefined : namesake);
    if (counterpart) found.set(activity.id, counterpart);
  }
  return found;
}

/** Records that hang on activities, such as 4D links, moved to those of a newer issue; and those left without one. */
export function movedLinks<Link extends { activityId: string }>(
  successors: Counterparts,
  links: readonly Link[],
): { links: Link[]; dropped: Link[] } {
  return {
    links: links.flatMap((link) => {
      const activity = successors.get(link.activityId);
      return activity ? { ...link, activityId: activity.id } : [];
    }),
    dropped: links.filter(({ activityId }) => !successors.has(activityId)),
  };
}

/** Gives the id that a record of one schedule has in the other; undefined when it is not there. */
export type Rename = (id: string | null | undefined) => string | undefined;

/** What a record is known by among those of its list. */
export type NameOf<Item> = (record: Item, list: Item[]) => string | undefined;

/** A list as it was in older issues, and as it is in the open schedule. */
export interface Earlier<Item> {
  older: (Item[] | undefined)[];
  own: Item[] | undefined;
}

/** Finds records by what planners call them, be it the name that they had in an older issue or that of today. */
export function namesakes<Item extends { id: string }>(
  { older, own }: Earlier<Item>,
  newer: Item[] = [],
  nameOf: NameOf<Item>,
): Rename {
  const ids = new Map(newer.map((record) => [nameOf(record, newer), record.id]));
  const idIn = (list: Item[] = [], id: string) => {
    const record = byId(list).get(id);
    return record && ids.get(nameOf(record, list));
  };
  return (id) => {
    for (const list of [...older, own]) {
      const found = idIn(list, id ?? '');
      if (found !== undefined) return found;
    }
    return undefined;
  };
}
