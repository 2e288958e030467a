import { groupedBy } from '../../basics/grouping';
import { freeId, isMadeId } from '../../basics/ids';
import { paired } from '../../basics/pairs';
import { type Steps, stages } from '../../basics/steps';
import { sameJson, withSettings } from '../../basics/unchanged';
import { workingTimeText } from '../../core/calendar/calendar';
import type { Renames } from '../../core/merged-projects/repointed';
import { renameTo, withIdsOfInSteps, withMissing, withNewNames } from '../../core/merged-projects/shared-ids';
import type { Activity, Relationship } from '../../core/schedule/activity';
import { idsOnArrival } from '../../core/schedule/activity-ids';
import type { Rename } from '../../core/schedule/counterparts';
import { byId, findActivity, isFromMsProject } from '../../core/schedule/lookups';
import { buildOutlineRows, type OutlineRow } from '../../core/schedule/outline';
import type { Assignment, Resource } from '../../core/schedule/resources';
import type { Schedule } from '../../core/schedule/schedule';
import { fileTablesOf, rowsOf, xerSourceOf } from '../../core/schedule/xer-source';
import { tenthsPerHour } from '../mspdi/forms';
import { readMspXmlInSteps } from '../mspdi/read-schedule';
import { summaryId } from '../mspdi/summary-links';
import { assignUids, type Uids } from '../mspdi/uids';
import { writeMspXmlInSteps } from '../mspdi/write-schedule';
import { compact } from '../values';
import { tablesOfLists } from '../xer/export-state';
import { deletedWorkInSteps } from './deleted-work';
import { settledFields } from './settle';
import { settledCalendar } from './settled-calendar';

/*
 * A plan of P6 may go to somebody who has Microsoft Project, and come back. It stays one of P6, so its records keep the ids
 * under which their rows stand. Such a file has no place for some of it and only comes near to more, such as odd hours. So it is
 * held against what it would say if nothing had been changed there: what is alike stays as it is here.
 */

/**
 * A file of Microsoft Project as an issue of a plan of P6, with the ids and the tables of that. Any other is as it was, and so is
 * what this has made of one.
 */
export function* asIssueInSteps(project: Schedule, file: Schedule): Steps<Schedule> {
  return (yield* issueForInSteps(project, file))(project);
}

/** Tells the same for the project or what that has become meanwhile. */
export function* issueForInSteps(project: Schedule, file: Schedule): Steps<(open: Schedule) => Schedule> {
  const source = xerSourceOf(project);
  if (!isFromMsProject(file) || xerSourceOf(file) || !source) return () => file;
  const [restoring, writing, reading, naming] = stages([1, 8, 6, 4]);
  const plan = withMissing(project, yield* restoring(deletedWorkInSteps(project, source, file)), planLists);
  const isKnownByNumber = numberedIn(project);
  const rows = buildOutlineRows(plan, 'current');
  const listOf = ({ kind }: OutlineRow) => (kind === 'wbs' ? 'wbs' : 'activities');
  const isNumbered = (row: OutlineRow) => isKnownByNumber(listOf(row), row.id);
  // What no export had takes no number from the others.
  const uids = assignUids(plan, [...rows.filter(isNumbered), ...rows.filter((row) => !isNumbered(row))]);
  const texts: string[] = [];
  yield* writing(writeMspXmlInSteps(plan, (text) => texts.push(text), uids));
  const unchanged = yield* reading(readMspXmlInSteps(texts.join('')));
  const [changed] = yield* naming(withIdsOfInSteps(unchanged, [file]));
  const nameIn = (schedule: Schedule, list: NumberedList, id: string) => byId<Named>(schedule[list]).get(id)?.name;
  const isSame: IsSame = (list, id, idInFile) =>
    isKnownByNumber(list, id) || nameIn(unchanged, list, idInFile) === nameIn(changed, list, idInFile);
  const named = [withNewNames(unchanged, idsOfPlan(plan, uids)), withNewNames(changed, idsOfPlan(plan, uids, isSame))];
  const states = named.map(withIdsOfWork(plan));
  return (open) => {
    const whole = withMissing(open, plan, planLists);
    // What was added meanwhile joins the others like all that the file lacks.
    const wasThere = (list: NumberedList) => (record: Identified) => byId<Identified>(plan[list]).has(record.id);
    const own: Schedule = {
      ...whole,
      activities: whole.activities.filter(wasThere('activities')),
      wbs: whole.wbs.filter(wasThere('wbs')),
    };
    const [before, now] = withOwnNumbers(own, states);
    return settledIssue(open, own, before, now);
  };
}

type NumberedList = 'activities' | 'wbs' | 'calendars' | 'resources';

/** The lists of a plan that Microsoft Project knows, too. */
const planLists = ['activities', 'wbs', 'calendars', 'resources', 'assignments'] as const;

interface Identified {
  id: string;
}

interface Named extends Identified {
  name: string;
}

/**
 * Tells whether a record has the number here that an export gave it. What was added or deleted since has none, so the file may
 * have the same number for something else.
 */
function numberedIn(project: Schedule): (list: NumberedList, id: string) => boolean {
  const wasExported = project.activities.some(({ mspUid }) => mspUid !== undefined);
  return (list, id) => {
    if (list === 'activities' && wasExported) return findActivity(project.activities, id)?.mspUid !== undefined;
    return byId<Named>(project[list]).has(id) && !isMadeId(id);
  };
}

/** The file as it is now, with what is of the plan where it says the same as before. */
function settledIssue(open: Schedule, own: Schedule, before: Schedule, file: Schedule): Schedule {
  const now = withCalendarsOfHere(own, file);
  const settledActivities = settledRecords(own.activities, before.activities, now.activities);
  const codes = idsOnArrival({ ...own, activities: settledActivities }, ({ id }) => !byId(open.activities).has(id));
  const activities = settledActivities.map((one) =>
    withSettings(one, {
      code: codes.get(one.id) ?? one.code,
      mspUid: byId(now.activities).get(one.id)?.mspUid ?? one.mspUid,
    }),
  );
  const isThere = (id: string) => byId(activities).has(id);
  const work = settledRecords(own.assignments, before.assignments, now.assignments);
  const { dataDate, noStatusDate, idleStatusDate, projectId, externalRelationships } = own;
  const parts = {
    activities,
    wbs: settledRecords(own.wbs, before.wbs, now.wbs),
    calendars: settledRecords(own.calendars, before.calendars, now.calendars, settledCalendar),
    resources: settledRecords(own.resources, before.resources, now.resources),
    assignments: work.filter(({ activityId }) => isThere(activityId)),
    relationships: withFurtherLinks(own, now),
    externalRelationships: externalRelationships?.filter(({ successorId }) => isThere(successorId)),
    // Without a status date, the file only tells when it was saved.
    ...(now.noStatusDate && !now.idleStatusDate && { dataDate }),
    ...{ noStatusDate, idleStatusDate, projectId, sourceFormat: now.sourceFormat },
    ...fileTablesOf(own),
  };
  const others = (Object.keys({ ...before, ...now }) as (keyof Schedule)[]).filter((part) => !(part in parts));
  return compact<Schedule>({ ...now, ...settledFields(others, before, now, own), ...parts });
}

/**
 * Microsoft Project gives each resource a calendar that is called like it. Projects of P6 share their resources, so one keeps what
 * it has there unless that has got days of its own.
 */
function withCalendarsOfHere(own: Schedule, { calendars, resources, ...others }: Schedule): Schedule {
  const names = new Set(resources.map(({ name }) => name));
  const [ofResources, usual] = [true, false].map((are) => calendars.filter(({ name }) => names.has(name) === are));
  const usualTimes = new Set(usual.map(workingTimeText));
  const special = byId(ofResources.filter((one) => !usualTimes.has(workingTimeText(one))));
  const empty = byId(ofResources.filter(({ id }) => !special.has(id) && !byId(own.calendars).has(id)));
  const withOwnCalendar = (resource: Resource) => {
    const { id, calendarId } = resource;
    const mine = byId(own.resources).get(id);
    const isOfFile = special.has(calendarId ?? '') || !(mine || empty.has(calendarId ?? ''));
    return isOfFile ? resource : withSettings(resource, { calendarId: mine?.calendarId });
  };
  return {
    ...others,
    calendars: calendars.filter(({ id }) => !empty.has(id)),
    resources: resources.map(withOwnCalendar),
  };
}

type IsSame = (list: NumberedList, id: string, idInFile: string) => boolean;

/** Gives the ids of the plan for the numbers that a file would have. What is new gets none under which P6 has a row. */
function idsOfPlan(open: Schedule, uids: Uids, isSame: IsSame = () => true): Renames {
  const idsOf = (list: NumberedList, numbers: ReadonlyMap<string, number>) => {
    const idInFile = list === 'wbs' ? summaryId : (uid: string) => uid;
    const known = Array.from(numbers, ([id, uid]) => [idInFile(String(uid)), id] as const);
    return renameTo(takenIds(open, list), new Map(known.filter(([there, id]) => isSame(list, id, there))));
  };
  const same: Rename = (id) => id ?? undefined;
  return {
    activities: idsOf('activities', uids.tasks),
    wbs: idsOf('wbs', uids.summaries),
    calendars: idsOf('calendars', uids.calendars),
    resources: idsOf('resources', uids.resources),
    // Microsoft Project knows none of these.
    ...{ roles: same, shifts: same, curves: same, costAccounts: same, obs: same, fundingSources: same },
  };
}

function takenIds(open: Schedule, list: NumberedList | 'assignments') {
  const [table, idField] = tablesOfLists[list];
  const rows = [open.sourceXer, open.sentXer].flatMap((tables) => (tables ? rowsOf(tables, table) : []));
  return [...open[list], ...rows.map((row) => ({ id: row[idField] }))];
}

/** A state with the ids of the plan for the work of its resources, which is known by who does what. */
function withIdsOfWork(own: Schedule): (state: Schedule) => Schedule {
  return (state) => {
    const pairs = paired<Assignment>(state.assignments, own.assignments, [
      ({ activityId, resourceId }) => `${activityId}\t${resourceId}`,
    ]);
    const idOf = renameTo(takenIds(own, 'assignments'), new Map(Array.from(pairs, ([one, { id }]) => [one.id, id])));
    return { ...state, assignments: state.assignments.map((one) => ({ ...one, id: idOf(one.id)! })) };
  };
}

type Settle<Item> = (before: Item, now: Item, own: Item) => Item;

/** The records of a plan with what was changed in the file, but for those that it lacks, and then what is new there. */
function settledRecords<Item extends { id: string }>(
  own: readonly Item[],
  before: readonly Item[],
  now: readonly Item[],
  settle: Settle<Item> = settledRecord,
): Item[] {
  const known = own.flatMap((mine) => {
    const was = byId(before).get(mine.id);
    const is = byId(now).get(mine.id);
    // No such file could have it.
    if (!was) return mine;
    return is ? (sameJson(was, is) ? mine : settle(was, is, mine)) : [];
  });
  return [...known, ...now.filter(({ id }) => !byId(own).has(id))];
}

function settledRecord<Item extends object>(before: Item, now: Item, own: Item): Item {
  const fields = Object.keys({ ...before, ...now }) as (keyof Item)[];
  return withSettings(own, settledFields(fields, before, now, own));
}

/**
 * Two states of a plan with its Activity IDs, of which a file only has the rows, and with its places, unless the second has
 * another order: then all there have those of the file. P6 sorts activities itself, so most plans have none for them.
 */
function withOwnNumbers(own: Schedule, [before, now]: Schedule[]): Schedule[] {
  const hasPlaces = own.activities.some(({ seq }) => seq !== undefined);
  const outline = ({ wbs, activities }: Schedule) =>
    [...wbs, ...(hasPlaces ? activities : [])].sort((one, other) => one.seq! - other.seq!).map(({ id }) => id);
  const rows = outline(now);
  const left = new Set(rows);
  const isInOrder = sameJson(
    outline(before).filter((id) => left.has(id)),
    rows,
  );
  return [before, now].map((state) => {
    const keepsPlaces = state === before || isInOrder;
    return {
      ...state,
      wbs: state.wbs.map((node) => ({
        ...node,
        seq: (keepsPlaces ? byId(own.wbs).get(node.id)?.seq : null) ?? node.seq,
      })),
      activities: state.activities.map(({ seq, ...activity }) => {
        const { code = activity.code, seq: place } = byId(own.activities).get(activity.id) ?? {};
        return withSettings<Activity>({ ...activity, code }, { seq: hasPlaces && !keepsPlaces ? seq : place });
      }),
    };
  });
}

/**
 * The links of the file. Between two activities Microsoft Project has only one, so the others that a plan of P6 has there stay as
 * long as the two are linked.
 */
function withFurtherLinks({ relationships: own }: Schedule, { relationships }: Schedule): Relationship[] {
  const keyOf = ({ predecessorId, successorId }: Relationship) => `${predecessorId}>${successorId}`;
  const known = groupedBy(own, keyOf);
  const places = new Map(own.map(({ id }, place) => [id, place]));
  const ids = new Set(places.keys());
  const links = relationships.flatMap((link) => {
    const pair = known.get(keyOf(link));
    if (!pair) return { ...link, id: freeId(link.id, ids) };
    const same = pair.find(({ type }) => type === link.type) ?? pair[0];
    return pair.map((one) => (one !== same || isAlike(one, link) ? one : { ...link, id: one.id }));
  });
  const placeOf = ({ id }: Relationship) => places.get(id) ?? own.length;
  return links.sort((one, other) => placeOf(one) - placeOf(other));
}

function isAlike(one: Relationship, other: Relationship): boolean {
  const [lag, otherLag] = [one, other].map(({ lagHours }) => Math.round(lagHours * tenthsPerHour));
  return one.type === other.type && lag === otherLag && !one.elapsedLag === !other.elapsedLag;
}
