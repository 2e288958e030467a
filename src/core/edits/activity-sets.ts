import { makeId } from '../../basics/ids';
import { clamp } from '../../basics/numbers';
import type { WorkCalendar } from '../calendar/calendar';
import { firstRecordId, ownRecordId } from '../merged-projects/same-resource';
import type { Activity, Relationship } from '../schedule/activity';
import { ActivityIds, largestNumber, mostDigits, numberedParts } from '../schedule/activity-ids';
import { calledAsToday } from '../schedule/field-names';
import { byId, findActivity } from '../schedule/lookups';
import { userFieldsInUse } from '../schedule/names-in-use';
import { wbsMember } from '../schedule/own-project';
import type { Assignment } from '../schedule/resources';
import type { Schedule, UdfDefinition, WbsNode } from '../schedule/schedule';
import { withAgreed, withAgreedKept } from './baselines';
import { withPatch } from './change-activities';
import { withCopiedCalendars } from './copied-calendars';
import { type FindNamesake, type Namings, namesakeFinder, namingsOf } from './namesakes';
import { withoutActuals, withoutProgress } from './removed-progress';
import type { RowRef } from './row-places';
import { allUserFields } from './user-fields';

/** Activities that were copied, with the links among them and their assignments. */
export interface ActivityClipboard {
  activities: Activity[];
  relationships: Relationship[];
  assignments: Assignment[];
  /** What the ids in these records stood for: the clipboard outlives its project. */
  namings: Namings;
  /** The calendars of their project, which come along into another one. */
  calendars: readonly WorkCalendar[];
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
  return {
    activities,
    relationships: schedule.relationships.filter((link) => ids.has(link.predecessorId) && ids.has(link.successorId)),
    assignments: schedule.assignments.filter(({ activityId }) => ids.has(activityId)),
    namings: namingsOf(schedule),
    calendars: schedule.calendars,
    udfDefs: (schedule.udfDefs ?? []).filter(({ name }) => fields.has(name)),
  };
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
 * is the project itself. The copies bring their calendars and user fields along, but go without the resources and the like
 * that the project has no namesake of.
 * What was cut is moved: it keeps its progress and its links, and its id, by which the model, documents and risks find it.
 */
export function pasteActivitySet(
  schedule: Schedule,
  clipboard: ActivityClipboard,
  targetWbs?: string | null,
): { schedule: Schedule; ids: string[] } {
  const codes = new ActivityIds(schedule.activities);
  const known = namingsOf(schedule);
  // Projects that are open together may each have a record of the one who is meant.
  const resources = known.resources.filter(({ id }) => firstRecordId(schedule, id) === id);
  const find = namesakeFinder(clipboard.namings, { ...known, resources });
  const newIds = new Map<string, string>();
  const present = byId(schedule.activities);
  const isMoved = ({ id }: Activity) => clipboard.isCut === true && !present.has(id);
  const named = new Set(clipboard.activities.map(({ calendarId }) => calendarId));
  const copiedCalendars = clipboard.calendars.filter(({ id }) => named.has(id));
  const { calendars, newIds: calendarIds } = withCopiedCalendars(schedule, copiedCalendars);
  const copied = calledAsToday(schedule, { activities: clipboard.activities, udfDefs: [...clipboard.udfDefs] });
  const activities = copied.activities.map((source) => {
    const activity = isMoved(source) ? source : unstartedCopy(source);
    newIds.set(source.id, activity.id);
    const wbsId = targetWbs === undefined ? find('wbs', source.wbsId) : targetWbs;
    return withPatch(activity, {
      code: codes.next(source.code),
      wbsId,
      calendarId: calendarIds.get(source.calendarId ?? '') ?? null,
      projectId: wbsMember(schedule, wbsId) ?? find('members', source.projectId) ?? undefined,
    });
  });
  const relationships = clipboard.relationships.flatMap((link) => pastedLink(link, newIds, present) ?? []);
  const pasted = byId(activities);
  const assignments = clipboard.assignments
    .map((source) => pastedAssignment(schedule, source, pasted.get(newIds.get(source.activityId)!)!, find))
    .filter((assignment) => assignment !== null);
  if (activities.length === 0) return { schedule, ids: [] };
  return {
    schedule: {
      ...schedule,
      calendars,
      ...withNewFields(schedule, copied.udfDefs),
      activities: [...schedule.activities, ...activities],
      relationships: [...schedule.relationships, ...relationships],
      assignments: [...schedule.assignments, ...assignments],
    },
    ids: activities.map(({ id }) => id),
  };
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
    // The number of the source's row in its Microsoft Project file.
    mspUid: undefined,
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

/** An assignment in the ids of the project that it is pasted into; null when nobody is left to do the work. */
function pastedAssignment(
  schedule: Schedule,
  source: Assignment,
  activity: Activity,
  find: FindNamesake,
): Assignment | null {
  const activityId = activity.id;
  const { resourceId, roleId, curveId, costAccountId } = source;
  const isMoved = activityId === source.activityId;
  const planned = isMoved ? source : withoutActuals(source);
  if (!planned) return null;
  const copy = { ...planned, id: isMoved ? source.id : makeId('asg'), activityId };
  copy.resourceId = ownRecordId(schedule, activity, find('resources', resourceId) ?? '');
  if (roleId) copy.roleId = find('roles', roleId);
  if (curveId) copy.curveId = find('curves', curveId);
  if (costAccountId) copy.costAccountId = find('costAccounts', costAccountId);
  return (resourceId || roleId) && !copy.resourceId && !copy.roleId ? null : copy;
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
