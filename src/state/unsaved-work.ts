import type { Activity } from '../core/schedule/activity';
import { findActivity } from '../core/schedule/lookups';
import type { Schedule } from '../core/schedule/schedule';
import type { ProjectParts } from '../interchange/project-file';

/*
 * Whether another project may take the place of the open one depends on the planner's work alone: what a scheduling run or
 * an amendment makes of a schedule costs nobody anything.
 */

/** Stands for the planner's work in a schedule. States that differ by no edit share it. */
const works = new WeakMap<Schedule, object>();

/** Tells that a state of a schedule came from another without an edit. The result is that state. */
export function withoutEdit(before: Schedule, after: Schedule): Schedule {
  return holdingWork(workIn(before), after);
}

/** Tells what work a state of a schedule holds. The result is that state. */
export function holdingWork(work: object, schedule: Schedule): Schedule {
  works.set(schedule, work);
  return schedule;
}

export function workIn(schedule: Schedule): object {
  const work = works.get(schedule) ?? {};
  works.set(schedule, work);
  return work;
}

/** The work in a project, part by part; it does not keep the schedule from being freed. */
type Work = readonly (readonly unknown[])[];

function workOf({ schedule, links, rules, profiles, segments, groups, paths, presentation }: ProjectParts): Work {
  const { viewpoints, animations } = presentation;
  return [schedule ? [workIn(schedule)] : [], links, rules, profiles, segments, groups, paths, viewpoints, animations];
}

function isSame(one: Work, other: Work): boolean {
  return one.every((part, place) => {
    const second = other[place];
    return part === second || (part.length === second.length && part.every((item, index) => item === second[index]));
  });
}

/** Whether no edit lies between two states of a project. The file of the model, and how that stood, may differ. */
export function haveSameEdits(one: ProjectParts, other: ProjectParts): boolean {
  return isSame(workOf(one), workOf(other));
}

/** The work that some place has, or that can be had again by opening the same file. */
let keptWork: Work | null = null;
/** The tables of exports that were kept with it. */
const keptExports = new WeakSet<object>();
/** One of the tasks that have got unique ids in an export, as long as no place has stored these. */
let numbered: string | null = null;

/** Tells that the tasks of the open project have got unique ids, by which it will know them when the file comes back. */
export function markAsNumbered({ id }: Activity): void {
  numbered = id;
}

/** Takes a state of the open project for one that is not lost with it; null when no place has stored what is open. */
export function markAsKept(parts: ProjectParts | null): void {
  keptWork = parts && workOf(parts);
  if (parts?.schedule?.sentXer) keptExports.add(parts.schedule.sentXer);
  if (parts && !lacksNumbers(parts)) numbered = null;
}

function lacksNumbers({ schedule }: ProjectParts): boolean {
  const task = numbered && findActivity(schedule?.activities ?? [], numbered);
  return !!task && task.mspUid === undefined;
}

/** Whether the open project holds edits that no place has stored. */
export function hasUnsavedEdits(parts: ProjectParts): boolean {
  return parts.schedule !== null && !(keptWork && isSame(keptWork, workOf(parts)));
}

/** The same, or whether it was exported since: once the answer comes, it has to know what was sent. */
export function hasUnsavedWork(parts: ProjectParts): boolean {
  const { sentXer } = parts.schedule ?? {};
  return hasUnsavedEdits(parts) || numbered !== null || (sentXer != null && !keptExports.has(sentXer));
}
