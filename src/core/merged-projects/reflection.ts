import { eachInSteps, resultOf, type Steps } from '../../basics/steps';
import { sameJson } from '../../basics/unchanged';
import { fieldsWith } from '../schedule/activity-fields';
import { byId } from '../schedule/lookups';
import type { Schedule } from '../schedule/schedule';

/*
 * A reflection is a working copy of a stored project; what is changed in it can be merged back.
 */

export function makeReflection(schedule: Schedule, dbId: string, now = new Date()): Schedule {
  const { projectCode: code, projectName } = schedule;
  return {
    ...schedule,
    projectCode: `${code}-R`,
    projectName: `${projectName} (reflection)`,
    reflectionOf: { dbId, code, createdAt: now.toISOString() },
  };
}

export interface ReflectionDiff {
  /** Activity IDs that only the reflection has, and that only the source has. */
  added: string[];
  deleted: string[];
  changed: { code: string; fields: string[] }[];
  relationshipsAdded: number;
  relationshipsDeleted: number;
  relationshipsChanged: number;
  assignmentsChanged: number;
  wbsChanged: number;
}

const toldFields = fieldsWith('told');

function* diffInSteps(source: Schedule, reflection: Schedule): Steps<ReflectionDiff> {
  const before = byId(source.activities);
  const after = byId(reflection.activities);
  const changed: ReflectionDiff['changed'] = [];
  yield* eachInSteps(reflection.activities, (activity) => {
    const old = before.get(activity.id);
    if (!old || old === activity) return;
    const fields = toldFields.filter((field) => !sameJson(old[field], activity[field]));
    if (fields.length > 0) changed.push({ code: activity.code, fields });
  });
  const links = (schedule: Schedule) =>
    new Map(schedule.relationships.map((link) => [`${link.predecessorId}>${link.successorId}`, link]));
  const oldLinks = links(source);
  const newLinks = links(reflection);
  const kept = [...newLinks].filter(([key]) => oldLinks.has(key));
  return {
    added: reflection.activities.filter(({ id }) => !before.has(id)).map(({ code }) => code),
    deleted: source.activities.filter(({ id }) => !after.has(id)).map(({ code }) => code),
    changed,
    relationshipsAdded: newLinks.size - kept.length,
    relationshipsDeleted: oldLinks.size - kept.length,
    relationshipsChanged: kept.filter(([key, { type, lagHours }]) => {
      const old = oldLinks.get(key)!;
      return old.type !== type || old.lagHours !== lagHours;
    }).length,
    assignmentsChanged: yield* countChanged(source.assignments, reflection.assignments),
    wbsChanged: yield* countChanged(source.wbs, reflection.wbs),
  };
}

/** How many records were added, removed or changed. */
function* countChanged(before: readonly { id: string }[], after: readonly { id: string }[]): Steps<number> {
  const old = byId(before);
  const kept = byId(after);
  let changed = before.filter(({ id }) => !kept.has(id)).length;
  yield* eachInSteps(after, (record) => {
    if (!sameJson(old.get(record.id), record)) changed++;
  });
  return changed;
}

interface MergedReflection {
  schedule: Schedule;
  report: ReflectionDiff;
}

/** The source as the reflection has it; who it is stays its own. */
export function mergeReflection(source: Schedule, reflection: Schedule): MergedReflection {
  return resultOf(mergeReflectionInSteps(source, reflection));
}

/** The same in short steps, whose shares are those of one list after the other. */
export function* mergeReflectionInSteps(source: Schedule, reflection: Schedule): Steps<MergedReflection> {
  const { reflectionOf: _copyOf, sourceXer: _copied, ...edited } = reflection;
  const { projectCode, projectName, sourceXer, reflectionOf, eps, strategicPriority } = source;
  const schedule: Schedule = {
    // The source may have been filed and ranked since, and the reflection never.
    ...(eps && { eps }),
    ...(strategicPriority !== undefined && { strategicPriority }),
    ...edited,
    projectCode,
    projectName,
    ...(sourceXer && { sourceXer }),
    // The source may be a copy itself, whose changes are to go on to its own source.
    ...(reflectionOf && { reflectionOf }),
  };
  return { schedule, report: yield* diffInSteps(source, reflection) };
}
