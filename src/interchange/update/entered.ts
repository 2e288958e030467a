import { groupedBy } from '../../basics/grouping';
import { freeId } from '../../basics/ids';
import { textOf } from '../../basics/keyed-texts';
import { sum } from '../../basics/numbers';
import { sameItems, withFields } from '../../basics/unchanged';
import type { WorkCalendar } from '../../core/calendar/calendar';
import { withPriceLevel } from '../../core/cost/rates';
import { withPatch } from '../../core/edits/change-activities';
import { withMaxUnits, withRepeatedRates } from '../../core/edits/dated-rates';
import type { Activity } from '../../core/schedule/activity';
import { fieldsWith } from '../../core/schedule/activity-fields';
import { doneSoFar } from '../../core/schedule/along-duration';
import { byId, findActivity } from '../../core/schedule/lookups';
import { type Assignment, type Resource, withoutBuckets } from '../../core/schedule/resources';
import type { Schedule, WbsNode } from '../../core/schedule/schedule';
import { compact } from '../values';
import type { Renames } from './renames';
import { settled, settledFields } from './settle';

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

const bookingFields = ['costAccountId', 'drivesDates', 'buckets', 'bucketsFrom'] as const;

/** What is not read of the assignments in files from Microsoft Project. */
const notFromMsp = ['roleId', 'curveId', 'rateType', 'rateSource', 'priceOverride'] as const;

const workingTime = ['week', 'holidays', 'workdays', 'hoursPerDay', 'exceptionNames'] as const;

/** The records of the newer issue with what was said of them here. */
export function enteredRecords(versions: Versions) {
  return {
    calendars: enteredCalendars(versions),
    wbs: enteredElements(versions),
    activities: enteredActivities(versions),
    assignments: enteredAssignments(versions),
    resources: enteredResources(versions),
  };
}

function enteredCalendars({ older, newer, own, to }: Versions): WorkCalendar[] {
  const earlier = new Map(own.calendars.map((calendar) => [to.calendars(calendar.id), calendar]));
  return newer.calendars.map((calendar) => {
    const mine = earlier.get(calendar.id);
    const before = mine && byId(older.calendars ?? []).get(mine.id);
    return before
      ? compact<WorkCalendar>({ ...calendar, ...settledFields(workingTime, before, calendar, mine) })
      : calendar;
  });
}

function enteredElements({ older, newer, own, to }: Versions): WbsNode[] {
  const elements = new Map(own.wbs.map((element) => [to.wbs(element.id), element]));
  return newer.wbs.map((element) => {
    const mine = elements.get(element.id);
    if (!mine) return element;
    const before = byId(older.wbs ?? []).get(mine.id);
    return compact<WbsNode>({ ...element, ...settledFields(elementFields, before, element, mine) });
  });
}

/** Their dates and progress are always those of the newer issue, unless their steps say otherwise. */
function enteredActivities({ older, newer, own, to }: Versions): Activity[] {
  const isFromMsp = newer.sourceFormat === 'mspdi';
  const fields = [...fieldsWith('kept'), ...(isFromMsp ? [] : fieldsWith('keptFromP6'))];
  const earlier = new Map(own.activities.map((activity) => [to.activities(activity.id), activity]));
  return newer.activities.map((activity) => {
    const mine = earlier.get(activity.id);
    if (!mine) return activity;
    const before = byId(older.activities ?? []).get(mine.id);
    const patch = settledFields<Activity, (typeof fields)[number]>(fields, before, activity, mine);
    // An export puts notes into the notebook, where they come back from P6.
    if (patch.notes && textOf(patch.notebook, 'Notes').includes(patch.notes.trim())) patch.notes = activity.notes;
    const hasOwnSteps = patch.steps !== activity.steps && mine.status === activity.status;
    const { percentComplete } =
      hasOwnSteps && patch.pctType === 'physical'
        ? settledFields(['percentComplete'], before, activity, mine)
        : activity;
    return withPatch(activity, { ...patch, percentComplete, codes: patch.codes ?? {} });
  });
}

/**
 * The assignments of the newer issue with the accounts that they were booked to here, with their plans by period, as long as
 * these add up to what remains, and with what the source has no place for.
 */
function enteredAssignments({ older, newer, own, to }: Versions): Assignment[] {
  const isFromMsp = newer.sourceFormat === 'mspdi';
  const fields = isFromMsp ? [...bookingFields, ...notFromMsp] : bookingFields;
  const bookingsOf = (one?: Assignment) => Object.fromEntries(fields.map((field) => [field, one?.[field]]));
  const moved = (assignment: Assignment) =>
    compact<Assignment>({
      ...assignment,
      activityId: to.activities(assignment.activityId) ?? '',
      resourceId: to.resources(assignment.resourceId) ?? '',
      roleId: to.roles(assignment.roleId),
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
    for (const one of settled(before.map(moved), now, booked.map(moved)))
      updated.set(one.id, withPlanThatFits(newer, one));
  }
  const assignments = newer.assignments.map((assignment) => updated.get(assignment.id) ?? assignment);
  if (!isFromMsp) return assignments;
  const ids = new Set(assignments.map(({ id }) => id));
  // Roles that still wait for a resource.
  const waiting = own.assignments.map(moved).filter(({ activityId, resourceId }) => activityId && !resourceId);
  return [...assignments, ...waiting.map((assignment) => ({ ...assignment, id: freeId(assignment.id, ids) }))];
}

function withPlanThatFits({ activities }: Schedule, assignment: Assignment): Assignment {
  const { buckets, activityId, actualQty, remainingQty } = assignment;
  if (!buckets) return assignment;
  if (Math.abs(sum(buckets.map(({ qty }) => qty)) - remainingQty) > 0.005) return withoutBuckets(assignment);
  const activity = findActivity(activities, activityId);
  // The work goes on by the plan from what the newer issue says is done.
  return activity && actualQty !== 0 ? { ...assignment, doneBefore: doneSoFar(activity, assignment) } : assignment;
}

const resourceFields = ['codes', 'roleIds'] as const;
const priceFields = ['pricePerUnit', 'prices', 'rates', 'maxUnitsPerHour', 'notLeveled'] as const;

function enteredResources({ older, newer, own, to }: Versions): Resource[] {
  const isFromMsp = newer.sourceFormat === 'mspdi';
  const fields = isFromMsp ? resourceFields : [...resourceFields, ...priceFields];
  const earlier = new Map(own.resources.map((resource) => [to.resources(resource.id), resource]));
  return newer.resources.map((resource) => {
    const mine = earlier.get(resource.id);
    if (!mine) return resource;
    const before = byId(older.resources ?? []).get(mine.id);
    const isSameKind = (resource.type === 'material') === (mine.type === 'material');
    return compact<Resource>({
      ...resource,
      ...settledFields<Resource, (typeof fields)[number]>(fields, before, resource, mine),
      ...(isFromMsp && isSameKind && notInMsp(mine, resource)),
    });
  });
}

/** Microsoft Project knows no machines, no shifts, nobody who is not levelled, and in its files only the current price. */
function notInMsp(mine: Resource, { pricePerUnit, maxUnitsPerHour }: Resource) {
  const current = withMaxUnits(withPriceLevel(mine, 0, pricePerUnit), maxUnitsPerHour ?? null);
  const { type, rates, shiftId, prices } = withRepeatedRates(mine, current);
  return { type, rates, shiftId, prices, notLeveled: mine.notLeveled };
}
