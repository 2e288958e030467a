import { makeId } from '../../basics/ids';
import { wbsMember } from '../portfolio/members';
import type { Activity, Relationship } from '../schedule/activity';
import { ActivityIds } from '../schedule/activity-ids';
import { byId } from '../schedule/lookups';
import type { Assignment } from '../schedule/resources';
import type { Schedule } from '../schedule/schedule';
import { withPatch } from './change-activities';
import { withoutActuals, withoutProgress } from './progress';

/** Activities that were copied, with the links among them and their assignments. */
export interface ActivityClipboard {
  activities: Activity[];
  relationships: Relationship[];
  assignments: Assignment[];
}

export function copyActivitySet(schedule: Schedule, activityIds: Iterable<string>): ActivityClipboard {
  const ids = new Set(activityIds);
  return {
    activities: schedule.activities.filter(({ id }) => ids.has(id)),
    relationships: schedule.relationships.filter((link) => ids.has(link.predecessorId) && ids.has(link.successorId)),
    assignments: schedule.assignments.filter(({ activityId }) => ids.has(activityId)),
  };
}

/** Removes activities with their relationships and assignments. */
export function deleteActivities(schedule: Schedule, activityIds: Iterable<string>): Schedule {
  const ids = new Set(activityIds);
  const activities = schedule.activities.filter(({ id }) => !ids.has(id));
  if (activities.length === schedule.activities.length) return schedule;
  return {
    ...schedule,
    activities,
    relationships: schedule.relationships.filter((link) => !ids.has(link.predecessorId) && !ids.has(link.successorId)),
    assignments: schedule.assignments.filter(({ activityId }) => !ids.has(activityId)),
  };
}

/**
 * Adds copies of activities with new Activity IDs and without progress, in their own WBS nodes or in a given one; null
 * is the project itself.
 */
export function pasteActivitySet(
  schedule: Schedule,
  clipboard: ActivityClipboard,
  targetWbs?: string | null,
): { schedule: Schedule; ids: string[] } {
  const codes = new ActivityIds(schedule.activities.map(({ code }) => code));
  const newIds = new Map<string, string>();
  const activities = clipboard.activities.map((source) => {
    const id = makeId('act');
    newIds.set(source.id, id);
    const own = source.wbsId !== null && byId(schedule.wbs).has(source.wbsId) ? source.wbsId : null;
    const wbsId = targetWbs === undefined ? own : targetWbs;
    return withPatch(source, {
      ...withoutProgress(source),
      id,
      code: codes.next(source.code),
      wbsId,
      start: source.status === 'not-started' ? source.start : (source.baselineStart ?? source.start),
      projectId: wbsMember(schedule, wbsId) ?? (schedule.projects && source.projectId),
      // The number of the source's row in its Microsoft Project file.
      mspUid: undefined,
    });
  });
  const relationships = clipboard.relationships.map((link) => ({
    ...link,
    id: makeId('rel'),
    predecessorId: newIds.get(link.predecessorId)!,
    successorId: newIds.get(link.successorId)!,
  }));
  const assignments = clipboard.assignments.map((assignment) => ({
    ...withoutActuals(assignment),
    id: makeId('asg'),
    activityId: newIds.get(assignment.activityId)!,
  }));
  if (activities.length === 0) return { schedule, ids: [] };
  return {
    schedule: {
      ...schedule,
      activities: [...schedule.activities, ...activities],
      relationships: [...schedule.relationships, ...relationships],
      assignments: [...schedule.assignments, ...assignments],
    },
    ids: activities.map(({ id }) => id),
  };
}

/** Numbers activities anew in the order given; numbers that other activities have are left out. */
export function renumberActivities(
  schedule: Schedule,
  activityIds: readonly string[],
  { prefix, start, increment, width }: { prefix: string; start: number; increment: number; width: number },
): { schedule: Schedule; changed: number } {
  const renumbered = new Set(activityIds);
  const others = schedule.activities.filter(({ id }) => !renumbered.has(id));
  const codes = new ActivityIds(others.map(({ code }) => code));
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
