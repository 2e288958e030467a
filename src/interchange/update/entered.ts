import { groupedBy } from '../../basics/grouping';
import { freeId } from '../../basics/ids';
import { textOf } from '../../basics/keyed-texts';
import { sum } from '../../basics/numbers';
import { sameItems, sameJson, withFields, withSettings } from '../../basics/unchanged';
import { withPriceLevel } from '../../core/cost/rates';
import { withPatch } from '../../core/edits/change-activities';
import { withMaxUnits, withRepeatedRates } from '../../core/edits/dated-rates';
import { stepsChange } from '../../core/edits/steps';
import { type Activity, type ActivityPatch, hoursToDo } from '../../core/schedule/activity';
import { activityFields, type FileTrait } from '../../core/schedule/activity-fields';
import { doneSoFar } from '../../core/schedule/along-duration';
import { byId, findActivity, isFromMsProject } from '../../core/schedule/lookups';
import { assignmentFields, resourceFields } from '../../core/schedule/resource-fields';
import { type Assignment, type Resource, withoutBuckets } from '../../core/schedule/resources';
import type { Schedule, WbsNode } from '../../core/schedule/schedule';
import { formatMspDuration, isRowNumber } from '../mspdi/forms';
import { nearestInMsp } from '../mspdi/nearest';
import { compact } from '../values';
import { textInFile } from '../xer/write-text';
import type { Renames } from './renames';
import { settled, settledFields } from './settle';
import { settledCalendar } from './settled-calendar';

/** What an update is made of. */
interface Versions {
  /** The open project as P6 knew it; nothing of one that came from elsewhere. */
  older: Partial<Schedule>;
  newer: Schedule;
  own: Schedule;
  /** Finds the records of the older issue and of the open project in the newer issue. */
  to: Renames;
}

const elementFields = [
  'obsId',
  'originalBudget',
  'status',
  'anticipatedStart',
  'anticipatedFinish',
  'milestones',
  'evTechnique',
  'evCustomStartPct',
] as const;

/**
 * The fields of a record in which what was entered here may outlast an update: those that the file has no place for, and of an
 * XER file also those that are kept both here and in P6. Of a file from Microsoft Project no older issue is at hand that
 * would tell who has changed something, so there the newer one holds.
 */
function heldFields<Item extends object>(
  table: Record<keyof Item, readonly string[]>,
  newer: Schedule,
): (keyof Item)[] {
  const isFromMsp = isFromMsProject(newer);
  const lacking: FileTrait = isFromMsp ? 'notInMspXml' : 'notInXer';
  return (Object.keys(table) as (keyof Item)[]).filter((field) => {
    const traits = table[field];
    if (traits.includes('derived') || traits.includes('run')) return false;
    return traits.includes(lacking) || (!isFromMsp && traits.includes('kept'));
  });
}

/** The records of the newer issue with what was said of them here. */
export function enteredRecords(versions: Versions) {
  return {
    calendars: withEntered(versions, 'calendars', (calendar, before, mine) =>
      before ? settledCalendar(before, calendar, mine) : calendar,
    ),
    wbs: withEntered(versions, 'wbs', (element, before, mine) =>
      compact<WbsNode>({ ...element, ...settledFields(elementFields, before, element, mine) }),
    ),
    activities: withEntered(versions, 'activities', enteredActivity(versions.newer)),
    assignments: enteredAssignments(versions),
    resources: withEntered(versions, 'resources', enteredResource(versions.newer)),
  };
}

/** What becomes of a record that the open project has too. */
type Settle<Item> = (newer: Item, older: Item | undefined, own: Item) => Item;

function withEntered<Name extends 'calendars' | 'wbs' | 'activities' | 'resources'>(
  { older, newer, own, to }: Versions,
  name: Name,
  settle: Settle<Schedule[Name][number]>,
): Schedule[Name][number][] {
  const recordsIn = (schedule: Partial<Schedule>): Schedule[Name][number][] => schedule[name] ?? [];
  const before = byId(recordsIn(older));
  const earlier = new Map(recordsIn(own).map((record) => [to[name](record.id), record]));
  return recordsIn(newer).map((record) => {
    const mine = earlier.get(record.id);
    return mine ? withOwnLetters(settle(record, before.get(mine.id), mine), mine) : record;
  });
}

/** A record of the file as it is called here, unless P6 calls it otherwise: a file has "?" for letters that it cannot hold. */
export function withOwnLetters<Item extends { name: string; code?: string }>(newer: Item, own: Item): Item {
  const ownText = (there?: string, here?: string) =>
    here && there !== here && there === textInFile(here) ? here : there;
  const [name, code] = [ownText(newer.name, own.name), ownText(newer.code, own.code)];
  return name === newer.name && code === newer.code ? newer : { ...newer, name, ...(code && { code }) };
}

/** Its dates and progress are always those of the newer issue, unless its steps say otherwise. */
function enteredActivity(newer: Schedule): Settle<Activity> {
  const isFromMsp = isFromMsProject(newer);
  const fields = heldFields<Activity>(activityFields, newer);
  return (activity, before, mine) => {
    const patch: ActivityPatch = settledFields<Activity, keyof Activity>(fields, before, activity, mine);
    if (isFromMsp) Object.assign(patch, unsaidInMspXml(activity, mine));
    else {
      // An export puts notes into the notebook, where they come back from P6.
      if (patch.notes && textOf(patch.notebook, 'Notes').includes(patch.notes.trim())) patch.notes = activity.notes;
      const hasOwnSteps = patch.steps !== activity.steps && mine.status === activity.status;
      if (hasOwnSteps && patch.pctType === 'physical')
        Object.assign(patch, settledFields(['percentComplete'], before, activity, mine));
    }
    return withPatch(activity, { ...patch, codes: patch.codes ?? {} });
  };
}

/** What was entered for a task of Microsoft Project where its file is silent, or can only come near to it. */
function unsaidInMspXml(task: Activity, mine: Activity): ActivityPatch {
  const { notes, physicalPercent } = { ...mine, ...task };
  const patch: ActivityPatch = { notes, physicalPercent, code: isRowNumber(mine.code) ? task.code : mine.code };
  if (mine.steps && task.status !== 'complete')
    Object.assign(patch, stepsChange(withPatch(task, { pctType: mine.pctType }), mine.steps));
  const nearest = nearestInMsp(mine);
  if (nearest.type === task.type) patch.type = mine.type;
  if (nearest.durationType === task.durationType) patch.durationType = mine.durationType;
  if (sameJson(nearest.constraint, task.constraint)) patch.constraint = mine.constraint;
  // Work that has not begun goes out with what remains of it as its duration.
  const isPlanned = task.status === 'not-started' && mine.status === 'not-started';
  if (isPlanned && formatMspDuration(task.originalDurationHours) === formatMspDuration(hoursToDo(mine)))
    patch.originalDurationHours = mine.originalDurationHours;
  return patch;
}

/**
 * The assignments of the newer issue with the accounts that they were booked to here, with their plans by period, as long as
 * these add up to what remains, and with what the source has no place for.
 */
function enteredAssignments({ older, newer, own, to }: Versions): Assignment[] {
  const isFromMsp = isFromMsProject(newer);
  const fields = [...heldFields<Assignment>(assignmentFields, newer), 'doneBefore' as const];
  const bookingsOf = (one?: Assignment) => {
    const bookings: Record<string, unknown> = {};
    for (const field of fields) bookings[field] = one?.[field];
    return bookings as Partial<Assignment>;
  };
  const moved = (assignment: Assignment) =>
    compact<Assignment>({
      ...assignment,
      activityId: to.activities(assignment.activityId) ?? '',
      resourceId: to.resources(assignment.resourceId) ?? '',
      roleId: to.roles(assignment.roleId),
      curveId: to.curves(assignment.curveId),
      costAccountId: to.costAccounts(assignment.costAccountId),
    });
  const known = byId(older.assignments ?? []);
  const byActivity = groupedBy(newer.assignments, ({ activityId }) => activityId);
  const updated = new Map<string, Assignment>();
  for (const [activityId, mine] of groupedBy(own.assignments, (assignment) => assignment.activityId)) {
    const before = mine.map((one) => known.get(one.id) ?? withFields(one, bookingsOf()));
    const booked = mine.map((one, place) => withFields(before[place], bookingsOf(one)));
    if (sameItems(before, booked) === before) continue;
    const now = byActivity.get(to.activities(activityId) ?? '') ?? [];
    for (const one of settled(before.map(moved), now, booked.map(moved))) updated.set(one.id, goingOnFrom(newer, one));
  }
  const assignments = newer.assignments.map((assignment) => updated.get(assignment.id) ?? assignment);
  if (!isFromMsp) return assignments;
  const ids = new Set(assignments.map(({ id }) => id));
  // Roles that still wait for a resource.
  const waiting = own.assignments.map(moved).filter(({ activityId, resourceId }) => activityId && !resourceId);
  return [...assignments, ...waiting.map((assignment) => ({ ...assignment, id: freeId(assignment.id, ids) }))];
}

/** An updated assignment, whose work goes on from what the newer issue says is done: by its plan, where this still adds up. */
function goingOnFrom({ activities }: Schedule, assignment: Assignment): Assignment {
  const { buckets, doneBefore, activityId, actualQty, remainingQty } = assignment;
  const isPlanned = buckets && Math.abs(sum(buckets.map(({ qty }) => qty)) - remainingQty) <= 0.005;
  const next = isPlanned ? assignment : withoutBuckets(assignment);
  const activity = findActivity(activities, activityId);
  if (!activity || activity.status === 'not-started') return withSettings(next, { doneBefore: undefined });
  const isAsBefore = doneBefore && Math.abs(doneBefore.qty - actualQty) <= 0.01;
  const goesOn = isAsBefore || (isPlanned && actualQty !== 0);
  return goesOn ? { ...next, doneBefore: doneSoFar(activity, next) } : next;
}

function enteredResource(newer: Schedule): Settle<Resource> {
  const isFromMsp = isFromMsProject(newer);
  const fields = heldFields<Resource>(resourceFields, newer);
  return (resource, before, mine) =>
    withSettings(resource, {
      ...settledFields<Resource, keyof Resource>(
        fields,
        before,
        resource,
        isFromMsp ? atPriceOf(resource, mine) : mine,
      ),
      // Microsoft Project knows no machines.
      ...(isFromMsp && resource.type === 'labor' && mine.type === 'equipment' && { type: mine.type }),
    });
}

/** Microsoft Project tells only the price and the limit of today. Others that said the same go along with them. */
function atPriceOf({ pricePerUnit, maxUnitsPerHour }: Resource, mine: Resource): Resource {
  const current = withMaxUnits(withPriceLevel(mine, 0, pricePerUnit), maxUnitsPerHour ?? null);
  return withSettings(withRepeatedRates(mine, current), { notLeveled: mine.notLeveled });
}
