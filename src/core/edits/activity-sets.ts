import { entryOf } from '../../basics/grouping';
import { makeId } from '../../basics/ids';
import { clamp } from '../../basics/numbers';
import { withProjectOfActivity } from '../merged-projects/members';
import { withAccountId } from '../merged-projects/repointed';
import { firstRecordId, ownRecordId } from '../merged-projects/same-resource';
import type { Activity, Relationship } from '../schedule/activity';
import { ActivityIds, idsOnArrival, largestNumber, mostDigits, numberedParts } from '../schedule/activity-ids';
import { bookedTo } from '../schedule/cost-accounts';
import { calledAsToday } from '../schedule/field-names';
import { byId, findActivity } from '../schedule/lookups';
import { userFieldsInUse } from '../schedule/names-in-use';
import { wbsMember } from '../schedule/own-project';
import type { Assignment } from '../schedule/resources';
import type { RegisterRow, Schedule, UdfDefinition, WbsNode } from '../schedule/schedule';
import { withAgreed, withAgreedKept } from './baselines';
import { withPatch } from './change-activities';
import { type CopiedRecords, recordsFor, withCopiedRecords } from './copied-records';
import { namesakeFinder, type PlaceNamings, placeNamings } from './namesakes';
import { withoutActuals, withoutPayment, withoutProgress } from './removed-progress';
import type { RowRef } from './row-places';
import { allUserFields } from './user-fields';

/** Activities that were copied, with the links among them, their work and what that may need in another project. */
export interface ActivityClipboard extends CopiedRecords {
  activities: Activity[];
  relationships: Relationship[];
  assignments: Assignment[];
  /** They know their accounts by the ids alone. */
  expenses: RegisterRow[];
  /** Where the activities stood: the clipboard outlives its project. */
  namings: PlaceNamings;
  /** What their user fields hold, which another project may not know: a date would be a text there. */
  udfDefs: readonly UdfDefinition[];
  /** The project that they come from, as it was open then: see `openedAs`. */
  from?: string | undefined;
  /** They were cut out of their project, where they can come back as themselves, with all their links. */
  isCut?: boolean | undefined;
  /** From the task sheet, summary tasks come along, from the top down; and the rows that stand under no other copied one. */
  outline?: { wbs: CopiedSummary[]; rows: RowRef[] };
}

/** What a copy of a summary task has of it. */
export type CopiedSummary = Pick<WbsNode, 'id' | 'parentId' | 'code' | 'name' | 'seq'>;

/** Copies activities, which will be pasted in the order given. */
export function copyActivitySet(schedule: Schedule, activityIds: Iterable<string>): ActivityClipboard {
  const ids = new Set(activityIds);
  const activities = [...ids].flatMap((id) => findActivity(schedule.activities, id) ?? []);
  const fields = new Set(userFieldsInUse(activities));
  // Of projects that are open together, each may have its own record of somebody, who comes along once.
  const hired = new Map<string, string>();
  const hire = (id: string) => entryOf(hired, firstRecordId(schedule, id), () => id);
  const assignments = schedule.assignments
    .filter(({ activityId }) => ids.has(activityId))
    .map((one) => doneBy(one, hire(one.resourceId)));
  const expenses = (schedule.registers?.expenses ?? []).flatMap((expense) =>
    ids.has(expense.activityId ?? '') ? copiedExpense(schedule, expense) : [],
  );
  return {
    activities,
    relationships: schedule.relationships.filter((link) => ids.has(link.predecessorId) && ids.has(link.successorId)),
    assignments,
    expenses,
    namings: placeNamings(schedule),
    ...recordsFor(schedule, { activities, assignments, expenses }),
    udfDefs: (schedule.udfDefs ?? []).filter(({ name }) => fields.has(name)),
  };
}

const doneBy = (assignment: Assignment, resourceId: string): Assignment =>
  resourceId === assignment.resourceId ? assignment : { ...assignment, resourceId };

/** An expense without what it is booked to and belongs to by name, as that may be called otherwise where it is pasted. */
function copiedExpense(schedule: Schedule, expense: RegisterRow): RegisterRow {
  const { values, ...booked } = withAccountId(expense, schedule, (id) => id ?? undefined);
  const { Project: _project, ...others } = values;
  return { ...booked, values: others };
}

/** What has been copied, now that it is cut: with the links that went for it. */
export function cutActivitySet(copied: ActivityClipboard, before: Schedule, left: Schedule): ActivityClipboard {
  const remaining = byId(left.relationships);
  return { ...copied, isCut: true, relationships: before.relationships.filter(({ id }) => !remaining.has(id)) };
}

/** Removes activities with their relationships and assignments. */
export function deleteActivities(schedule: Schedule, activityIds: Iterable<string>): Schedule {
  const ids = new Set(activityIds);
  const activities = schedule.activities.filter(({ id }) => !ids.has(id));
  if (activities.length === schedule.activities.length) return schedule;
  return {
    ...withAgreedKept(schedule, ids),
    activities,
    relationships: schedule.relationships.filter((link) => !ids.has(link.predecessorId) && !ids.has(link.successorId)),
    assignments: schedule.assignments.filter(({ activityId }) => !ids.has(activityId)),
  };
}

/**
 * Adds copies of activities with new Activity IDs and without progress, in their own WBS nodes or in a given one; null
 * is the project itself. The copies bring along what they need: calendars, user fields, resources and the like, and expenses.
 * What was cut is moved: it keeps its Activity ID, its progress and its links, and its id, by which the model, documents and
 * risks find it.
 */
export function pasteActivitySet(
  schedule: Schedule,
  clipboard: ActivityClipboard,
  targetWbs?: string | null,
): { schedule: Schedule; ids: string[] } {
  const find = namesakeFinder(clipboard.namings, placeNamings(schedule));
  const newIds = new Map<string, string>();
  const present = byId(schedule.activities);
  const moved = new Set(clipboard.isCut ? clipboard.activities.flatMap(({ id }) => (present.has(id) ? [] : id)) : []);
  const isMoved = ({ id }: Activity) => moved.has(id);
  const copied = calledAsToday(schedule, { activities: clipboard.activities, udfDefs: [...clipboard.udfDefs] });
  const arrived = copied.activities.map((source) => {
    const activity = isMoved(source) ? source : unstartedCopy(source);
    newIds.set(source.id, activity.id);
    const wbsId = targetWbs === undefined ? find('wbs', source.wbsId) : targetWbs;
    return withPatch(activity, {
      wbsId,
      projectId: wbsMember(schedule, wbsId) ?? find('members', source.projectId) ?? undefined,
    });
  });
  if (arrived.length === 0) return { schedule, ids: [] };
  const withMoved = { ...schedule, activities: [...schedule.activities, ...arrived.filter(isMoved)] };
  const free = new ActivityIds(withMoved.activities);
  const movedCodes = idsOnArrival(withMoved, isMoved, free);
  const placed = arrived.map((one) => withPatch(one, { code: movedCodes.get(one.id) ?? free.next(one.code) }));
  const relationships = clipboard.relationships.flatMap((link) => pastedLink(link, newIds, present) ?? []);
  const { activities, assignments, expenses, added } = withCopiedRecords(schedule, clipboard, {
    activities: placed,
    assignments: clipboard.assignments.flatMap((source) => pastedAssignment(clipboard, source, newIds) ?? []),
    expenses: clipboard.expenses.flatMap((source) => pastedExpense(source, newIds) ?? []),
  });
  const pasted = byId(activities);
  const work = assignments.map((one) =>
    doneBy(one, ownRecordId(schedule, pasted.get(one.activityId)!, one.resourceId)),
  );
  const edited = {
    ...schedule,
    ...added,
    ...withNewFields(schedule, copied.udfDefs),
    activities: [...schedule.activities, ...activities],
    relationships: [...schedule.relationships, ...relationships],
    assignments: [...schedule.assignments, ...work],
  };
  return { schedule: withExpenses(edited, expenses), ids: activities.map(({ id }) => id) };
}

/** The definitions of user fields with those of some that the project does not have yet, not even on an activity. */
function withNewFields(schedule: Schedule, copied: readonly UdfDefinition[]): Pick<Schedule, 'udfDefs'> {
  const known = new Set(allUserFields(schedule).map(({ name }) => name));
  const added = copied.filter(({ name }) => !known.has(name));
  return added.length === 0 ? {} : { udfDefs: [...(schedule.udfDefs ?? []), ...added] };
}

/** An activity like another, on which nothing has been done yet. */
function unstartedCopy(source: Activity): Activity {
  const copy = withPatch(source, {
    ...withoutProgress(source),
    id: makeId('act'),
    start: source.status === 'not-started' ? source.start : (source.baselineStart ?? source.start),
    // The number and the name of the source's row in its Microsoft Project file.
    ...{ mspUid: undefined, mspName: undefined },
  });
  const steps = copy.steps?.map((step) => ({ ...step, id: makeId('step') }));
  // Nobody has agreed on it yet.
  return withAgreed(withPatch(copy, { steps }), null);
}

/** A link between pasted activities, or from a moved one to another that stayed; null for any other. */
function pastedLink(
  link: Relationship,
  newIds: ReadonlyMap<string, string>,
  present: ReadonlyMap<string, Activity>,
): Relationship | null {
  const { predecessorId, successorId } = link;
  const isMoved = (id: string) => newIds.get(id) === id;
  const isAsBefore = (id: string) => isMoved(id) || (!newIds.has(id) && present.has(id));
  if (isAsBefore(predecessorId) && isAsBefore(successorId)) return link;
  const [from, to] = [newIds.get(predecessorId), newIds.get(successorId)];
  return from && to ? { ...link, id: makeId('rel'), predecessorId: from, successorId: to } : null;
}

/** The assignment of a pasted activity; null for whoever was only kept for what he had done. */
function pastedAssignment(
  { activities }: ActivityClipboard,
  source: Assignment,
  newIds: ReadonlyMap<string, string>,
): Assignment | null {
  const activityId = newIds.get(source.activityId)!;
  if (activityId === source.activityId) return source;
  const planned = withoutActuals(findActivity(activities, source.activityId)!, source);
  return planned && { ...planned, id: makeId('asg'), activityId };
}

/** The expense of a copy, as it was planned; null for work that was moved, as its own have waited for it. */
function pastedExpense(source: RegisterRow, newIds: ReadonlyMap<string, string>): RegisterRow | null {
  const activityId = newIds.get(source.activityId ?? '')!;
  return activityId === source.activityId ? null : { ...withoutPayment(source), id: makeId('expenses'), activityId };
}

/** The project with more expenses, under what it calls their accounts. */
function withExpenses(schedule: Schedule, added: readonly RegisterRow[]): Schedule {
  if (added.length === 0) return schedule;
  const named = added.map((expense) => {
    const { costAccountId } = expense;
    return withProjectOfActivity(schedule, costAccountId ? bookedTo(schedule, expense, costAccountId) : expense);
  });
  const { registers } = schedule;
  return { ...schedule, registers: { ...registers, expenses: [...(registers?.expenses ?? []), ...named] } };
}

/** How activities are numbered: a prefix, and numbers with leading zeros up to a width. */
export interface Numbering {
  prefix: string;
  start: number;
  increment: number;
  width: number;
}

/** A numbering that begins with an Activity ID. */
export function numberingFrom(code: string): Numbering {
  const { prefix, number, width } = numberedParts(code) ?? { prefix: 'A', number: 1000, width: 0 };
  return { prefix, start: number, increment: 10, width };
}

/** The numbering with other fields, of whose numbers only what makes Activity IDs is taken. */
export function withNumbering(numbering: Numbering, fields: Partial<Numbering>): Numbering {
  const { prefix, start, increment, width } = { ...numbering, ...fields };
  const whole = (value: number, least: number, most: number) => clamp(Math.trunc(value), least, most);
  return {
    prefix,
    start: whole(start, 0, largestNumber),
    increment: whole(increment, 1, largestNumber),
    width: whole(width, 0, mostDigits),
  };
}

/** Numbers activities anew in the order given; numbers that other activities have are left out. */
export function renumberActivities(
  schedule: Schedule,
  activityIds: readonly string[],
  { prefix, start, increment, width }: Numbering,
): { schedule: Schedule; changed: number } {
  const renumbered = new Set(activityIds);
  const others = schedule.activities.filter(({ id }) => !renumbered.has(id));
  const codes = new ActivityIds(others);
  const step = Math.max(1, increment);
  const newCodes = new Map<string, string>();
  let next = start;
  for (const id of activityIds) {
    const { id: code, number } = codes.count(prefix, width, next, step);
    newCodes.set(id, code);
    next = number + step;
  }
  let changed = 0;
  const activities = schedule.activities.map((activity) => {
    const code = newCodes.get(activity.id);
    if (code === undefined || code === activity.code) return activity;
    changed++;
    return { ...activity, code };
  });
  return { schedule: changed === 0 ? schedule : { ...schedule, activities }, changed };
}
