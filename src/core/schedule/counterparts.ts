import { isMadeId } from '../../basics/ids';
import { remembered, rememberedTogether } from '../../basics/remembered';
import { treePaths } from '../../basics/tree';
import type { Activity } from './activity';
import { isRowNumber } from './activity-ids';
import { byId, isFromMsProject, wbsPaths, wbsTree } from './lookups';
import { hasIdOf } from './names-in-files';
import { type SameWork, sameWork, type Work } from './same-work';
import type { Schedule, WbsNode, XerTables } from './schedule';
import { type CodeOf, codeInFiles, rowsOf, xerSourceOf } from './xer-source';
import { textInFile } from './xer-text';

/*
 * A plan comes back from a contractor, a colleague, a copy or a spreadsheet. Some records are new there, some have other
 * names, and all may be numbered anew. Here it is told which is which.
 */

/** Activities of one schedule by the ids of those in another that are the same work. */
export type Counterparts = ReadonlyMap<string, Activity>;

/** For each activity of a schedule the same one in another state of it. */
export const counterparts = rememberedTogether((from: Schedule, to: Schedule): Counterparts => {
  const later = new Map<string, Activity>();
  sameActivities(from, to).places.forEach((other, place) => {
    if (other >= 0) later.set(from.activities[place].id, to.activities[other]);
  });
  return later;
});

const sameActivities = rememberedTogether((from: Schedule, to: Schedule) => {
  const elements = sameElements(from, to);
  return byNamesOfBoth(from, to, (one, other) =>
    sameWork(
      worksOf(one, (wbsId) => elements.get(wbsId) ?? `only there: ${wbsId}`),
      worksOf(other, (wbsId) => wbsId),
      renamedBetween(from, to),
    ),
  );
});

/** Finds records by their names, which an XER file may have with "?" for letters that it cannot hold. */
function byNamesOfBoth(from: Schedule, to: Schedule, find: (from: Schedule, to: Schedule) => SameWork): SameWork {
  const found = find(from, to);
  if (found.renamed === 0 && !found.places.includes(-1)) return found;
  const hasNamesOf = (one: Schedule, other: Schedule) => {
    const names = changedByFile(other);
    return names.size > 0 && [...one.activities, ...one.wbs].some(({ name }) => names.has(name));
  };
  return hasNamesOf(from, to) || hasNamesOf(to, from) ? find(asInFile(from), asInFile(to)) : found;
}

/** The names that read otherwise in an XER file, as that has them. */
const changedByFile = remembered(({ activities, wbs }: Schedule): ReadonlySet<string> => {
  const names = new Set<string>();
  for (const { name } of [...activities, ...wbs]) {
    const inFile = textInFile(name);
    if (inFile !== name) names.add(inFile);
  }
  return names;
});

const asInFile = remembered((schedule: Schedule): Schedule => {
  const named = <Item extends { name: string }>(record: Item) => ({ ...record, name: textInFile(record.name) });
  return { ...schedule, activities: schedule.activities.map(named), wbs: schedule.wbs.map(named) };
});

type ElementOf = (wbsId: string) => string;

function worksOf(schedule: Schedule, elementOf: ElementOf): Work[] {
  return schedule.activities.map((activity) => new ActivityAsWork(schedule, activity, elementOf));
}

/** Most is only asked of the few activities that are not found at once. */
class ActivityAsWork implements Work {
  readonly #schedule: Schedule;
  readonly #activity: Activity;
  readonly #elementOf: ElementOf;

  constructor(schedule: Schedule, activity: Activity, elementOf: ElementOf) {
    this.#schedule = schedule;
    this.#activity = activity;
    this.#elementOf = elementOf;
  }

  get guid() {
    return guidsOfActivities(this.#schedule).get(this.#activity.id);
  }

  get ownId() {
    const { id } = this.#activity;
    return isAddedHere(this.#schedule, id) ? id : undefined;
  }

  get name() {
    return this.#activity.name;
  }

  get nameInFile() {
    return namesInFiles(this.#schedule).get(this.#activity.id) ?? this.#activity.mspName;
  }

  get place() {
    const { wbsId } = this.#activity;
    return wbsId === null ? '' : this.#elementOf(wbsId);
  }

  get numbers() {
    const { code, mspUid } = this.#activity;
    return [mspUid?.toString(), codeInFiles(this.#schedule)(this.#activity), code];
  }
}

/**
 * What tells that an activity which a schedule has no more has come back in another state of it, as its name is forgotten by
 * then: its id, its Activity ID, or nothing where numbers were dealt out anew.
 */
export function lastingNumber(from: Schedule, to: Schedule): 'id' | 'code' | null {
  const { holds } = sameActivities(from, to);
  // There an Activity ID is a row number, and the id never passes on to another task.
  if (isFromMsProject(from) && isFromMsProject(to) && holds(0)) return 'id';
  return holds(1) || holds(2) ? 'code' : null;
}

/** For the id of each WBS element that of the same one in another state of the schedule. */
export const sameElements = rememberedTogether((from: Schedule, to: Schedule): ReadonlyMap<string, string> => {
  const { places } = byNamesOfBoth(from, to, (one, other) =>
    sameWork(elementsOf(one), elementsOf(other), renamedBetween(from, to)),
  );
  return new Map(from.wbs.flatMap(({ id }, place) => (places[place] < 0 ? [] : [[id, to.wbs[places[place]].id]])));
});

function elementsOf(schedule: Schedule): Work[] {
  const { wbs } = schedule;
  const guids = guidsIn(schedule, 'PROJWBS', 'wbs_id');
  return wbs.map(({ id, parentId, name }) => ({
    guid: guids.get(id),
    ownId: isAddedHere(schedule, id) ? id : undefined,
    name,
    place: namePaths(wbs).get(parentId ?? ''),
    numbers: [wbsPaths(wbs).get(id), id],
  }));
}

const guidsOfActivities = remembered((schedule: Schedule) => guidsIn(schedule, 'TASK', 'task_id'));

const namePaths = remembered((wbs: readonly WbsNode[]) => treePaths(wbsTree(wbs), ({ name }) => name, '\n'));

function guidsIn(schedule: Schedule, table: string, idField: string): ReadonlyMap<string, string> {
  const guids = new Map<string, string>();
  const source = xerSourceOf(schedule);
  if (source) for (const row of rowsOf(source, table)) if (row.guid) guids.set(row[idField], row.guid);
  return guids;
}

/** How many activities are the same in two states of a schedule, and not only by their number. */
export function countNamed(from: Schedule, to: Schedule): number {
  return sameActivities(from, to).named;
}

/**
 * Whether a file is another issue of a project: it has the code of that, its names find half of the smaller plan, or half of
 * the activities that have the same Activity ID on both sides have the same name as well. A stranger's may well have some of
 * the same Activity IDs.
 */
export function isIssueOf(project: Schedule, file: Schedule): boolean {
  const { named, renamed } = sameActivities(project, file);
  if (named + renamed === 0) return false;
  const isSameProject = hasIdOf(project, file) && !anyonesCode.test(file.projectCode);
  const smaller = Math.min(project.activities.length, file.activities.length);
  return isSameProject || named * 2 >= smaller || haveSameNames(project, file);
}

/** What projects are called, here and in other programs, until somebody gives them a code. */
const anyonesCode = /^(NEW(PROJ.*)?|MSP|Project\d*)?$/i;

/** Whether at least half of the activities that have the same Activity ID have the same name. Row numbers are none. */
function haveSameNames(project: Schedule, file: Schedule): boolean {
  const codeInFile = codeInFiles(project);
  const codeOf: CodeOf = (activity) => {
    const code = codeInFile(activity);
    return code === undefined || isRowNumber(code) ? undefined : code;
  };
  return sameByNumber(project, file, codeOf).length > 0;
}

/**
 * Whether a file is the answer to an export of a project: it has work that was numbered here under that name and number.
 * Microsoft Project knows work by its unique id, which all but its own tasks get with an export, and P6 by its Activity ID.
 */
export const answersExport = rememberedTogether(
  (project: Schedule, file: Schedule): boolean => workOfExport(project, file).length > 0,
);

const workOfExport = rememberedTogether((project: Schedule, file: Schedule): readonly Activity[] =>
  isFromMsProject(file)
    ? sameByNumber(project, file, uidOf).filter((activity) => uidOf(activity) !== activity.id)
    : sameByNumber(project, file, codeInFiles(project)).filter(({ id }) => isAddedHere(project, id)),
);

const uidOf: CodeOf = ({ mspUid }) => mspUid?.toString();

/** The activities that have the same number and name in a file, if at least half of those with the same number do. */
function sameByNumber(project: Schedule, file: Schedule, numberOf: CodeOf): Activity[] {
  const numberInFile = numberOf === uidOf ? uidOf : codeInFiles(file);
  const named = new Map(file.activities.map((activity) => [numberInFile(activity), activity.name]));
  named.delete(undefined);
  const inFiles = namesInFiles(project);
  const common = project.activities.filter((activity) => named.has(numberOf(activity)));
  const same = common.filter((activity) => {
    const name = named.get(numberOf(activity));
    const known = [activity.name, textInFile(activity.name), inFiles.get(activity.id), activity.mspName];
    return name !== undefined && known.includes(name);
  });
  return same.length * 2 >= common.length ? same : [];
}

/** Whether a record was added here: the last issue lacks it or, where none is known, its id was made here. */
function isAddedHere(schedule: Schedule, id: string): boolean {
  const source = xerSourceOf(schedule);
  return source ? !idsIn(source).has(id) : isMadeId(id);
}

const idsIn = remembered((tables: XerTables): ReadonlySet<string> => {
  const [tasks, elements] = [rowsOf(tables, 'TASK'), rowsOf(tables, 'PROJWBS')];
  return new Set([...tasks.map(({ task_id }) => task_id), ...elements.map(({ wbs_id }) => wbs_id)]);
});

/**
 * Tells whether two records with one number and different names can be the same. Both sides take the next free number for what
 * they add, so one that was given here has to have gone out with an export, to which the other state is the answer.
 */
function renamedBetween(from: Schedule, to: Schedule): (one: Work, other: Work) => boolean {
  const isKnown = (ownId: string | undefined, here: Schedule, there: Schedule) => {
    if (ownId === undefined) return true;
    const { sentXer, activities } = here;
    const isSent = (sentXer && idsIn(sentXer).has(ownId)) || byId(activities).get(ownId)?.mspUid !== undefined;
    // What two copies of a project share is no answer.
    return isSent && workOfExport(here, there).some((activity) => !byId(there.activities).has(activity.id));
  };
  return (one, other) => isKnown(one.ownId, from, to) && isKnown(other.ownId, to, from);
}

/** The names that activities have in P6: those of the last issue, and for what was added here those of the last export. */
const namesInFiles = remembered((schedule: Schedule): ReadonlyMap<string, string> => {
  const rows = [schedule.sentXer, xerSourceOf(schedule)].flatMap((tables) => (tables ? rowsOf(tables, 'TASK') : []));
  return new Map(rows.map(({ task_id, task_name }) => [task_id, task_name]));
});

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
