import { textOf } from '../../basics/keyed-texts';
import { pathTo } from '../../basics/tree';
import { haveSame, sameJson, withSettings } from '../../basics/unchanged';
import { withPriceLevel } from '../../core/cost/rates';
import { withPatch } from '../../core/edits/change-activities';
import { withMaxUnits, withRepeatedRates } from '../../core/edits/dated-rates';
import { stepsChange } from '../../core/edits/steps';
import { type Activity, type ActivityPatch, hoursToDo } from '../../core/schedule/activity';
import { activityFields } from '../../core/schedule/activity-fields';
import { isRowNumber } from '../../core/schedule/activity-ids';
import { byId, isFromMsProject, wbsTree } from '../../core/schedule/lookups';
import { resourceFields } from '../../core/schedule/resource-fields';
import type { Assignment, Resource } from '../../core/schedule/resources';
import type { Schedule, WbsNode } from '../../core/schedule/schedule';
import { textInFile } from '../../core/schedule/xer-text';
import { formatMspDuration } from '../mspdi/forms';
import { nearestInMsp } from '../mspdi/nearest';
import { compact } from '../values';
import { enteredAssignments } from './entered-assignments';
import { heldFields, type Versions } from './held-fields';
import { settled, settledFields } from './settle';
import { settledCalendar } from './settled-calendar';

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

/** The records of the newer issue with what was said of them here. */
export function enteredRecords(versions: Versions) {
  const resources = withEntered(versions, 'resources', enteredResource(versions.newer));
  const assignments = enteredAssignments(versions, resources);
  return {
    calendars: withEntered(versions, 'calendars', (calendar, before, mine) =>
      before ? settledCalendar(before, calendar, mine) : calendar,
    ),
    wbs: withEntered(
      versions,
      'wbs',
      (element, before, mine) =>
        compact<WbsNode>({ ...element, ...settledFields(elementFields, before, element, mine) }),
      (element) => ({ ...element, parentId: elementOver(versions, element.parentId) }),
    ),
    activities: withEntered(versions, 'activities', enteredActivity(versions.newer), (activity) =>
      withSettings(activity, {
        wbsId: elementOver(versions, activity.wbsId),
        calendarId: versions.to.calendars(activity.calendarId) ?? null,
        // Among other rows its place says nothing.
        seq: activity.wbsId === null || versions.to.wbs(activity.wbsId) ? activity.seq : undefined,
      }),
    ),
    assignments,
    resources: withoutDeleted(versions, resources, assignments),
  };
}

/** What becomes of a record that the open project has too. */
type Settle<Item> = (newer: Item, older: Item | undefined, own: Item) => Item;

/** The records of the file with what was entered of them here, and those that only the project has, as they are then. */
function withEntered<Name extends 'calendars' | 'wbs' | 'activities' | 'resources'>(
  { older, newer, own, to }: Versions,
  name: Name,
  settle: Settle<Schedule[Name][number]>,
  joined = (record: Schedule[Name][number]) => record,
): Schedule[Name][number][] {
  const recordsIn = (schedule: Partial<Schedule>): Schedule[Name][number][] => schedule[name] ?? [];
  const before = byId(recordsIn(older));
  const earlier = new Map(recordsIn(own).map((record) => [to[name](record.id), record]));
  const entered = recordsIn(newer).map((record) => {
    const mine = earlier.get(record.id);
    earlier.delete(record.id);
    return mine ? withOwnLetters(settle(record, before.get(mine.id), mine), mine) : record;
  });
  earlier.delete(undefined);
  return [...entered, ...Array.from(earlier, ([id, record]) => joined({ ...record, id: id! }))];
}

/** What an activity or element is a part of by now, where what it was a part of may be gone. */
function elementOver({ own, to }: Versions, wbsId: string | null): string | null {
  const path = pathTo(wbsTree(own.wbs), wbsId).map(({ id }) => to.wbs(id));
  return path.findLast((id) => id !== undefined) ?? null;
}

/** A record of the file as it is called here, unless P6 calls it otherwise: a file has "?" for letters that it cannot hold. */
function withOwnLetters<Item extends { name: string; code?: string }>(newer: Item, own: Item): Item {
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
  const isAsHere = haveSame(['percentComplete', 'physicalPercent'], [task], [mine]);
  if (mine.steps && task.status !== 'complete' && !isAsHere)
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

/** Those that were deleted here stay so, unless the file has new work for them. */
function withoutDeleted({ older, own, to }: Versions, resources: Resource[], assignments: Assignment[]): Resource[] {
  const deleted = (older.resources ?? []).filter(({ id }) => !byId(own.resources).has(id));
  const ids = new Set(deleted.map(({ id }) => to.resources(id)));
  if (ids.size === 0) return resources;
  for (const { resourceId } of assignments) ids.delete(resourceId);
  // One of the same name may have taken its place.
  for (const { id } of own.resources) ids.delete(to.resources(id));
  return resources.filter(({ id }) => !ids.has(id));
}

function enteredResource(newer: Schedule): Settle<Resource> {
  const isFromMsp = isFromMsProject(newer);
  const fields = heldFields<Resource>(resourceFields, newer);
  return (resource, before, mine) => {
    // Where no older issue is known, 0 is no price.
    const pricePerUnit = settled(before?.pricePerUnit ?? 0, resource.pricePerUnit, mine.pricePerUnit);
    const { overtimeRate, costPerUse, type } = resource;
    return withSettings(resource, {
      ...settledFields<Resource, keyof Resource>(
        fields,
        before,
        resource,
        isFromMsp ? atPriceOf({ ...resource, pricePerUnit }, mine) : mine,
      ),
      pricePerUnit,
      ...(isFromMsp && {
        overtimeRate: overtimeRate ?? mine.overtimeRate,
        costPerUse: costPerUse ?? mine.costPerUse,
        // Microsoft Project knows no machines.
        type: type === 'labor' && mine.type === 'equipment' ? mine.type : type,
      }),
    });
  };
}

/** Microsoft Project tells only the price and the limit of today. Others that said the same go along with them. */
function atPriceOf({ pricePerUnit, maxUnitsPerHour }: Resource, mine: Resource): Resource {
  const current = withMaxUnits(withPriceLevel(mine, 0, pricePerUnit), maxUnitsPerHour ?? null);
  return withSettings(withRepeatedRates(mine, current), { notLeveled: mine.notLeveled });
}
