import { sameJson } from '../basics/unchanged';
import { standardProfiles } from '../core/model/profiles';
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

/** The 4D work in a project, by what a sentence calls its parts. */
const modelParts = {
  links: '4D links',
  rules: 'rules',
  profiles: 'appearance profiles',
  segments: 'splits',
  groups: 'groups',
  paths: 'equipment paths',
  viewpoints: 'viewpoints',
  animations: 'animations',
};

type WorkPart = 'schedule' | keyof typeof modelParts;

/** The work in a project, part by part; it does not keep the schedule from being freed. */
type Work = Record<WorkPart, readonly unknown[]>;

function workOf({ schedule, links, rules, profiles, segments, groups, paths, presentation }: ProjectParts): Work {
  const { viewpoints, animations } = presentation;
  const inSchedule = schedule ? [workIn(schedule)] : [];
  return { schedule: inSchedule, links, rules, profiles, segments, groups, paths, viewpoints, animations };
}

function haveSameItems(one: readonly unknown[], other: readonly unknown[]): boolean {
  return one === other || (one.length === other.length && one.every((item, index) => item === other[index]));
}

/** Whether no edit lies between two states of a project. The file of the model, and how that stood, may differ. */
export function haveSameEdits(one: ProjectParts, other: ProjectParts): boolean {
  const [before, after] = [workOf(one), workOf(other)];
  return Object.keys(before).every((part) => haveSameItems(before[part as WorkPart], after[part as WorkPart]));
}

/** The work that some place has, or that can be had again by opening the same file. */
let keptWork: Partial<Work> = {};
/** The tables of exports that were kept with it. */
const keptExports = new WeakSet<object>();
/** One of the tasks that have got unique ids in an export, as long as no place has stored these. */
let numbered: string | null = null;

/** Tells that the tasks of the open project have got unique ids, by which it will know them when the file comes back. */
export function markAsNumbered({ id }: Activity): void {
  numbered = id;
}

/**
 * Takes a state of the open project for one that is not lost with it, or its schedule alone; null when no place has stored
 * these.
 */
export function markAsKept(parts: ProjectParts | null, what: 'all' | 'schedule' = 'all'): void {
  const { schedule = [], ...model }: Partial<Work> = parts ? workOf(parts) : {};
  keptWork = { ...(what === 'all' ? model : keptWork), schedule };
  if (parts?.schedule?.sentXer) keptExports.add(parts.schedule.sentXer);
  if (parts && !lacksNumbers(parts)) numbered = null;
}

function lacksNumbers({ schedule }: ProjectParts): boolean {
  const task = numbered && findActivity(schedule?.activities ?? [], numbered);
  return !!task && task.mspUid === undefined;
}

/** What no place has stored, by its kind; 4D work also by its name. */
export type Unsaved = { kind: 'schedule' | 'last export' } | { kind: '4D work'; name: string };

/**
 * What of the open project no place has stored. The last export belongs to it: once the answer comes, the project has to
 * know what was sent.
 */
export function unsavedWork(parts: ProjectParts): Unsaved[] {
  if (!parts.schedule) return [];
  const work = workOf(parts);
  const isKept = (part: WorkPart) => {
    const kept = keptWork[part];
    if (kept) return haveSameItems(kept, work[part]);
    return sameJson(work[part], part === 'profiles' ? standardProfiles : []);
  };
  const unsaved: Unsaved[] = isKept('schedule') ? [] : [{ kind: 'schedule' }];
  for (const [part, name] of Object.entries(modelParts))
    if (!isKept(part as WorkPart)) unsaved.push({ kind: '4D work', name });
  const { sentXer } = parts.schedule;
  if (numbered !== null || (sentXer && !keptExports.has(sentXer))) unsaved.push({ kind: 'last export' });
  return unsaved;
}
